/*
 * Expands a table of shapes into voicings by sliding each one up the neck, and looks voicings up
 * by chord. The first lookup builds the whole collection and keeps it in a module variable that
 * later lookups share.
 */
import { Chord } from "../../../music/Chord";
import { ChordVoicings } from "../ChordVoicings";
import { mandolinChordDefinitionsArray } from "./mandolinChordDefinitionsArray";
import type { MandolinShapeRow } from "./mandolinChordDefinitionsArray";

/** One voicing of the four strings G, D, A, E: a hexadecimal fret each, "_" not played. */
export interface MandolinChord {
  readonly chord: Chord;
  readonly strings: string;
  readonly shapeStrings: string;
  readonly raisedBy: number;
  readonly style?: "bluegrass";
}

const mostRaised = 10;
/**
 * The last fret that fits one hexadecimal digit, which keeps a voicing at one character a string.
 */
const highestFret = 15;

let library: ChordVoicings<MandolinChord> | undefined;

/** Every voicing the mandolin knows, built on first use. A slash bass plays no part. */
export const MandolinChordLibrary = {
  getChords: (chord: Chord): readonly MandolinChord[] => voicings().getChords(chord),

  pickChord(asked: Chord | string, { style }: { style?: string } = {}): MandolinChord | undefined {
    const candidates = voicings().getChords(typeof asked === "string" ? new Chord(asked) : asked);
    // With no style asked for, undefined matches the voicings that carry no style, so those are
    // preferred to the styled ones.
    return candidates.find((voicing) => voicing.style === style) ?? candidates[0];
  },
};

function voicings(): ChordVoicings<MandolinChord> {
  if (library) return library;
  library = new ChordVoicings<MandolinChord>((voicing) => voicing.raisedBy);
  for (const row of mandolinChordDefinitionsArray)
    for (const voicing of raised(row)) library.addChord(voicing);
  library.sort();
  return library;
}

function* raised([shapeStrings, name, style]: MandolinShapeRow): Generator<MandolinChord> {
  const shapeChord = new Chord(name);
  for (let raisedBy = 0; raisedBy <= mostRaised; raisedBy++) {
    const frets = [...shapeStrings].map((fret) => (fret === "_" ? undefined : parseInt(fret, 16) + raisedBy));
    yield {
      chord: shapeChord.shift(raisedBy, shapeChord.rootNote),
      strings: frets.map((fret) => fret?.toString(16) ?? "_").join(""),
      shapeStrings,
      raisedBy,
      ...(style ? { style } : {}),
    };
    // Frets rise one at a time, so the highest one meets this limit exactly and nothing goes past
    // "f". A shape whose top fret is 9 is raised by 0 to 6, giving seven voicings; one with a top
    // fret of 5 or less gets all eleven.
    if (frets.includes(highestFret)) return;
  }
}
