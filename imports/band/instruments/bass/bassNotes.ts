import type { LinearizedBeat } from "../../../chart/LinearizedBeat";
import { rootsAndFifths, halfTimeNotes, slashNotes } from "./bassNoteTables";
import type { HalfTimeRole } from "./bassNoteTables";

/** 0 low, 1 middle, 2 high. */
export type BassOctave = 0 | 1 | 2;

const lowest = -8;
const highest = 13;
const stringStarts = [
  { letter: "e", open: -8, last: -4 },
  { letter: "a", open: -3, last: 1 },
  { letter: "d", open: 2, last: 6 },
  { letter: "g", open: 7, last: highest },
];

/** Where each octave of slash notes begins. */
const slashBase: Record<BassOctave, number> = { 0: -8, 1: -2, 2: 0 };

/** The place on the neck of a pitch, counted in semitones from the C on the A string. */
export function bassNoteFromChromaIndex(index: number): string {
  const string = stringStarts.find(({ open, last }) => index >= open && index <= last);
  if (!string || index < lowest) throw new Error(`No bass note found for chroma index ${index}`);
  return string.letter + (index - string.open);
}

export function bassNoteForBeat(beat: LinearizedBeat, preferRoot: boolean, octave: BassOctave = 1): string {
  const { chord } = beat;
  if (typeof chord.bassChroma === "number") {
    const base = slashBase[octave];
    return bassNoteFromChromaIndex(((chord.bassChroma - base + 24) % 12) + base);
  }
  const [root, fifth] = rootsAndFifths[chord.chroma]![octave];
  const candidate = preferRoot ? root : fifth;
  const next = beat.cell.next?.chordHeard;
  // The fifth is no way to a chord that starts on that very note, nor to one that alters it.
  const leadsNowhere =
    next &&
    (candidate === rootsAndFifths[next.chroma]![octave][0] ||
      (next.chroma === chord.chroma && next.alteredFifth));
  return bassNoteFromChromaIndex(leadsNowhere ? root : candidate);
}

export function halfTimeBassNoteForBeat({ chord }: LinearizedBeat, role: HalfTimeRole): string {
  return typeof chord.bassChroma === "number"
    ? slashNotes[chord.bassChroma]!
    : halfTimeNotes[chord.chroma]![role];
}
