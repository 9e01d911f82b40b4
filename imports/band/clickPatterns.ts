import type { TimeSignature } from "../../types/TimeSignature";

export interface ClickPattern {
  /** Beats of the measure, from 0. */
  positions: readonly number[];
  /** Each of them is followed by a click between the beats. */
  offbeat?: "straight" | "swung";
}

const every = (count: number) => Array.from({ length: count }, (_, beat) => beat);

/** Beats of a full measure. */
export const clickListLengths: Record<TimeSignature, number> = { "4/4": 4, "3/4": 6, "6/8": 6, "9/8": 9 };

/** By the measure's time signature and the user's choice for the song's. */
export const clickPatterns: Record<TimeSignature, ReadonlyMap<string, ClickPattern>> = {
  "4/4": new Map<string, ClickPattern>([
    ["1", { positions: [0] }],
    ["2", { positions: [0, 2] }],
    ["2o", { positions: [1, 3] }],
    ["4", { positions: every(4) }],
    ["8", { positions: every(4), offbeat: "straight" }],
    ["8s", { positions: every(4), offbeat: "swung" }],
  ]),
  "3/4": new Map<string, ClickPattern>([
    ["1", { positions: [0, 3] }],
    ["2e", { positions: [0, 2, 3, 5] }],
    ["2o", { positions: [1, 2, 4, 5] }],
    ["3", { positions: every(6) }],
    ["6", { positions: every(6), offbeat: "straight" }],
    ["6s", { positions: every(6), offbeat: "swung" }],
  ]),
  "6/8": new Map<string, ClickPattern>([
    ["1", { positions: [0] }],
    ["2", { positions: [0, 3] }],
    ["3", { positions: [0, 2, 4] }],
    ["6", { positions: every(6) }],
  ]),
  "9/8": new Map<string, ClickPattern>([
    ["1", { positions: [0] }],
    ["3", { positions: [0, 3, 6] }],
    ["9", { positions: every(9) }],
  ]),
};

/** For a measure in another meter than the song's, where the song's choice means nothing. */
export const fallbackClickPositions: Record<TimeSignature, readonly number[]> = {
  "4/4": [0, 4],
  "3/4": [0, 2, 4],
  "6/8": [0, 3],
  "9/8": [0, 3, 6],
};
