import type { BeatPlan } from "../beatPlans";
import type { GuitarChord } from "./GuitarChord";
import type { GuitarIntent } from "./GuitarIntent";

export type GuitarBeatPlan = BeatPlan<GuitarIntent, GuitarChord>;

/** Notes of a run on the slots of its cell, in semitones above the key's root. */
export type RunIntervals = readonly (number | undefined)[];

export interface PlannedBassRun {
  intervals: RunIntervals;
  quarters: boolean;
  eighths: boolean;
  descending: boolean;
}

/** What a style's preparation leaves in a cell for its measures to read. */
export interface GuitarCellPlan {
  bassRun?: PlannedBassRun;
  /** Takes the place of the cell's bass note and points to the next chord. */
  leadingNote?: { interval: number };
  /** The cell opens with a strum on the bass side instead of a picked note. */
  boomStrum?: boolean;
  upstrokeAccent?: boolean;
}
