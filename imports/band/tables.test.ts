/*
 * Checks the hand-written music tables against music theory and against fixed totals. Every chord
 * type on all twelve roots is looked up for the guitar, and the notes of its fret strings are
 * compared with the type's definition; every shape in the table is then checked for reach and bass
 * note. The last test plays the walking bass through chains of chords and expects no message to be
 * reported. Failures are mostly gathered in a list, so one run names all the bad entries.
 */
import { expect, test, vi } from "vitest";
import { Reports } from "../../platform/reports/Reports";
import { Chord } from "../music/Chord";
import { chordTypeDefinitions } from "../music/chordTypeDefinitions";
import { playBand } from "../testing/playBand";
import { builtInPresetsArrayByMeter } from "./presets/builtInPresets";
import { GuitarChordLibrary } from "./instruments/guitar/GuitarChordLibrary";
import { guitarChordDefinitionsByType } from "./instruments/guitar/guitarChordDefinitionsByType";
import { fretOfCharacter, openStringChromas } from "./instruments/guitar/guitarStrings";
import { rawGuitarBassRunDefinitions } from "./instruments/guitar/rawGuitarBassRunDefinitions";
import { strumSpecRows } from "./instruments/guitar/strumSpecRows";
import { MandolinChordLibrary } from "./instruments/mandolin/MandolinChordLibrary";

const roots = ["C", "C#", "D", "Eb", "E", "F", "F#", "G", "Ab", "A", "Bb", "B"];
const types = [...chordTypeDefinitions.keys()];
const everyChord = types.flatMap((type) => roots.map((root) => new Chord(root + type)));

/** Semitones above the chord's root of everything that sounds. */
function tones(strings: string, open: readonly number[], chord: Chord): (number | undefined)[] {
  // Strings that do not sound stay in the list as undefined, so that an index still means the same
  // string.
  return [...strings].map((character, index) => {
    const fret = fretOfCharacter(character);
    // Adding 24 keeps the sum from going negative before the remainder is taken: an open string of
    // chroma 4 at fret 3 under a chord of chroma 9 gives 22, so 10, a minor seventh.
    return fret === undefined ? undefined : (open[index]! + fret - chord.chroma + 24) % 12;
  });
}

/** "1, (3), 5, b7" */
function tonesOfFormula(steps: string): number[] {
  return [...steps.matchAll(/([#b]*)(\d+)/g)].map(([, accidentals, degree]) => {
    // Degrees above 7 fold into the first octave: 11 becomes index 3, the fourth, 5 semitones.
    const scale = [0, 2, 4, 5, 7, 9, 11][(Number(degree) - 1) % 7]!;
    // A flat adds 11 instead of taking 1 away, which is the same modulo 12 and never negative: b7
    // is 11 + 11 = 22, so 10.
    return (scale + [...accidentals!].reduce((sum, sign) => sum + (sign === "#" ? 1 : 11), 0)) % 12;
  });
}

test("the guitar has every chord, open and closed, in its own notes", () => {
  const wrong: string[] = [];
  for (const chord of everyChord)
    for (const closed of [false, true]) {
      const voicing = GuitarChordLibrary.pickChord(chord, { closed, useThirdlessG: false });
      const sounding = tones(voicing.strings, openStringChromas, chord).filter((tone) => tone !== undefined);
      const { intervals, steps } = chordTypeDefinitions.get(chord.type)!;
      // The formula may name tones that the intervals lack, and those may sound without being
      // required.
      const allowed = [...intervals, ...tonesOfFormula(steps)];
      // Open C2 keeps its third, and neither it nor a power chord has a closed form.
      const openOnly = chord.type === "2" || chord.type === "5";
      const strange = sounding.filter(
        (tone) => !allowed.includes(tone) && !(chord.type === "2" && tone === 4),
      );
      // Only thirds and sevenths must be there, as they tell chord types apart; a voicing may drop
      // its root, fifth or an extension.
      const missing = intervals.filter((tone) => [3, 4, 10, 11].includes(tone) && !sounding.includes(tone));
      if (strange.length || missing.length || voicing.closed !== (closed && !openOnly))
        wrong.push(
          `${chord} ${closed ? "closed" : "open"} ${voicing.strings}: has ${strange}, lacks ${missing}`,
        );
    }
  expect(wrong).toEqual([]);
});

test("every guitar shape can be held, and stands on its root", () => {
  const wrong: string[] = [];
  for (const [type, rows] of Object.entries(guitarChordDefinitionsByType))
    for (const [strings, name, family] of rows) {
      const chord = new Chord(name);
      // Open and unplayed strings both become 0 and drop out, since they need no finger and must
      // not widen the span.
      const frets = [...strings]
        .map((character) => fretOfCharacter(character) ?? 0)
        .filter((fret) => fret > 0);
      // Frets 1 to 5 give a span of 4, the widest allowed. A shape with no fretted string gives
      // -Infinity and passes.
      const span = Math.max(...frets) - Math.min(...frets);
      // The family counts strings from the other end than the fret string does: string 6 is index
      // 0, string 5 is index 1.
      const bass = tones(strings, openStringChromas, chord)[6 - strumSpecRows[family].rootFifthSixth[0]];
      // A shape also passes if that string is not played, or if the chord names its own bass after
      // a slash.
      const rootBelow = bass === undefined || bass === 0 || name.includes("/");
      if (chord.type !== type || strings.length !== 6 || span > 4 || !rootBelow)
        wrong.push(`${name} ${strings}`);
    }
  expect(wrong).toEqual([]);
});

test("the tables that were given are whole", () => {
  const count = (types: string[], library: { getChords(chord: Chord): readonly unknown[] }) =>
    types.flatMap((type) => roots.flatMap((root) => library.getChords(new Chord(root + type)))).length;
  // An entry lost from or added to a table changes its total, so these numbers must be changed
  // together with the tables.
  expect({
    guitar: count(["", "m", "7", "5", "2"], GuitarChordLibrary),
    mandolin: count(types, MandolinChordLibrary),
    runs: rawGuitarBassRunDefinitions.length,
    presets: Object.values(builtInPresetsArrayByMeter).map((presets) => presets.length),
  }).toEqual({ guitar: 404, mandolin: 930, runs: 161, presets: [23, 10, 2, 1] });
  // Only the key's presence counts, whatever its value.
  for (const [family, { bias }] of Object.entries(strumSpecRows))
    expect([family, "haye" in bias]).toEqual([family, true]);
});

test("the bass walks from any chord to any other", () => {
  const missing = vi.spyOn(Reports, "message");
  // Runs on from chart to chart; restarted for each, it would never get past the first twelve
  // types.
  let next = 0;
  for (const from of everyChord) {
    // Every root in turn, and all types in the end.
    const chart = roots.map((root) => `${from} ${root}${types[next++ % types.length]}`).join(" ");
    const notes = playBand(chart, { b_c: "wb", g_e: false, m_e: false });
    expect(notes.length).toBeGreaterThan(40);
  }
  // Looked at once after all charts, so a single message from any of them fails the test.
  expect(missing.mock.calls).toEqual([]);
  missing.mockRestore();
});
