import { closestBy, closestCaption } from "./closestCaption";
import type { Caption } from "./closestCaption";

export interface SustainPair {
  /** Beats that on-beat strokes ring. */
  b1: number;
  /** The same for the strokes between them. */
  b2: number;
}

/** Captions of sustains by twelfths of a beat; instruments differ in the words for the shortest. */
export function sustainCaptions(...shortest: [string, string, string]): readonly Caption[] {
  return [
    ...shortest,
    "16th note",
    "Triplet eighth",
    "Almost eighth",
    "Eighth note",
    "Eighth plus",
    "Triplet quarter",
    "Dotted eighth",
    "Almost full",
    "Basically full",
    "Full",
  ].map((caption, twelfths) => ({ value: twelfths / 12, caption }));
}

export function closestSustainPair(pairs: readonly Caption<SustainPair>[], { b1, b2 }: SustainPair) {
  return closestBy(pairs, ({ value }) => Math.abs(value.b1 - b1) + Math.abs(value.b2 - b2));
}

/** One caption when both strokes ring alike, else both. */
export function sustainStatusText(captions: readonly Caption[], { b1, b2 }: SustainPair): string {
  const onbeat = closestCaption(captions, b1);
  const offbeat = closestCaption(captions, b2);
  return onbeat === offbeat ? `${onbeat.caption} (all beats)` : `${onbeat.caption} / ${offbeat.caption}`;
}
