/*
 * Keeps how often and in what manner the guitar plays bass runs into chord changes. Stored values
 * are read, snapped to quarters and held in read-only fields, from which the weights and the runs
 * per measure are derived. Each with-method builds a new setting from the serialized form plus one
 * change.
 */
import { bounded, rounded } from "../../../../lib/numbers";
import type { InstrumentSetting } from "../../settings/InstrumentSetting";
import { flag, numberWithin, oneOf, readStored, withoutAbsent } from "../../settings/readStored";
import { timesPerMeasure } from "./timesPerMeasure";

export type MajorFeel = "sm" | "mm" | "b";

const share = numberWithin(0, 1);
const stored = {
  e: share,
  qeb: share,
  d: flag,
  jf: oneOf("sm", "mm", "b"),
  // Weights of an older form, which the migration has turned into the others.
  ws: share,
  wq: share,
  we: share,
};

/**
 * Bounds first, then snaps to steps of 0.25: 0.6 becomes 2.4, then 2, then 0.5, and anything above
 * 1 becomes 1.
 */
const quarters = (value: number) => rounded(bounded(value, 0, 1) * 4, 0) / 4;

/** How eagerly the guitar runs into chord changes, and how. */
export class GuitarBassRunsSetting implements InstrumentSetting {
  readonly eagerness: number;
  /** From runs in quarter notes (0) to runs in eighths (1). */
  readonly quarterEighthBalance: number;
  readonly useDescendingRuns: boolean;
  readonly majorFeel: MajorFeel;

  constructor(storedForm?: unknown) {
    const { e = 0, qeb = 0, d = false, jf = "mm" } = readStored(stored, storedForm);
    this.eagerness = quarters(e);
    this.quarterEighthBalance = quarters(qeb);
    this.useDescendingRuns = d;
    this.majorFeel = jf;
  }

  /**
   * The two weights add up to 1: a balance of 0.25 gives 0.75 for quarters and 0.25 for eighths.
   */
  get quarterWeight(): number {
    return 1 - this.quarterEighthBalance;
  }

  get eighthWeight(): number {
    return this.quarterEighthBalance;
  }

  get runsPerMeasure(): number {
    return timesPerMeasure(this.eagerness);
  }

  serialize() {
    // Values equal to the constructor's defaults are left out, so the two must be changed
    // together.
    return withoutAbsent({
      e: this.eagerness || undefined,
      qeb: this.quarterEighthBalance || undefined,
      d: this.useDescendingRuns || undefined,
      jf: this.majorFeel === "mm" ? undefined : this.majorFeel,
    });
  }

  closeTo(storedForm: unknown): boolean {
    const other = new GuitarBassRunsSetting(storedForm);
    return (
      Math.abs(other.eagerness - this.eagerness) < 0.1 &&
      Math.abs(other.quarterEighthBalance - this.quarterEighthBalance) < 0.1 &&
      other.useDescendingRuns === this.useDescendingRuns &&
      other.majorFeel === this.majorFeel
    );
  }

  withEagerness = (e: number) => this.with({ e });
  withQuarterEighthBalance = (qeb: number) => this.with({ qeb });
  withDescendingRuns = (d: boolean) => this.with({ d });
  withMajorFeel = (jf: MajorFeel) => this.with({ jf });

  private with(change: object): GuitarBassRunsSetting {
    return new GuitarBassRunsSetting({ ...this.serialize(), ...change });
  }
}
