/*
 * Checks a medley together with the song entries nested in it. The record types are derived from
 * the same schemas, so a changed field changes both the check and the type.
 */
import { z } from "zod";
import { bandField, cleanRecord, dateField, keyField, ownerFields } from "./fields";

export const MedleySongSchema = cleanRecord({
  _id: z.string(),
  name: z.string().meta({ title: "Song name" }),
  key: keyField.optional(),
  reps: z.number().optional(),
  bpmX: z.number().optional(),
  skipIntros: z.boolean().optional(),
  skipOutros: z.boolean().optional(),
  ...ownerFields,
  updatedAt: dateField.optional(),
  band: bandField.optional(),
  presetId: z.string().optional(),
});

export const MedleySchema = cleanRecord({
  // Mostly made of the names of its songs, so it can grow long.
  name: z.string().min(1).max(5000).meta({ title: "Medley name" }),
  customName: z.boolean().optional(),
  bpm: z.number().optional(),
  ...ownerFields,
  medleySongs: z.array(MedleySongSchema),
  createdAt: dateField,
  updatedAt: dateField,
});

/**
 * The type after cleaning: dates are `Date` objects here, even where ISO text came in.
 */
export type MedleySongRecord = z.output<typeof MedleySongSchema>;
export type MedleyRecord = z.output<typeof MedleySchema>;
