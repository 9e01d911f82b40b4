/*
 * Turns one stored number from 0 to 1 into a cut for strokes on the beat and a boost for those
 * between, both scaled by the subclass's range. Comparing and changing go through a newly built
 * copy, so the same validation applies there.
 */
import { rounded } from "../../../lib/numbers";
import { closestCaption } from "./closestCaption";
import type { Caption } from "./closestCaption";
import type { InstrumentSetting } from "./InstrumentSetting";
import { numberWithin, readStored } from "./readStored";

/** How much the strokes between the beats outweigh those on them. */
export abstract class BackbeatSetting implements InstrumentSetting {
  static readonly presets: readonly Caption[] = [
    { value: 0, caption: "None" },
    { value: 1 / 6, caption: "Very light" },
    { value: 2 / 6, caption: "Light" },
    { value: 1 / 2, caption: "Medium" },
    { value: 4 / 6, caption: "Heavy" },
    { value: 5 / 6, caption: "Very heavy" },
    { value: 1, caption: "100% (no onbeat at all)" },
  ];

  readonly value: number;
  /** Infinite at the far end: nothing sounds on the beat. */
  readonly onbeatDbReduction: number;
  readonly offbeatDbBoost: number;

  constructor(stored: unknown, range: { reduction: number; boost: number }) {
    this.value = readStored({ v: numberWithin(0, 1) }, stored).v ?? 0.333;
    // Exactly 1 silences the beat; 0.99 with a reduction of 7 still cuts just 6.93 dB.
    this.onbeatDbReduction = this.value === 1 ? Infinity : range.reduction * this.value;
    this.offbeatDbBoost = range.boost * this.value;
  }

  get closestPreset(): Caption {
    return closestCaption(BackbeatSetting.presets, this.value);
  }

  serialize() {
    return { v: rounded(this.value, 2) };
  }

  closeTo(stored: unknown): boolean {
    return Math.abs(this.withStored(stored).value - this.value) <= 0.05;
  }

  /**
   * A number outside 0 to 1 is not clamped: the copy falls back to 0.333.
   */
  withValue(value: number): this {
    return this.withStored({ v: value });
  }

  /**
   * Builds the concrete subclass, whose constructor must therefore need nothing but the stored
   * form.
   */
  private withStored(stored: unknown): this {
    return new (this.constructor as new (stored: unknown) => this)(stored);
  }
}
