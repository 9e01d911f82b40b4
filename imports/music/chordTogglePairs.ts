/**
 * Tells the chord editor which type a quality toggle leads to, as pairs of the type without the
 * quality and the type with it. Each list starts with the pair for the plain major chord, and that
 * place matters, since it is the fallback. Several types may lead to one: "m", "m7" and "m9" all
 * become "m6".
 */
export type ChordToggle =
  | "six"
  | "seven"
  | "nine"
  | "maj7"
  | "minor"
  | "diminished"
  | "halfDiminished"
  | "augmented"
  | "five"
  | "sus2"
  | "sus4"
  | "suspended";

/** For each quality toggle of the editor the types that it switches between; the first pair serves all others. */
export const chordTogglePairs: Readonly<
  Record<ChordToggle, readonly (readonly [without: string, withIt: string])[]>
> = {
  six: [
    ["", "6"],
    ["m", "m6"],
    ["m7", "m6"],
    ["m9", "m6"],
  ],
  seven: [
    ["", "7"],
    ["m", "m7"],
    ["m6", "m7"],
    ["m9", "m7"],
    ["^7", "^7"],
    ["4", "7s"],
  ],
  nine: [
    ["", "9"],
    ["m", "m9"],
    ["m6", "m9"],
    ["m7", "m9"],
    ["^", "^9"],
    ["4", "9s"],
  ],
  maj7: [
    ["", "^"],
    ["m", "m^"],
    ["m7", "m^"],
  ],
  minor: [
    ["", "m"],
    ["6", "m6"],
    ["7", "m7"],
    ["9", "m9"],
    ["^", "m^"],
  ],
  diminished: [["", "o"]],
  halfDiminished: [["", "0"]],
  augmented: [["", "+"]],
  five: [["", "5"]],
  sus2: [["", "2"]],
  sus4: [["", "4"]],
  suspended: [
    ["", "4"],
    ["7", "7s"],
    ["9", "9s"],
    ["13", "13s"],
  ],
};
