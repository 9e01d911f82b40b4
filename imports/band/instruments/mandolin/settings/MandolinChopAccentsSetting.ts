import type { LandscapePreset, PatternLandscape } from "../../PatternLandscape";
import { closestBy } from "../../settings/closestCaption";
import { PolarSetting } from "../../settings/PolarSetting";

/** How often, and where, the mandolin plays accents between its chops. */
export class MandolinChopAccentsSetting extends PolarSetting {
  constructor(stored?: unknown) {
    super(stored, { r: 1, t: 0.25 });
  }

  override closestPresetForLandscape({ presets }: PatternLandscape): LandscapePreset {
    return closestBy(presets, ({ position }) => this.distanceTo(...position));
  }
}
