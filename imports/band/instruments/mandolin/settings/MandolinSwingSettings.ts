/*
 * Supplies the swing style's captions and decibel range to the shared sustain and backbeat
 * settings, which do the reading, comparing and copying.
 */
import { BackbeatSetting } from "../../settings/BackbeatSetting";
import type { Caption } from "../../settings/closestCaption";
import { DampenedSustainSetting } from "../../settings/DampenedSustainSetting";
import { sustainCaptions } from "../../settings/sustainCaptions";
import type { SustainPair } from "../../settings/sustainCaptions";

/** How long the chord is held in the swing style, on the beat and between beats. */
export class MandolinSwingSustainSetting extends DampenedSustainSetting {
  static readonly presets = sustainCaptions("Totally dry", "Mostly dry", "Short");
  static readonly combinedPresets: readonly Caption<SustainPair>[] = [
    { value: { b1: 0, b2: 0 }, caption: "Super short (all beats)" },
    { value: { b1: 1 / 3, b2: 1 / 3 }, caption: "Triplet eighths (all beats)" },
    { value: { b1: 2 / 3, b2: 2 / 3 }, caption: "Triplet quarters (all beats)" },
    { value: { b1: 1, b2: 0 }, caption: "Full / Dry" },
    { value: { b1: 1, b2: 1 / 12 }, caption: "Full / Mostly dry" },
    { value: { b1: 1, b2: 1 / 3 }, caption: "Full / Triplet eighth" },
  ];

  /**
   * Takes the stored form alone, because the base class makes its copies by calling this
   * constructor with that one argument.
   */
  constructor(stored?: unknown) {
    super(stored, MandolinSwingSustainSetting.presets, MandolinSwingSustainSetting.combinedPresets);
  }
}

export class MandolinSwingBackbeatSetting extends BackbeatSetting {
  constructor(stored?: unknown) {
    // At a value of 0.5 the strokes on the beat lose 3.5 dB and those between gain 1 dB.
    super(stored, { reduction: 7, boost: 2 });
  }
}
