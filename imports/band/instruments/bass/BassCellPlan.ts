import type { BassOctave } from "./bassNotes";

/** What a bass style's preparation leaves in a cell for its measures to read. */
export interface BassCellPlan {
  octave?: BassOctave;
  /** The cell's notes of a walking line, in semitones from the C on the A string. */
  walkingBassChromaIndices?: number[];
}
