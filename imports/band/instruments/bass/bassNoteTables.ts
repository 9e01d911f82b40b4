type RootAndFifth = readonly [root: number, fifth: number];

/** By pitch class from C: root and fifth in the low, middle and high octave, in semitones from the C on the A string. */
export const rootsAndFifths: readonly (readonly [RootAndFifth, RootAndFifth, RootAndFifth])[] = [
  [
    [0, -5],
    [0, 7],
    [12, 7],
  ], // C
  [
    [1, -4],
    [1, -4],
    [13, 8],
  ],
  [
    [2, -3],
    [2, -3],
    [2, 9],
  ], // D
  [
    [3, -2],
    [3, -2],
    [3, 10],
  ],
  [
    [-8, -1],
    [4, -1],
    [4, -1],
  ], // E
  [
    [-7, 0],
    [5, 0],
    [5, 0],
  ], // F
  [
    [-6, 1],
    [6, 1],
    [6, 1],
  ],
  [
    [-5, 2],
    [7, 2],
    [7, 2],
  ], // G
  [
    [-4, 3],
    [8, 3],
    [8, 3],
  ],
  [
    [-3, -8],
    [-3, 4],
    [9, 4],
  ], // A
  [
    [-2, -7],
    [-2, 5],
    [10, 5],
  ],
  [
    [-1, -6],
    [-1, 6],
    [11, 6],
  ], // B
];

export type HalfTimeRole = "root" | "fifth" | "ghost";

/** By pitch class from C. */
export const halfTimeNotes: readonly Record<HalfTimeRole, string>[] = [
  { root: "a3", fifth: "e3", ghost: "e3" }, // C
  { root: "a4", fifth: "e4", ghost: "e4" },
  { root: "d0", fifth: "a0", ghost: "a0" }, // D
  { root: "d1", fifth: "a1", ghost: "a1" },
  { root: "d2", fifth: "a2", ghost: "a2" }, // E
  { root: "d3", fifth: "a3", ghost: "a3" }, // F
  { root: "d4", fifth: "a4", ghost: "a4" },
  { root: "e3", fifth: "d0", ghost: "e3" }, // G
  { root: "e4", fifth: "d1", ghost: "e4" },
  { root: "a0", fifth: "e0", ghost: "e0" }, // A
  { root: "a1", fifth: "e1", ghost: "e1" },
  { root: "a2", fifth: "e2", ghost: "e2" }, // B
];

/** The bass notes of slash chords in half-time, by pitch class from C. */
export const slashNotes: readonly string[] = [
  "a3",
  "a4",
  "d0",
  "d1",
  "e0",
  "e1",
  "e2",
  "e3",
  "e4",
  "a0",
  "a1",
  "a2",
];
