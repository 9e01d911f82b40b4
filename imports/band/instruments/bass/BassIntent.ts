export interface BassNoteIntent {
  action: "note";
  /** 1 (E) to 4 (G). */
  string: number;
  /** -2 is the low D below the open E string. */
  fret: number;
  /** How long it rings, in beats; 0 until the next note. */
  beatDuration?: number;
  db?: number;
  omitAboveTpm?: number;
}

export interface BassGhostIntent {
  action: "ghost";
  string: BassString;
  db?: number;
  omitAboveTpm?: number;
}

export type BassIntent = BassNoteIntent | BassGhostIntent;

export type BassString = "e" | "a" | "d" | "g";

/** From the lowest. */
export const bassStrings: readonly BassString[] = ["e", "a", "d", "g"];

export const dropDFret = -2;
