/** One glyph of a style's rhythm picture; an empty entry leaves its slot blank. */
export interface PatternVizCommand {
  /** A down- or up-stroke arrow; without it the slot shows a dot. */
  dir?: "d" | "u";
  /** Vertical place: 0 the bass side, 1 the treble side. */
  biasY?: number;
  thickness?: number;
  opacity?: number;
  /** Length of the stem behind the head; 0 is the head alone. */
  tail?: number;
  tailOpacity?: number;
  /** Below 1 the stroke is drawn dampened. */
  sustain?: number;
  /** A cross in place of the head. */
  chick?: boolean | "partial";
}

export type PatternViz = (PatternVizCommand | null | undefined)[];
