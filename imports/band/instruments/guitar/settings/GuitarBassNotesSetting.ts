import { bounded, rounded } from "../../../../lib/numbers";
import type { InstrumentSetting } from "../../settings/InstrumentSetting";
import { anyNumber, oneOf, readStored, withoutAbsent } from "../../settings/readStored";
import { timesPerMeasure } from "./timesPerMeasure";

/** The picked bass notes of the boom-chuck styles. */
export class GuitarBassNotesSetting implements InstrumentSetting {
  readonly mode: "r" | "a" | "w";
  readonly leadingNoteFrequency: number;

  constructor(stored?: unknown) {
    const { m = "a", l = 0 } = readStored({ m: oneOf("r", "a", "w"), l: anyNumber }, stored);
    this.mode = m;
    this.leadingNoteFrequency = bounded(l, 0, 1);
  }

  get rootOnly(): boolean {
    return this.mode === "r";
  }

  get walking(): boolean {
    return this.mode === "w";
  }

  get altBass(): boolean {
    return this.mode !== "r";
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

  withRootOnly = () => this.with({ m: "r" });
  withAlternatingBass = () => this.with({ m: "a" });
  withWalkingBass = () => this.with({ m: "w" });
  withLeadingNoteFrequency = (l: number) => this.with({ l });

  private with(change: object): GuitarBassNotesSetting {
    return new GuitarBassNotesSetting({ ...this.serialize(), ...change });
  }
}
