import type { LandscapePreset, PatternLandscape } from "../../PatternLandscape";
import { closestBy } from "../../settings/closestCaption";
import { PolarSetting } from "../../settings/PolarSetting";

/** Up to here the feel counts as balanced, whatever its direction. */
const centre = 0.2;

/** The feel of the boom-chuck styles with up-strokes. */
export class GuitarCircularStrumShapeSetting extends PolarSetting {
  constructor(stored?: unknown) {
    super(stored, { r: 0, t: 0 });
  }

  override closestPresetForLandscape({ presets }: PatternLandscape): LandscapePreset {
    if (this.polarR <= centre) return presets.findLast(({ position }) => position[0] === 0) ?? presets[0]!;
    const around = presets.filter(({ position }) => position[0] > 0);
    return closestBy(around.length > 0 ? around : presets.slice(0, 1), ({ position }) => {
      const turn = Math.abs(position[1] - this.polarTheta);
      return Math.min(turn, 1 - turn);
    });
  }
}
