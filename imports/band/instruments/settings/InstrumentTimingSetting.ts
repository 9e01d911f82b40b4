import type { TimeSignature } from "../../../../types/TimeSignature";
import { rounded } from "../../../lib/numbers";
import type { InstrumentSetting } from "./InstrumentSetting";

const farthest = 0.1;

/** How far each on-beat stroke is played behind (positive) or ahead of its beat, in beats. */
export class InstrumentTimingSetting implements InstrumentSetting {
  readonly beatAdjustments: readonly number[];

  constructor(stored?: unknown) {
    this.beatAdjustments = serializedTimingSettingSchema(stored) ?? [];
  }

  /** The adjustment of a beat of a measure; meters in eighths have none. */
  adjustmentFor(timeSignature: TimeSignature, beatInMeasure: number): number {
    if (timeSignature === "4/4") return this.beatAdjustments[beatInMeasure % 2] ?? 0;
    if (timeSignature === "3/4") return this.beatAdjustments[beatInMeasure % 3] ?? 0;
    return 0;
  }

  serialize(): number[] {
    return [...this.beatAdjustments];
  }

  closeTo(stored: unknown): boolean {
    const other = Array.isArray(stored) ? stored : [];
    return [0, 1, 2, 3].every((i) => Math.abs((this.beatAdjustments[i] ?? 0) - (other[i] ?? 0)) < 0.01);
  }

  withAdjustedBeat(index: number, value: number): this {
    const adjustments = this.serialize();
    adjustments[index] = rounded(value, 4);
    return new (this.constructor as new (stored: unknown) => this)(Array.from(adjustments, (n) => n ?? 0));
  }
}

/** The list as stored, gaps filled with 0, or nothing when any entry is not a shift the band allows. */
export function serializedTimingSettingSchema(stored: unknown): number[] | null {
  if (!Array.isArray(stored)) return null;
  const adjustments = Array.from(stored as unknown[], (entry) => entry ?? 0);
  const valid = adjustments.every(
    (entry): entry is number => typeof entry === "number" && Math.abs(entry) <= farthest,
  );
  return valid ? (adjustments as number[]) : null;
}
