/*
 * Checks a partial change to a user's attributes for a song. It uses plain `z.object` and not
 * `cleanRecord`, because null has a meaning here and must survive the check. `satisfies` makes the
 * compiler compare the output with `SongUserAttributes`.
 */
import { z } from "zod";
import type { SongUserAttributes } from "../SongUserAttributes";
import { bandField } from "./fields";

const number = z.number().nullish();
const text = z.string().max(1000).nullish();
const flag = z.boolean().nullish();

/** Some members of a user's attributes for a song; null clears one. */
export const SongUserAttributesSchema = z.object({
  tpm: number.meta({ title: "Tempo" }),
  key: text,
  capoFret: number,
  notes: z.string().max(100_000).nullish(),
  notesVisible: flag,
  band: bandField.nullish(),
  presetId: text,
  afOn: flag,
  afReps: number,
  amOn: flag,
  amKeys: text,
  amSeq: text,
  amInc: number,
  amReps: number,
  asOn: flag,
  asDeltaT: number,
  asReps: number,
  asMaxT: number,
}) satisfies z.ZodType<SongUserAttributes>;
