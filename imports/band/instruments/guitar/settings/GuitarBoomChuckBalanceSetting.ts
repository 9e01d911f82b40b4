/*
 * Turns one balance value into the powers of the boom and the chuck, and for the waltz into one
 * for each of its two chucks. The value is read once in the constructor and the powers follow from
 * it, so a change of balance makes a new object.
 */
import { interpolateAcrossGradient, rounded } from "../../../../lib/numbers";
import { closestCaption } from "../../settings/closestCaption";
import type { Caption } from "../../settings/closestCaption";
import type { InstrumentSetting } from "../../settings/InstrumentSetting";
import { numberWithin, readStored, withoutAbsent } from "../../settings/readStored";

/** Loudness of booms against chucks, from -1 (booms) to 1 (chucks), in 4/4. */
export class GuitarBoomChuckBalanceSetting implements InstrumentSetting {
  static readonly presets: readonly Caption[] = [
    { value: -1, caption: "Booms much louder" },
    { value: -2 / 3, caption: "Booms louder" },
    { value: -1 / 3, caption: "Booms slightly louder" },
    { value: 0, caption: "Equal booms & chucks" },
    { value: 1 / 3, caption: "Chucks slightly louder" },
    { value: 2 / 3, caption: "Chucks louder" },
    { value: 1, caption: "Chucks much louder" },
  ];

  readonly value: number;
  readonly boomPower: number;
  readonly chuckPower: number;

  constructor(stored?: unknown) {
    // At 0 both powers are 0.75. At 0.4 the boom drops to 0.55 and the chuck rises to 0.85; at -1
    // the boom is 1 and the chuck 0.25.
    const value = (this.value = readStored({ v: numberWithin(-1, 1) }, stored).v ?? 0);
    // The favoured stroke gains half of what the other loses.
    this.boomPower = 0.75 - (value < 0 ? 0.25 : 0.5) * value;
    this.chuckPower = 0.75 + (value > 0 ? 0.25 : 0.5) * value;
  }

  get closestPreset(): Caption {
    return closestCaption(GuitarBoomChuckBalanceSetting.presets, this.value);
  }

  serialize() {
    return withoutAbsent({ v: rounded(this.value, 2) || undefined });
  }

  closeTo(stored: unknown): boolean {
    return Math.abs(this.withStored(stored).value - this.value) < 0.1;
  }

  withBalance(value: number): this {
    return this.withStored({ v: value });
  }

  private withStored(stored: unknown): this {
    // Builds from the object's own class, so a waltz setting stays one, with its two chuck powers.
    return new (this.constructor as new (stored: unknown) => this)(stored);
  }
}

/** The same in 3/4, where the bar has two chucks. */
export class GuitarBoomChuckWaltzBalanceSetting extends GuitarBoomChuckBalanceSetting {
  /**
   * Field initialisers run after the parent's constructor, so the value is already set here. This
   * chuck reaches 0.75 only at 0.2, the second one already at 0.
   */
  readonly chuck1Power = interpolateAcrossGradient(this.value, [
    [-0.8, 0.25],
    [0.2, 0.75],
    [1, 1],
  ]);
  readonly chuck2Power = interpolateAcrossGradient(this.value, [
    [-1, 0.25],
    [-0.3, 0.7],
    [0, 0.75],
    [1, 1],
  ]);
}
