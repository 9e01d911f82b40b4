/*
 * Keeps how the boom-chuck bass notes are chosen, as a mode and a frequency of leading notes. The
 * stored form is short: mode "a" and frequency 0 are left out and filled in again on reading.
 */
import { rounded } from "../../../../lib/numbers";
import type { InstrumentSetting } from "../../settings/InstrumentSetting";
import { notesMode, NotesModeSetting } from "../../settings/NotesModeSetting";
import { anyNumber, readStored, withoutAbsent } from "../../settings/readStored";
import { timesPerMeasure } from "./timesPerMeasure";

/** The picked bass notes of the boom-chuck styles. */
export class GuitarBassNotesSetting extends NotesModeSetting implements InstrumentSetting {
  constructor(stored?: unknown) {
    const { m = "a", l = 0 } = readStored({ m: notesMode, l: anyNumber }, stored);
    super(m, l);
  }

  get leadingNotesPerMeasure(): number {
    return timesPerMeasure(this.leadingNoteFrequency);
  }

  serialize() {
    return withoutAbsent({
      m: this.mode === "a" ? undefined : this.mode,
      l: rounded(this.leadingNoteFrequency, 3) || undefined,
    });
  }

  closeTo(stored: unknown): boolean {
    const other = new GuitarBassNotesSetting(stored);
    return other.mode === this.mode && other.leadingNoteFrequency === this.leadingNoteFrequency;
  }

  protected override with(change: object): this {
    // Changes go through the stored form, so the result is a new object and an unchanged frequency
    // comes out rounded to three decimals.
    return new GuitarBassNotesSetting({ ...this.serialize(), ...change }) as this;
  }
}
