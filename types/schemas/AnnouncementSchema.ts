/*
 * Checks one announcement, of which only a non-empty `message` is required. The dates, versions
 * and minutes are checked one by one and not against each other.
 */
import { z } from "zod";
import { cleanRecord, dateField } from "./fields";

const date = dateField.optional();
const number = z.number().optional();

export const AnnouncementSchema = cleanRecord({
  title: z.string().optional(),
  message: z.string().min(1),
  postedAt: date,
  showAt: date,
  hideAt: date,
  joinedBefore: date,
  joinedAfter: date,
  minVersion: number,
  maxVersion: number,
  minPlayedMinutes: number,
  filters: z.array(z.string().regex(/^(only|not)-/)).optional(),
  fullScreen: z.boolean().optional(),
  excludeRelease: z.string().optional(),
  onlyRelease: z.string().optional(),
});
