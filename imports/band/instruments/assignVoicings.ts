import { Reports } from "../../../platform/reports/Reports";
import type { LinearizedMeasure } from "../../chart/LinearizedMeasure";
import type { Chord } from "../../music/Chord";
import { beatPlan } from "./beatPlans";

const reported = new Set<string>();

/** Gives every beat the voicing of its chord; a chord that can't be voiced stays silent and is reported once. */
export function assignVoicings<Voicing>(
  measures: readonly LinearizedMeasure[],
  instrument: string,
  pick: (chord: Chord) => Voicing | undefined,
): void {
  let current: Voicing | undefined;
  for (const beat of measures.flatMap((measure) => measure.beats)) {
    if (beat.chordChanged || !current) current = tryToPick(beat.chord, instrument, pick);
    beatPlan(beat, instrument).chord = current;
  }
}

function tryToPick<Voicing>(
  chord: Chord,
  instrument: string,
  pick: (chord: Chord) => Voicing | undefined,
): Voicing | undefined {
  try {
    const voicing = pick(chord);
    if (voicing) return voicing;
  } catch {
    // Reported below, like a chord that simply isn't there.
  }
  const message = `Couldn't find ${instrument} chord definition for ${chord}`;
  if (!reported.has(message)) Reports.exception(new Error(message));
  reported.add(message);
  return undefined;
}
