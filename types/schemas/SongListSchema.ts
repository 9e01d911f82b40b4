/*
 * Checks a song list with its songs and its users' entries; members that no schema names are
 * dropped.
 */
import { z } from "zod";
import { cleanRecord, dateField, ownerFields } from "./fields";

/**
 * Shared by a listed song and the songs of a listed medley. Nesting ends there: `medleySongs`
 * inside an inner song is dropped.
 */
const listedSong = {
  _id: z.string(),
  name: z.string(),
  ...ownerFields,
  updatedAt: dateField.optional(),
};

export const SongListItemSchema = cleanRecord({
  ...listedSong,
  medleySongs: z.array(cleanRecord(listedSong)).optional(),
});

export const SongListUserSchema = cleanRecord({
  userId: z.string(),
  collapsed: z.boolean().optional(),
});

export const listNameField = z.string().min(1).max(200).meta({ title: "Name of song list" });

export const SongListSchema = cleanRecord({
  ownerId: z.string(),
  ownerName: cleanRecord({ first: z.string(), last: z.string().optional() }),
  name: listNameField,
  songs: z.array(SongListItemSchema),
  users: z.array(SongListUserSchema),
  createdAt: dateField,
  publiclyEditable: z.boolean().optional(),
  sortMethod: z.enum(["a", "z", "m"]).optional(),
});
