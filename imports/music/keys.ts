import { Chord } from "./Chord";

/** The keys that users are offered, one a pitch class. */
export const majorKeys = ["C", "Db", "D", "Eb", "E", "F", "Gb", "G", "Ab", "A", "Bb", "B"] as const;
export const minorKeys = [
  "Cm",
  "C#m",
  "Dm",
  "Ebm",
  "Em",
  "Fm",
  "F#m",
  "Gm",
  "G#m",
  "Am",
  "Bbm",
  "Bm",
] as const;

/** Keys of older versions come as codes of two letters, or with "-" for a flat. */
export function migrateOldKeyStyle(text: string): string {
  if (!/^[A-G]{2}/.test(text)) return text.replace(/^([A-Ga-g])-/, "$1b");
  const rest = text.slice(2).toLowerCase();
  return text.includes("m") ? `${text[0]}#${rest}` : `${text[1]}b${rest}`;
}

/** Usual capo frets by pitch class, and the one to begin with. */
const capoFrets: readonly (readonly [common: readonly number[], standard: number])[] = [
  [[3, 5], 3], // C
  [[1, 4, 6], 1],
  [[2, 5], 2], // D
  [[1, 3, 6], 3],
  [[2, 4], 2], // E
  [[1, 3, 5], 3], // F
  [[2, 4], 2],
  [[3, 5], 3], // G
  [[1, 4, 6], 1],
  [[2, 5], 2], // A
  [[1, 3, 6], 3],
  [[2, 4], 4], // B
];

export function commonCapoPositionsForKey(key: string | undefined): readonly number[] {
  return key ? capoFrets[new Chord(key).chroma]![0] : [];
}

export function smartDefaultCapoForKey(key: string | undefined): number {
  return key ? capoFrets[new Chord(key).chroma]![1] : 0;
}
