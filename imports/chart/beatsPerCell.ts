import type { TimeSignature } from "../../types/TimeSignature";

const inThrees: ReadonlySet<TimeSignature> = new Set(["3/4", "6/8", "9/8"]);

/** Ticks of the band that one cell of the chart lasts. */
export function beatsPerCell(timeSignature: TimeSignature): number {
  return inThrees.has(timeSignature) ? 3 : 2;
}
