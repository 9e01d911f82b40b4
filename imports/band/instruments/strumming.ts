import { hasSample } from "../../audio/samples/sampleIds";
import { random } from "../../lib/random";

/** How softly a string sounds that a stroke reaches only in part: from -26 dB up to its full level. */
function partialLevel(fraction: number): number {
  return -26 * (1 - Math.log10(1 + 9 * fraction));
}

/**
 * The level that a stroke's spread leaves to a string of the given rank, or null when it doesn't sound.
 */
export function levelWithinSpread(
  rank: number | null,
  spread: number | undefined,
  isHeard: (fraction: number) => boolean,
): number | null {
  if (rank === null) return null;
  if (spread === undefined || rank <= Math.floor(spread)) return 0;
  if (rank > Math.ceil(spread)) return null;
  const fraction = spread - Math.floor(spread);
  return isHeard(fraction) ? partialLevel(fraction) : null;
}

/** Another recording of the same stroke, now and then, so that repeated strokes don't sound alike. */
export function withAlternateTake(id: string): string {
  if (!hasSample(id + "^")) return id;
  if (!hasSample(id + "^^")) return random() < 0.5 ? id : id + "^";
  if (random() < 0.666) return id;
  return random() < 0.5 ? id + "^" : id + "^^";
}
