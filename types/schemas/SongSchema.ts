/*
 * Checks a whole song and brings it into its stored form, leaving the chart to
 * `normalizeSections`.
 */
import { z } from "zod";
import { timeSignatures } from "../TimeSignature";
import { bandField, cleanRecord, dateField, keyField, ownerFields } from "./fields";
import { normalizeSections } from "./normalizeSections";

const sectionsField = z.array(z.unknown()).transform((sections, context) => {
  const normalized = normalizeSections(sections);
  if (normalized) return normalized;
  // `checkRecord` words an issue by its input: with the array here it says "Chart is not valid",
  // not "Chart is required".
  context.addIssue({ code: "custom", input: sections });
  return z.NEVER;
});

/**
 * The tempo is rounded before its limits are tested, so 29.6 becomes 30 and passes, while 29 is
 * refused.
 */
export const SongSchema = cleanRecord({
  name: z.string().min(1).max(200).meta({ title: "Song name" }),
  // A tempo set in beats a minute can lie between two whole numbers of ticks.
  tpm: z.number().overwrite(Math.round).min(30).max(600).meta({ title: "Tempo" }).optional(),
  key: keyField,
  ...ownerFields,
  originalUserId: z.string().optional(),
  notes: z.string().max(140).meta({ title: "About text" }).optional(),
  timeSignature: z.enum(timeSignatures).meta({ title: "Time signature" }).optional(),
  sections: sectionsField.meta({ title: "Chart" }),
  band: bandField.optional(),
  presetId: z.string().optional(),
  createdAt: dateField,
  updatedAt: dateField,
});

export type SongRecord = z.output<typeof SongSchema>;
