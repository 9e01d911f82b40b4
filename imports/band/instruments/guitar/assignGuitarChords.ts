import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { assignVoicings } from "../assignVoicings";
import { generateChordPickingOptions, GuitarChordLibrary } from "./GuitarChordLibrary";
import type { GuitarOpenVoicingsSetting } from "./settings/GuitarOpenVoicingsSetting";

/** Voices every beat. One choice of shapes serves the whole run, even where the key changes inside it. */
export function assignGuitarChords({
  measures,
  openVoicings,
  chordStyle,
}: {
  measures: readonly LinearizedMeasure[];
  openVoicings: GuitarOpenVoicingsSetting;
  chordStyle?: string;
}): void {
  const options = generateChordPickingOptions({ key: measures[0]?.keyChord, openVoicings, chordStyle });
  assignVoicings(measures, "guitar", (chord) => GuitarChordLibrary.pickChord(chord, options));
}
