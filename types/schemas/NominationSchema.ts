/*
 * Checks a nomination, which needs a `songId` and a `createdAt`; `status` may be any string.
 */
import { z } from "zod";
import { cleanRecord, dateField, ownerFields } from "./fields";

export const NominationSchema = cleanRecord({
  songId: z.string(),
  ...ownerFields,
  status: z.string().optional(),
  createdAt: dateField,
  updatedAt: dateField.optional(),
  finalizedAt: dateField.optional(),
});
