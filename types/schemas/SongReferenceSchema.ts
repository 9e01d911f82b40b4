import { z } from "zod";
import { cleanRecord } from "./fields";

const members = {
  songId: z.string(),
  userId: z.string().optional(),
  originalUserId: z.string().optional(),
  url: z.string(),
  type: z.enum(["r", "l", "w", "o", "R", "L", "W", "O"]),
  alternates: z.array(z.string()).optional(),
  title: z.string().optional(),
  artist: z.string().optional(),
  instrument: z.string().optional(),
  description: z.string().optional(),
};

/** Web pages, and the addresses that open a music service's own player. Anything else could run as a script. */
const linkField = z
  .string()
  .refine((text) => URL.canParse(text) && /^(https?|spotify):/i.test(text))
  .meta({ title: "Link" });

export const SongReferenceSchema = cleanRecord(members);

/** For what users send. */
export const SongReferenceUrlSchema = cleanRecord({
  ...members,
  url: linkField,
  alternates: z.array(linkField).optional(),
});
