export type MandolinBias = "low" | "midLow" | "midHigh" | "high";

export interface MandolinIntent {
  action: "chop" | "downstroke" | "upstroke";
  /** Level of the whole gesture. */
  db: number;
  /** Strength class of a stroke's pick noise. */
  velocity?: number;
  /** How many strings sound; a fraction sounds one more, softer. Absent: all that are fretted. */
  chordSpread?: number;
  /** Seconds the strings ring; 0 or less leaves only the pick noise. */
  chordDuration?: number;
  /** The same in beats, for strokes that ring long. */
  chordBeatDuration?: number;
  /** Added to the strings only, not to the pick noise. */
  chordAttenuation?: number;
  /** Which strings an up-stroke reaches first. */
  bias?: MandolinBias;
  /** How hard a chop is. */
  attack?: "soft" | "normal" | "hard";
}

type Options = Omit<MandolinIntent, "action">;

export const MandolinActions = {
  chop: (options: Options): MandolinIntent => ({ action: "chop", ...options }),
  downstroke: (options: Options): MandolinIntent => ({ action: "downstroke", ...options }),
  upstroke: (options: Options): MandolinIntent => ({ action: "upstroke", ...options }),
};
