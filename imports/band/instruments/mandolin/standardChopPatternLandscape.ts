import type { LandscapePole, PatternLandscape } from "../PatternLandscape";

/** A pole's powers half-way and at the rim, in the order of the landscape's values. */
const pole = (theta: number, halfPowers: number[], fullPowers: number[]): LandscapePole => ({
  theta,
  halfPowers: [...halfPowers, 0, 0],
  fullPowers: [...fullPowers, 0, 0],
});

/**
 * The accents around the off-beat chop. The values are the shares of cells that get an isolated downstroke,
 * a second downstroke and an up-stroke, the chance of a second up-stroke, and the strengths of both strokes.
 */
export const standardChopPatternLandscape: PatternLandscape = {
  centerPowers: [0.3, 0.05, 0.5, 0.3, 0.5, 0.4, 0, 0],
  poles: [
    pole(6 / 8, [0.7, 0.3, 0.8, 0.7, 0.6, 0.7], [1, 1, 1, 1, 0.7, 0.6]),
    pole(7 / 8, [0.2, 0.1, 0.7, 0.7, 0.5, 0.9], [0.5, 0.5, 1, 1, 0.6, 1]),
    pole(0, [0.1, 0.05, 0.8, 0.5, 0.4, 0.6], [0.1, 0.1, 1, 0.7, 0.05, 1]),
    pole(1 / 8, [0.2, 0.05, 0.5, 0.2, 0.4, 0.8], [0, 0, 0.4, 0.4, 0.1, 0.9]),
    pole(2 / 8, [0.1, 0, 0.25, 0.1, 0.5, 0.5], [0, 0, 0, 0, 0.4, 0.5]),
    pole(3 / 8, [0.7, 0.1, 0.3, 0.2, 0.7, 0.5], [0.8, 0.1, 0, 0, 0.8, 0.05]),
    pole(1 / 2, [0.7, 0.3, 0.3, 0.2, 0.7, 0.5], [1.1, 1, 0, 0, 1, 0.05]),
    pole(5 / 8, [0.7, 0.3, 0.7, 0.8, 0.7, 0.6], [1, 1, 0.5, 0.5, 0.7, 0.6]),
  ],
  presets: [
    { name: "None (offbeat chop only)", position: [1, 0.25] },
    { name: "Few accents", position: [0.6, 0.25] },
    { name: "Some downstrokes", position: [1, 0.375] },
    { name: "Some upstrokes", position: [1, 0.125] },
    { name: "Mix of accents", position: [0, 0] },
    { name: "Mixed, mostly downs", position: [0.6, 0.5] },
    { name: "Mixed, syncopated", position: [0.6, 0] },
    { name: "Syncopated upstrokes", position: [1, 0] },
    { name: "Lots, syncopated", position: [1, 0.875] },
    { name: "Lots of accents", position: [1, 0.75] },
    { name: "Lots, mostly downstrokes", position: [1, 0.625] },
    { name: "Downstrokes (every time)", position: [1, 0.5] },
  ],
};
