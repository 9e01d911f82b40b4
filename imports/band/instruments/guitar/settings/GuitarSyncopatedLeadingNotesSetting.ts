/*
 * Holds one number from 0 to 1 for how often leading notes come, and turns it into a count per
 * measure: 0.5 gives 2 ** 1 / 8 = 0.25, one in four measures.
 */
import { bounded, rounded } from "../../../../lib/numbers";
import type { InstrumentSetting } from "../../settings/InstrumentSetting";
import { anyNumber, readStored, withoutAbsent } from "../../settings/readStored";
import { timesPerMeasure } from "./timesPerMeasure";

export class GuitarSyncopatedLeadingNotesSetting implements InstrumentSetting {
  readonly frequency: number;

  constructor(stored?: unknown) {
    this.frequency = bounded(readStored({ l: anyNumber }, stored).l ?? 0, 0, 1);
  }

  get leadingNotesPerMeasure(): number {
    return timesPerMeasure(this.frequency);
  }

  serialize() {
    // A frequency that rounds to 0 is left out, and the constructor reads its absence as 0.
    return withoutAbsent({ l: rounded(this.frequency, 3) || undefined });
  }

  closeTo(stored: unknown): boolean {
    return new GuitarSyncopatedLeadingNotesSetting(stored).frequency === this.frequency;
  }

  withFrequency = (l: number) => new GuitarSyncopatedLeadingNotesSetting({ l });
}
