export const cMajorScale = ["C", "D", "E", "F", "G", "A", "B"] as const;
export const majorScaleIntervals = [0, 2, 4, 5, 7, 9, 11] as const;
export const minorScaleIntervals = [0, 2, 3, 5, 7, 8, 10] as const;

/** The degree of each semitone above the root; a half value lies between two degrees. */
export const majorIntervals = [1, 1.5, 2, 2.5, 3, 4, 4.5, 5, 5.5, 6, 6.5, 7] as const;
export const minorIntervals = [1, 1.5, 2, 3, 3.5, 4, 4.5, 5, 6, 6.5, 7, 7.5] as const;

/** A code for each pitch class that doesn't depend on spelling: a black key is named by its neighbours. */
export const chromaticLetterCodes = [
  "C",
  "CD",
  "D",
  "DE",
  "E",
  "F",
  "FG",
  "G",
  "GA",
  "A",
  "AB",
  "B",
] as const;

const chromas = new Map(
  cMajorScale.flatMap((letter, degree) => {
    const chroma = majorScaleIntervals[degree]!;
    return [
      [letter, chroma],
      [letter + "#", (chroma + 1) % 12],
      [letter + "b", (chroma + 11) % 12],
    ] as [string, number][];
  }),
);

/** The pitch class of a note, in semitones from C. */
export function chromaForNote(note: string | undefined): number {
  const chroma = chromas.get(note ?? "");
  if (chroma === undefined) throw new Error(`Chroma not found for note "${note}"`);
  return chroma;
}
