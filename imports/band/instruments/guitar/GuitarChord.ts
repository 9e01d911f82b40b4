import type { Chord } from "../../../music/Chord";
import type { GuitarStrumSpec } from "./guitarChordStrumSpecs";

/** One voicing. Shared between beats, so never changed. */
export interface GuitarChord {
  readonly chord: Chord;
  /** One character a string, low E first: the fret, "D" the dropped low string, "_" not played. */
  readonly strings: string;
  /** The fingering before the capo moved it. */
  readonly shapeStrings: string;
  readonly shapeChord: Chord;
  readonly bassNotePosition: { readonly string: number; readonly fret: number | undefined };
  readonly capo: number;
  readonly strumSpec: GuitarStrumSpec;
  readonly closed: boolean;
  readonly droning: boolean;
  readonly dropD: boolean;
}
