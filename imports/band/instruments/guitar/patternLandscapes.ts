/*
 * Holds, for each boom-chuck core, a circular map of how strongly the slots of its pattern are
 * played. A landscape has powers for the centre, poles around the rim given as fractions of a
 * turn, and named presets placed on the same circle. Within a landscape the centre and all poles
 * list the same number of slots, in the same order. Styles get their landscape by core id through
 * patternLandscapeForGuitarCore.
 */
import type { LandscapePole, LandscapePreset, PatternLandscape } from "../PatternLandscape";

/** The centre and eight names around it, one every eighth of a turn, from half a turn on. */
function presetsAround(...names: string[]): LandscapePreset[] {
  // The first name lies at (0 + 4) % 8 / 8 = 0.5, the fifth at 0 and the eighth at 0.375. The
  // order of the names is therefore their place on the circle, and moving one changes what it
  // stands for.
  return [
    { name: "Balanced", position: [0, 0] },
    ...names.map((name, eighths): LandscapePreset => ({ name, position: [0.75, ((eighths + 4) % 8) / 8] })),
  ];
}

const pole = (theta: number, fullPowers: number[], halfPowers?: number[]): LandscapePole => ({
  theta,
  fullPowers,
  halfPowers,
});

/** Eight slots: the beats of a 4/4 bar and what follows each of them. */
export const bluegrassPatternLandscape: PatternLandscape = {
  centerPowers: [0.9, -0.4, 0.9, 0, 0.8, 0.7, 0.9, 0.7],
  poles: [
    pole(6 / 8, [0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9], [0.9, 0.3, 0.9, 0.7, 0.9, 0.85, 0.9, 0.8]),
    pole(7 / 8, [0.8, 0.3, 1, 0.6, 0.3, 0.4, 1, 0.6]),
    pole(0, [0.4, 0, 1, 0, -0.1, 0.5, 1, 0.7]),
    pole(1 / 8, [0.9, 0, 1, 0.2, -0.3, 0.6, 1, 0.9]),
    pole(2 / 8, [1, 0, 0.05, 0, -0.1, 0.6, 0.9, 1], [1, 0, 0.4, 0, 0.2, 0.7, 0.9, 1]),
    pole(3 / 8, [1, 0, 0, 0.3, 1, 0.4, 0.7, 0.9]),
    pole(0.5, [1, -0.1, 0.4, 0.3, 1, -0.1, 0.4, 0.3]),
    pole(5 / 8, [1, 0.4, 0.7, 0.7, 1, 0.4, 0.7, 0.7], [0.95, 0, 0.7, 0.6, 1, 0.2, 0.8, 0.6]),
  ],
  presets: presetsAround(
    "Boom-heavy",
    "Busy & boom-heavy",
    "Busy",
    "Busy & chuck-heavy",
    "Chuck-heavy",
    "Spacious & chuck-heavy",
    "Spacious",
    "Spacious & boom-heavy",
  ),
};

/** Six slots: the beats of a 3/4 cell and what follows each of them. */
export const bluegrassWaltzPatternLandscape: PatternLandscape = {
  centerPowers: [0.9, 0.1, 0.8, 0.5, 0.9, 0.5],
  poles: [
    pole(0.75, [1, 0.7, 1, 1, 1, 1]),
    pole(11 / 12, [0.6, 0.2, 1, 0.6, 1, 0.6]),
    pole(1 / 12, [0.6, -0.1, 1, 0.1, 1, 0.5]),
    pole(0.25, [1, -0.1, -0.05, 0.4, 0.9, 1], [1, -0.1, 0.6, 0, 0.9, 0.4]),
    pole(5 / 12, [1, 1, 0.8, 0, 0.8, 0.3]),
    pole(7 / 12, [1, 1, 0.9, 0.4, 0.9, 0.7]),
  ],
  presets: presetsAround(
    "Front-heavy",
    "Busy & front-heavy",
    "Busy",
    "Busy & chuck-heavy",
    "Chuck-heavy",
    "Spacious & chuck-heavy",
    "Spacious",
    "Spacious & front-heavy",
  ),
};

/**
 * Eight slots, with poles an eighth of a turn apart. Only the pole at 0.125 gives half powers of
 * its own.
 */
export const syncopatedPatternLandscape: PatternLandscape = {
  centerPowers: [0.8, -0.4, 0.6, 0.8, -0.5, 0.7, 0.8, 0.7],
  poles: [
    pole(0, [0.5, 0, 0.3, 1, 0, 0.1, 0.7, 0.2]),
    pole(0.125, [0.6, 0, 0, 1, 0, 0, 0.7, 0], [0.7, 0, 0.3, 1, 0, 0.4, 0.75, 0.1]),
    pole(0.25, [0.8, 0, -0.1, 0.9, 0, 0, 0.9, -0.1]),
    pole(0.375, [0.9, 0, 0, 0.6, 0, 0.1, 1, 0.1]),
    pole(0.5, [1, 0, 0.1, 0.3, 0, 0.2, 1, 0.2]),
    pole(0.625, [1, 0.1, 0.3, 0.5, 0, 0.3, 1, 0.7]),
    pole(0.75, [1, 1, 1, 1, 0.1, 1, 1, 1]),
    pole(0.875, [0.7, 0.1, 0.3, 1, 0, 0.2, 0.7, 0.4]),
  ],
  presets: presetsAround(
    "Downstroke-heavy",
    "Busy & downstroke-heavy",
    "Busy",
    "Busy & upstroke-heavy",
    "Upstroke-heavy",
    "Spacious & upstroke-heavy",
    "Spacious",
    "Spacious & down-heavy",
  ),
};

/**
 * A new core needs an entry here, or the lookup below throws.
 */
const landscapesByCore: ReadonlyMap<string, PatternLandscape> = new Map([
  ["bg", bluegrassPatternLandscape],
  ["bgw", bluegrassWaltzPatternLandscape],
  ["sb", syncopatedPatternLandscape],
]);

/**
 * Needs only the id of the core, and fails loudly rather than falling back on another core's
 * landscape.
 */
export function patternLandscapeForGuitarCore({ id }: { id: string }): PatternLandscape {
  const landscape = landscapesByCore.get(id);
  if (!landscape) throw new Error("No pattern landscape for core " + id);
  return landscape;
}
