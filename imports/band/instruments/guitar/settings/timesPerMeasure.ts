/** A frequency setting as a count per measure: it doubles with every quarter of the scale, up to one. */
export function timesPerMeasure(frequency: number): number {
  return frequency === 0 ? 0 : 2 ** (4 * frequency - 1) / 8;
}
