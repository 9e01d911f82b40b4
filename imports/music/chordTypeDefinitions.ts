/**
 * Describes the chord types by code, for display, speech and playing. A definition gives the full
 * formula as text and the tones as numbers, folded into one octave and in rising order: in "7b9"
 * the flat ninth is 13 semitones up and stands as 1. A second map holds the spoken labels, which
 * `Chord.toAria` uses. Both maps have the same codes, so a new type belongs in both, and in
 * `chordTypeMarks` if short renderings are to show it. A lookup can give undefined, because a
 * chord may carry any text as its type.
 */
export interface ChordType {
  /**
   * The name to show, filled in even for major, whose code and label are empty. Code and name tell
   * types apart, but the intervals don't: "+7" and "7#5" share 0, 4, 8, 10, "7b5" and "7#11" share
   * 0, 4, 6, 10, and "11", "9s" and "13s" share 0, 2, 5, 7, 10. A search by intervals can
   * therefore find more than one type.
   */
  name: string;
  /**
   * A second common name, present on just a few types, such as "half-diminished" for "0". Code
   * that shows it has to cope with its absence.
   */
  altName?: string;
  /**
   * Empty for major, because the root alone says it; test for undefined rather than for an empty
   * text when asking whether a type is known. The wording isn't always that of `chordAriaLabels`:
   * "7s" is "seven suss" here and "seven sus" there, and "4" is "suss four" here and "sus" there.
   * A change here alone doesn't alter what `Chord.toAria` says.
   */
  ariaLabel: string;
  /** The formula; a degree in parentheses is optional. */
  steps: string;
  /** The tones the band relies on, in semitones above the root. Not always the full formula. */
  intervals: readonly number[];
}

/** By type code; major is the empty one. A map, since the type of a chord is free text. */
export const chordTypeDefinitions: ReadonlyMap<string, ChordType> = new Map<string, ChordType>([
  ["", { name: "major", ariaLabel: "", steps: "1, 3, 5", intervals: [0, 4, 7] }],
  ["6", { name: "major 6", ariaLabel: "six", steps: "1, 3, 5, 6", intervals: [0, 4, 7, 9] }],
  [
    "69",
    {
      name: "major 6/9",
      altName: "6add9",
      ariaLabel: "six nine",
      steps: "1, 3, 5, 6, 9",
      intervals: [0, 2, 4, 7, 9],
    },
  ],
  ["^", { name: "major 7th", ariaLabel: "major seven", steps: "1, 3, 5, 7", intervals: [0, 4, 7, 11] }],
  ["^9", { name: "major 9th", ariaLabel: "major nine", steps: "1, 3, 5, 7, 9", intervals: [0, 2, 4, 7, 11] }],
  [
    "^13",
    {
      name: "major 13th",
      ariaLabel: "major thirteen",
      steps: "1, (3), 5, 7, 9, 13",
      intervals: [0, 2, 5, 7, 11],
    },
  ],
  ["7", { name: "dominant 7th", ariaLabel: "seven", steps: "1, 3, 5, b7", intervals: [0, 4, 7, 10] }],
  ["9", { name: "dominant 9th", ariaLabel: "nine", steps: "1, (3), 5, b7, 9", intervals: [0, 2, 7, 10] }],
  [
    "11",
    {
      name: "dominant 11th",
      ariaLabel: "eleven",
      steps: "1, (3), 5, b7, 9, 11",
      intervals: [0, 2, 5, 7, 10],
    },
  ],
  [
    "13",
    {
      name: "dominant 13th",
      ariaLabel: "thirteen",
      steps: "1, (3), 5, b7, 9, (11), 13",
      intervals: [0, 2, 5, 7, 9, 10],
    },
  ],
  [
    "7s",
    {
      name: "dominant 7th suspended 4th",
      ariaLabel: "seven suss",
      steps: "1, 4, 5, b7",
      intervals: [0, 5, 7, 10],
    },
  ],
  [
    "9s",
    {
      name: "dominant 9th suspended 4th",
      ariaLabel: "nine suss",
      steps: "1, 4, 5, b7, 9",
      intervals: [0, 2, 5, 7, 10],
    },
  ],
  [
    "13s",
    {
      name: "dominant 13th suspended 4th",
      ariaLabel: "thirteen suss",
      steps: "1, 4, 5, b7, 9, 13",
      intervals: [0, 2, 5, 7, 10],
    },
  ],
  ["m", { name: "minor", ariaLabel: "minor", steps: "1, b3, 5", intervals: [0, 3, 7] }],
  ["m6", { name: "minor 6", ariaLabel: "minor six", steps: "1, b3, 5, 6", intervals: [0, 3, 7, 9] }],
  [
    "m69",
    {
      name: "minor 6/9",
      altName: "m6add9",
      ariaLabel: "minor six nine",
      steps: "1, b3, 5, 6, 9",
      intervals: [0, 2, 3, 7, 9],
    },
  ],
  [
    "mb6",
    { name: "minor flat 6", ariaLabel: "minor flat 6", steps: "1, b3, 5, b6", intervals: [0, 3, 7, 8] },
  ],
  ["m7", { name: "minor 7th", ariaLabel: "minor seven", steps: "1, b3, 5, b7", intervals: [0, 3, 7, 10] }],
  [
    "m9",
    { name: "minor 9th", ariaLabel: "minor nine", steps: "1, b3, 5, b7, 9", intervals: [0, 2, 3, 7, 10] },
  ],
  [
    "m11",
    {
      name: "minor 11th",
      ariaLabel: "minor eleven",
      steps: "1, b3, 5, b7, 9, 11",
      intervals: [0, 3, 5, 7, 10],
    },
  ],
  [
    "m^",
    {
      name: "minor major 7th",
      ariaLabel: "minor major seven",
      steps: "1, b3, 5, 7",
      intervals: [0, 3, 7, 11],
    },
  ],
  [
    "m^9",
    {
      name: "minor major 9th",
      ariaLabel: "minor major nine",
      steps: "1, b3, 5, 7, 9",
      intervals: [0, 2, 3, 7, 11],
    },
  ],
  ["o", { name: "diminished 7th", ariaLabel: "diminished", steps: "1, b3, b5, 6", intervals: [0, 3, 6, 9] }],
  [
    "0",
    {
      name: "minor 7th flat 5",
      altName: "half-diminished",
      ariaLabel: "minor seven flat five",
      steps: "1, b3, b5, b7",
      intervals: [0, 3, 6, 10],
    },
  ],
  [
    "o^",
    {
      name: "diminished major 7th",
      ariaLabel: "diminished major seven",
      steps: "1, b3, b5, 7",
      intervals: [0, 3, 6, 11],
    },
  ],
  [
    "o9",
    {
      name: "diminished 9th",
      ariaLabel: "diminished nine",
      steps: "1, b3, b5, b7, 9",
      intervals: [0, 2, 3, 6, 10],
    },
  ],
  ["+", { name: "augmented", ariaLabel: "augmented", steps: "1, 3, #5", intervals: [0, 4, 8] }],
  [
    "+7",
    {
      name: "augmented 7th",
      ariaLabel: "augmented seventh",
      steps: "1, 3, #5, b7",
      intervals: [0, 4, 8, 10],
    },
  ],
  ["5", { name: "fifth (power chord)", ariaLabel: "five", steps: "1, 5", intervals: [0, 7] }],
  ["4", { name: "suspended 4th", ariaLabel: "suss four", steps: "1, 4, 5", intervals: [0, 5, 7] }],
  ["2", { name: "suspended 2nd", ariaLabel: "suss two", steps: "1, 2, 5", intervals: [0, 2, 7] }],
  [
    "7b9",
    {
      name: "dominant 7th flat 9th",
      ariaLabel: "seven flat nine",
      steps: "1, 3, 5, b7, b9",
      intervals: [0, 1, 4, 7, 10],
    },
  ],
  [
    "7#9",
    {
      name: "dominant 7th sharp 9th",
      ariaLabel: "seven sharp nine",
      steps: "1, 3, 5, b7, #9",
      intervals: [0, 3, 4, 7, 10],
    },
  ],
  [
    "7b5",
    {
      name: "dominant 7th flat 5th",
      ariaLabel: "seven flat five",
      steps: "1, 3, b5, b7",
      intervals: [0, 4, 6, 10],
    },
  ],
  [
    "7#11",
    {
      name: "dominant 7th sharp 11th",
      ariaLabel: "seven sharp eleven",
      steps: "1, 3, (5), b7, (9), #11",
      intervals: [0, 4, 6, 10],
    },
  ],
  [
    "7#5",
    {
      name: "dominant 7th sharp 5th",
      ariaLabel: "seven sharp five",
      steps: "1, 3, #5, b7",
      intervals: [0, 4, 8, 10],
    },
  ],
  [
    "7b13",
    {
      name: "dominant 7th flat 13th",
      ariaLabel: "seven flat thirteen",
      steps: "1, 3, 5, b7, b13",
      intervals: [0, 4, 7, 8, 10],
    },
  ],
]);

/** How a type is spoken after the root. */
export const chordAriaLabels: ReadonlyMap<string, string> = new Map([
  ["", ""],
  ["6", "six"],
  ["69", "six nine"],
  ["^", "major seven"],
  ["^9", "major nine"],
  ["^13", "major thirteen"],
  ["7", "seven"],
  ["9", "nine"],
  ["11", "eleven"],
  ["13", "thirteen"],
  ["7s", "seven sus"],
  ["9s", "nine sus"],
  ["13s", "thirteen sus"],
  ["m", "minor"],
  ["m6", "minor six"],
  ["m69", "minor six nine"],
  ["mb6", "minor flat 6"],
  ["m7", "minor seven"],
  ["m9", "minor nine"],
  ["m11", "minor eleven"],
  ["m^", "minor major seven"],
  ["m^9", "minor major nine"],
  ["o", "diminished"],
  ["0", "minor seven flat five"],
  ["o^", "diminished major seven"],
  ["o9", "diminished nine"],
  ["+", "augmented"],
  ["+7", "augmented seventh"],
  ["5", "five"],
  ["4", "sus"],
  ["2", "sus two"],
  ["7b9", "seven flat nine"],
  ["7#9", "seven sharp nine"],
  ["7b5", "seven flat five"],
  ["7#11", "seven sharp eleven"],
  ["7#5", "seven sharp five"],
  ["7b13", "seven flat thirteen"],
]);
