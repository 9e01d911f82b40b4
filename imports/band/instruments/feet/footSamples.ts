/** How many takes of each foot sound there are; a name with a hyphen is one take by itself. */
export const footSamplePermutationCounts = {
  flam: 5,
  toeL: 7,
  toeR: 6,
  stomp: 5,
  "bigflam-01": 0,
  "bigflam-02": 0,
} as const;

export type FootSound = keyof typeof footSamplePermutationCounts;
