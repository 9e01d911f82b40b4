import type { NeckPosition } from "./guitarStrings";

interface Common {
  /** Relative to the samples' natural level. */
  db?: number;
}

interface Stroke extends Common {
  /** Names the row of the chord shape's ranks: which strings take part first. */
  bias: string;
  /** How many strings sound; a fraction sounds one more, softer. Absent: all that may. */
  spread?: number;
}

export type GuitarIntent =
  | (Common & { action: "pick"; note: "root" | "fifth" })
  | (Common & { action: "pick"; note?: undefined } & NeckPosition)
  | (Stroke & { action: "strum"; direction: "D" | "U"; omitAboveTpm?: number; stringToStringDelay?: number })
  /** Rings for `duration` beats, then is choked; 0 is a dead, percussive chop. */
  | (Stroke & { action: "chop"; duration: number; stringToStringDelay?: number })
  /** A muted scratch. */
  | (Stroke & { action: "chick" })
  /** One string of the chord shape's cross-picking order, from 1. */
  | (Common & { action: "crosspick"; noteInSeries: number; series?: string });

type Options<Action extends GuitarIntent["action"]> = Partial<
  Omit<Extract<GuitarIntent, { action: Action }>, "action">
>;

export const GuitarActions = {
  bassNote: (note: "root" | "fifth", options?: Common): GuitarIntent => ({
    action: "pick",
    note,
    ...options,
  }),
  pickSpecified: ({ string, fret }: NeckPosition, options?: Common): GuitarIntent => ({
    action: "pick",
    string,
    fret,
    ...options,
  }),
  strumDown: (bias: string, options?: Options<"strum">): GuitarIntent => ({
    action: "strum",
    direction: "D",
    bias,
    ...options,
  }),
  strumUp: (bias: string, options?: Options<"strum">): GuitarIntent => ({
    action: "strum",
    direction: "U",
    bias,
    ...options,
  }),
  chop: (duration: number, bias: string, options?: Options<"chop">): GuitarIntent => ({
    action: "chop",
    duration,
    bias,
    ...options,
  }),
  chick: (bias: string, options?: Options<"chick">): GuitarIntent => ({ action: "chick", bias, ...options }),
  crosspick: (options: { noteInSeries: number; db?: number }): GuitarIntent => ({
    action: "crosspick",
    series: "std",
    ...options,
  }),
};
