import { z } from "zod";
import type { SerializedBandSettings } from "../SerializedBandSettings";

/** A record whose null members count as absent, since JSON turns what is no number into null. */
export function cleanRecord<Shape extends z.core.$ZodShape>(shape: Shape) {
  return z.preprocess(withoutNulls, z.object(shape));
}

/** Dates that went through plain JSON come as ISO text. */
export const dateField = z.preprocess(
  (value) => (typeof value === "string" ? new Date(value) : value),
  z.date(),
);

/** Old records have two-letter key codes. */
export const keyField = z.string().regex(/^[A-G]+[b#]?m?$/);

export const bandField = z
  .custom<SerializedBandSettings>(isPlainRecord)
  .refine((band) => JSON.stringify(band).length <= 30_000);

export const ownerFields = {
  userId: z.string().optional(),
  userFirst: z.string().optional(),
  userLast: z.string().optional(),
};

export function isPlainRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !Array.isArray(value) && !(value instanceof Date);
}

function withoutNulls(value: unknown): unknown {
  if (!isPlainRecord(value)) return value;
  return Object.fromEntries(Object.entries(value).filter(([, member]) => member !== null));
}
