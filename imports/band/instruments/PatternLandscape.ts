import { bounded, lerp, threeWayLerp } from "../../lib/numbers";

/** What a direction on the feel disc means: one power a slot at the rim, and half-way if it isn't the middle. */
export interface LandscapePole {
  theta: number;
  fullPowers: readonly number[];
  halfPowers?: readonly number[];
}

/** How each point of a feel disc shapes a style's pattern. Angles are fractions of a turn. */
export interface PatternLandscape {
  centerPowers: readonly number[];
  poles: readonly LandscapePole[];
  presets: readonly LandscapePreset[];
}

export interface LandscapePreset {
  name: string;
  position: readonly [r: number, theta: number];
}

/** Where a pole's half powers stand between centre and rim. */
const halfWay = 0.666;

/** The powers at a point: between the two nearest poles, each between its centre and its rim. */
export function interpolateBetweenPolesInPolarChart(
  centerPowers: readonly number[],
  poles: readonly LandscapePole[],
  r: number,
  theta: number,
): number[] {
  const lowest = Math.min(...poles.map((pole) => pole.theta));
  const distances = poles
    .map((pole) => {
      const angle = theta < lowest && pole.theta >= 0.5 ? pole.theta - 1 : pole.theta;
      return { pole, distance: Math.min(Math.abs(angle - theta), Math.abs(angle - theta + 1)) };
    })
    .sort((a, b) => a.distance - b.distance);
  const [first, second] = distances;
  if (!first || !second) throw new Error("Could not find lower and upper poles");
  const weight = first.distance / (first.distance + second.distance);
  return centerPowers.map((center, slot) => {
    const powerTowards = ({ fullPowers, halfPowers }: LandscapePole) => {
      const full = fullPowers[slot] ?? 0;
      return threeWayLerp(center, halfPowers?.[slot] ?? (full + center) / 2, full, r, halfWay);
    };
    return bounded(lerp(powerTowards(first.pole), powerTowards(second.pole), weight), 0, 1);
  });
}
