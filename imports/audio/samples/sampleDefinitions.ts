/*
 * Joins the sample ids to the package that holds each one and to the lead-in its file has. The
 * lists per instrument are gathered by channel, and the flat list at the end is derived from that
 * record, so a new channel reaches both through one entry.
 */
import {
  bassGhostSampleIds,
  bassSampleIds,
  clickSampleIds,
  countSampleIds,
  feetSampleIds,
  guitarLiftSampleIds,
  guitarSingleNoiseIds,
  guitarStringSampleIds,
  guitarStrokeNoiseIds,
  mandolinNoiseSampleIds,
  mandolinSampleIds,
} from "./sampleIds";

export interface SampleDefinition {
  /** The file's name inside its package. */
  id: string;
  packageId: string;
  /** Seconds in the file before the attack: a play starts the file that much earlier. */
  preroll?: number;
}

/**
 * Leaves the preroll key out altogether when none is given, while an explicit 0 is kept as a
 * value.
 */
function define(ids: readonly string[], packageId: string, preroll?: number): SampleDefinition[] {
  return ids.map((id) => ({ id, packageId, ...(preroll === undefined ? {} : { preroll }) }));
}

export const countSampleDefinitions: readonly SampleDefinition[] = define(countSampleIds, "count_2022-11");

export const bassSampleDefinitions: readonly SampleDefinition[] = [
  ...define(bassSampleIds, "bass_2020-02", 0.065),
  ...define(bassGhostSampleIds, "bass-ghost_2024-11", 0),
];

/**
 * One package can hold files with different lead-ins: the first three groups share theirs, at
 * 0.05, 0.03 and 0.01 seconds.
 */
export const guitarSampleDefinitions: readonly SampleDefinition[] = [
  ...define(guitarStringSampleIds, "newguitar_2022-11", 0.05),
  ...define(guitarSingleNoiseIds, "newguitar_2022-11", 0.03),
  ...define(guitarStrokeNoiseIds, "newguitar_2022-11", 0.01),
  ...define(guitarLiftSampleIds, "newguitar-lifts_2023-10", 0),
];

/**
 * The kind is the last character of an id, so "m+5++ L" gets 0 and "m+5++ Z" gets 0.05.
 */
export const mandolinSampleDefinitions: readonly SampleDefinition[] = [
  ...mandolinSampleIds.map((id) => ({
    id,
    packageId: "newmando_2022-11",
    preroll: id.endsWith("L") ? 0 : 0.05,
  })),
  ...define(mandolinNoiseSampleIds, "newmando-foley_2024-09", 0.03),
];

export const feetSampleDefinitions: readonly SampleDefinition[] = define(feetSampleIds, "feet_2022-11", 0.05);

export const clickSampleDefinitions: readonly SampleDefinition[] = define(clickSampleIds, "click_2024-06", 0);

/** By channel, in the order in which the audio system defines them. */
export const sampleDefinitionsByChannel = {
  count: countSampleDefinitions,
  bass: bassSampleDefinitions,
  guitar: guitarSampleDefinitions,
  mandolin: mandolinSampleDefinitions,
  feet: feetSampleDefinitions,
  click: clickSampleDefinitions,
} as const;

export const allSampleDefinitions: readonly SampleDefinition[] =
  Object.values(sampleDefinitionsByChannel).flat();
