/*
 * Answers which voicing to play for a chord. Each shape from the definitions is moved up under a
 * range of capos and stored; pickChord then swaps the chord's type where the options ask for it,
 * takes the first voicing that fits and, for a slash chord, puts the wanted note in the bass.
 * generateChordPickingOptions derives those options from style, key and open voicing settings.
 * Stored voicings are shared, so changes to the bass are made on copies.
 */
import { Chord } from "../../../music/Chord";
import { ChordVoicings } from "../ChordVoicings";
import type { GuitarChord } from "./GuitarChord";
import { guitarChordDefinitionsByType } from "./guitarChordDefinitionsByType";
import type { GuitarShapeRow } from "./guitarChordDefinitionsByType";
import { guitarChordStrumSpecs } from "./guitarChordStrumSpecs";
import type { GuitarStrumSpec } from "./guitarChordStrumSpecs";
import {
  characterOfFret,
  characterOfString,
  fretOfCharacter,
  notPlayed,
  openStringChromas,
  playable,
  shiftStringFret,
} from "./guitarStrings";
import type { NeckPosition } from "./guitarStrings";
import type { GuitarOpenVoicingsSetting } from "./settings/GuitarOpenVoicingsSetting";

/**
 * For most voicings the capo is a minimum, but a dropped D voicing must match it exactly.
 */
export interface ChordPickingOptions {
  capo?: number;
  closed?: boolean;
  droning?: boolean;
  useThirdlessG?: boolean;
  useThirdlessD?: boolean;
  useSusD?: boolean;
  useCadd9?: boolean;
  dropD?: boolean;
  useB7?: boolean;
}

const highestCapo = 8;
const highestFret = 12;

let library: ChordVoicings<GuitarChord> | undefined;

/** Every voicing the guitar knows, built on first use. */
export const GuitarChordLibrary = {
  getChords: (chord: Chord): readonly GuitarChord[] => voicings().getChords(chord),

  pickChord(asked: Chord | string, options: ChordPickingOptions = {}): GuitarChord {
    const chord = typeof asked === "string" ? new Chord(asked) : asked;
    // Only the search uses the substituted chord. The bass note below still comes from the chord
    // that was asked for.
    const candidates = voicings().getChords(substituted(chord, options));
    const voicing = firstFitting(candidates, options);
    if (!voicing) throw new Error("No GuitarChord found for " + chord);
    // Without a slash the shared library object itself is returned, so its chord may be the
    // substituted one, such as a fifth-only G for a plain G.
    if (chord.bassChroma === undefined) return voicing;
    const bass = bassNotePosition(chord.bassChroma, voicing.capo);
    return { ...applyBassNoteToGuitarChord(voicing, bass), chord };
  },
};

function voicings(): ChordVoicings<GuitarChord> {
  return (library ??= buildLibrary());
}

function buildLibrary(): ChordVoicings<GuitarChord> {
  const built = new ChordVoicings<GuitarChord>((voicing) => voicing.capo);
  for (const rows of Object.values(guitarChordDefinitionsByType))
    for (const row of rows) for (const voicing of raised(row)) built.addChord(voicing);
  built.sort();
  return built;
}

/** The shape under every capo that keeps it on the neck. */
function* raised([shapeStrings, name, family]: GuitarShapeRow): Generator<GuitarChord> {
  const strumSpec = guitarChordStrumSpecs[family];
  if (!strumSpec) throw new Error("No strum spec for " + family);
  const shapeChord = new Chord(name);
  // One shape yields several chords: a G shape gives G at capo 0, A at capo 2 and C at capo 5.
  for (let capo = 0; capo <= highestCapo; capo++) {
    // A semitone above its open note the dropped string has neither a character nor a sample.
    if (capo === 1 && shapeStrings.includes("D")) continue;
    const frets = [...shapeStrings].map((character) => {
      const fret = fretOfCharacter(character);
      return fret === undefined ? undefined : fret + capo;
    });
    // Frets only grow with the capo, so the first one past the limit ends the shape. A shape whose
    // highest fret is 5 gets as far as capo 7, where it reaches 12.
    if (frets.some((fret) => fret !== undefined && fret > highestFret)) return;
    const strings = frets.map((fret) => (fret === undefined ? notPlayed : characterOfFret(fret))).join("");
    // The first entry is the string that carries the root, from which the bass position is read.
    const string = strumSpec.rootFifthSixth[0];
    yield {
      chord: shapeChord.shift(capo, shapeChord.rootNote).withoutKey(),
      strings,
      shapeStrings,
      shapeChord,
      bassNotePosition: { string, fret: fretOfCharacter(characterOfString(strings, string)) },
      capo,
      strumSpec,
      closed: strumSpec.closed,
      droning: strumSpec.droning,
      dropD: strumSpec.dropD,
    };
  }
}

/** A plain major chord may be played with less, or with more, than its three notes. */
function substituted(chord: Chord, options: ChordPickingOptions): Chord {
  if (chord.type !== "" || options.closed) return chord;
  // The chord as the hand sees it behind the capo, counted from C. An A has chroma 9, so with capo
  // 2 the step is 7 and it is treated as a G shape. The extra addition keeps the result from going
  // negative.
  const step = (((chord.chroma - (options.capo ?? 0)) % 12) + 12) % 12;
  // Later lines win where two apply to the same step, so a suspended D replaces a thirdless one.
  // The thirdless G is on unless it is switched off explicitly, while the others must be asked
  // for.
  let type = "";
  if (options.useThirdlessG !== false && step === 7) type = "5";
  if (options.useThirdlessD && step === 2) type = "5";
  if (options.useSusD && step === 2) type = "2";
  if (options.useB7 && step === 11) type = "7";
  if (options.useCadd9 && step === 0) type = "2";
  return type ? chord.withNewType(type) : chord;
}

function firstFitting(
  candidates: readonly GuitarChord[],
  { capo = 0, closed = false, droning = false, dropD = false }: ChordPickingOptions,
): GuitarChord | undefined {
  const first = (test: (voicing: GuitarChord) => boolean) => candidates.find(test);
  // Conditions are relaxed one by one. Closed, droning and dropped D wishes come first, and the
  // first two ignore the capo. The following steps rule out dropped D and give up closed, then
  // droning, then the capo. The last candidate is better than silence, so the result is undefined
  // only for an empty list.
  return (
    (closed ? first((one) => one.closed) : undefined) ??
    (droning ? first((one) => one.droning) : undefined) ??
    (dropD ? first((one) => one.dropD && one.capo === capo) : undefined) ??
    first((one) => one.capo >= capo && one.closed === closed && one.droning === droning && !one.dropD) ??
    first((one) => one.capo >= capo && one.droning === droning && !one.dropD) ??
    first((one) => one.capo >= capo && !one.dropD) ??
    first((one) => one.droning === droning && !one.dropD) ??
    candidates.at(-1)
  );
}

/** The lowest string that has the note within reach of the capo. */
function bassNotePosition(chroma: number, capo: number): NeckPosition {
  // Five frets on each of the three lowest strings cover all twelve notes in standard tuning, even
  // at capo 8, where the reach ends at fret 12. With capo 0 a B is not within four frets on string
  // 6, so it is found on string 5 at fret 2.
  for (const string of [6, 5, 4])
    for (let fret = capo; fret <= Math.min(capo + 4, highestFret); fret++)
      if ((openStringChromas[6 - string]! + fret) % 12 === chroma) return { string, fret };
  throw new Error("Couldn't find bass note position for guitar chord");
}

/** The voicing with another note in the bass and nothing below it. The given voicing stays as it is. */
export function applyBassNoteToGuitarChord(voicing: GuitarChord, position: NeckPosition): GuitarChord {
  const { string, fret } = playable(position);
  // String 6 is character 0. Putting fret 2 of string 5 in the bass of "320003" gives "_20003".
  const index = 6 - string;
  const strings = notPlayed.repeat(index) + characterOfFret(fret) + voicing.strings.slice(index + 1);
  // Strings below the new bass get rank 7, behind all six strings, and the bass itself gets 1, so
  // it is taken first. Both the list and the spec are new objects, because the spec is shared by
  // the voicings of its family.
  const bass = voicing.strumSpec.bias.bass!.map((rank, i) => (i < index ? 7 : i === index ? 1 : rank));
  const strumSpec: GuitarStrumSpec = {
    ...voicing.strumSpec,
    rootFifthSixth: [string, string, string],
    bias: { ...voicing.strumSpec.bias, bass },
  };
  return { ...voicing, strings, strumSpec, bassNotePosition: { string, fret } };
}

/** Where the note lies that is so many semitones from the voicing's bass note. */
export function getPositionForNoteRelativeToRoot({
  guitarChord: { bassNotePosition: bass, capo, dropD },
  stepsToWalk,
}: {
  guitarChord: GuitarChord;
  stepsToWalk: number;
}): NeckPosition {
  // A voicing without a sounding bass string has no fret and passes NaN, so callers should check
  // the fret before they rely on the position.
  return shiftStringFret({ string: bass.string, fret: bass.fret ?? NaN }, stepsToWalk, { capo, dropD });
}

/** How a style voices chords in a key. */
export function generateChordPickingOptions({
  key,
  openVoicings,
  chordStyle = "cowboy",
}: {
  key?: Chord;
  openVoicings: GuitarOpenVoicingsSetting;
  chordStyle?: string;
}): ChordPickingOptions {
  if (chordStyle === "barred") return { closed: true };
  if (chordStyle === "celtic") return { capo: 0, droning: true };
  if (chordStyle !== "cowboy") return {};
  // Minor keys and a missing key have no position. The capo is then 0, every option tied to a
  // shape is off and G is played without its third.
  const position = key && !key.minor ? openVoicings.positionToUseForKey(key.toKeyString()) : undefined;
  const shape = position?.shape[0];
  const { dropD, useB7, useCadd9, voicingForG, voicingForD } = openVoicings;
  const inD = shape === "D";
  // A full G needs both a fitting key shape and the setting. In D it still loses its third when
  // the D is played as D5 or the low string is dropped.
  const withFullG = (shape === "G" || shape === "C" || inD) && voicingForG === "G";
  return {
    capo: position?.capo ?? 0,
    dropD: inD && dropD,
    useB7: shape === "E" && useB7,
    useCadd9: (shape === "G" || inD) && useCadd9,
    useThirdlessG: !withFullG || (inD && (voicingForD === "D5" || dropD)),
    useThirdlessD: inD && voicingForD === "D5",
    useSusD: inD && voicingForD === "D2",
  };
}
