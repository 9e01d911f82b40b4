/*
 * Writes an octave into the bass plan of each cell, which playBasicMeasure reads later, so it has
 * to run before the measures are played. Depending on the settings the octave is fixed, alternates
 * between low and high, or drifts at random from a starting point drawn once per call.
 */
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { bounded } from "../../../lib/numbers";
import { random } from "../../../lib/random";
import { cellPlan } from "../beatPlans";
import type { BassCellPlan } from "./BassCellPlan";
import type { BassOctave } from "./bassNotes";
import type { BassSettings } from "./bassSettingDefinitions";

const fixedOctaves = { low: 0, middle: 1, high: 2 } as const;

/** Chooses the octave of every cell for the basic styles. */
export function assignBassOctaves({
  measures,
  settings: { onbeatNotes },
}: {
  measures: readonly LinearizedMeasure[];
  settings: BassSettings;
}): void {
  let wandering: BassOctave = random() < 0.5 ? 0 : 1;
  for (const measure of measures) {
    const first = measure.cells[0];
    // The drift may move only at a line start or on a new root, so the measures between keep one
    // octave.
    if (first && (first.layout.lineStart || first.beats[0]?.chordRootChanged)) wandering = wander(wandering);
    for (const cell of measure.cells) {
      const plan = cellPlan<BassCellPlan>(cell, "bass");
      if (!onbeatNotes.rootOnly) {
        const { alternatingOctaves } = onbeatNotes;
        plan.octave = alternatingOctaves === "random" ? wandering : fixedOctaves[alternatingOctaves];
      } else if (onbeatNotes.rootOctaves === "alternating") {
        const low =
          cell.beats[0]?.chordRootChanged ||
          cell.layout.barStart ||
          cell.split ||
          cell.effect === "stop" ||
          cell.effect === "diamond" ||
          measure.endOfSong;
        plan.octave = low ? 0 : 2;
      } else plan.octave = fixedOctaves[onbeatNotes.rootOctaves];
    }
  }
}

/** Up from the lowest octave, mostly down from the others, and often nowhere. */
function wander(octave: BassOctave): BassOctave {
  // From octave 0 the draw is -2 to 2: up two times in five, else it stays. From the others it is
  // -2 to 1: down half the time.
  const drawn = Math.floor(random() * (octave === 0 ? 5 : 4)) - 2;
  return bounded(octave + Math.sign(drawn), 0, 2) as BassOctave;
}
