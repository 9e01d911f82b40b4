/*
 * Turns one value between picking and strumming into the chance of a strummed boom and the number
 * of strings each slot reaches. Styles bring their own gradients, and the setting reads them at
 * its value. The value never changes after construction, so spreads once worked out stay valid.
 */
import { bounded, interpolateAcrossGradient, rounded } from "../../../../lib/numbers";
import { closestCaption } from "../../settings/closestCaption";
import type { Caption } from "../../settings/closestCaption";
import type { InstrumentSetting } from "../../settings/InstrumentSetting";
import { numberWithin, readStored, withoutAbsent } from "../../settings/readStored";

export type Gradient = readonly (readonly [position: number, value: number])[];

const standard = 0.5;

/** From picked single notes (0) to strums throughout (1). */
export class GuitarBrushinessSetting implements InstrumentSetting {
  static readonly presets: readonly Caption[] = [
    { value: 13 / 14, caption: "Heavy strums" },
    { value: 10 / 14, caption: "Mostly strums" },
    { value: 1 / 2, caption: "Strums with bass notes" },
    { value: 4 / 14, caption: "Picks and strums" },
    { value: 1 / 14, caption: "Mostly picks" },
  ];

  readonly value: number;
  /** The chance that a boom is strummed rather than picked. */
  readonly boomStrumProbability: number;
  /**
   * Keyed by the identity of the gradient list, so a style must pass the same array each time to
   * find its spreads again.
   */
  private readonly spreads = new Map<readonly Gradient[], readonly number[]>();

  constructor(stored?: unknown) {
    this.value = bounded(readStored({ v: numberWithin(-1, 1) }, stored).v ?? standard, 0, 1);
    // Up to the standard 0.5 no boom is strummed; from 11/14 on all of them are.
    this.boomStrumProbability = interpolateAcrossGradient(this.value, [
      [0.5, 0],
      [11 / 14, 1],
    ]);
  }

  get closestPreset(): Caption {
    return closestCaption(GuitarBrushinessSetting.presets, this.value);
  }

  /** How many strings each slot of a style reaches. Kept, since styles ask for every measure. */
  spreadsForGradients(gradients: readonly Gradient[]): readonly number[] {
    let spreads = this.spreads.get(gradients);
    if (!spreads) {
      spreads = gradients.map((gradient) => interpolateAcrossGradient(this.value, gradient));
      this.spreads.set(gradients, spreads);
    }
    return spreads;
  }

  serialize() {
    return withoutAbsent({ v: this.value === standard ? undefined : rounded(this.value, 3) });
  }

  closeTo(stored: unknown): boolean {
    // Slightly more than one fourteenth, so 12/14 counts as close to 13/14 but 11/14 doesn't, even
    // with rounding to three decimals.
    return Math.abs(new GuitarBrushinessSetting(stored).value - this.value) <= 1.1 / 14;
  }

  withBrushiness = (value: number) => new GuitarBrushinessSetting({ v: rounded(value, 3) });
}
