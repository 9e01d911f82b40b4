/*
 * Finds bass runs and single leading notes that fit a change between two chords in a major key.
 * The raw rows are turned once into a map from a pair of scale degrees to runs, with the intervals
 * already worked out for each key shape. Both public methods go through candidates, which looks up
 * the pair, picks the shape the key is played in and weighs each run. They then split the result:
 * getRuns drops the single notes and getLeadingNotes keeps just those.
 */
import type { TimeSignature } from "../../../../types/TimeSignature";
import type { Chord } from "../../../music/Chord";
import type { GuitarChord } from "./GuitarChord";
import type { RunIntervals } from "./GuitarPlans";
import { rawGuitarBassRunDefinitions } from "./rawGuitarBassRunDefinitions";
import type { GuitarBassRunRow } from "./rawGuitarBassRunDefinitions";
import type { MajorFeel } from "./settings/GuitarBassRunsSetting";
import type { GuitarOpenVoicingsSetting } from "./settings/GuitarOpenVoicingsSetting";

/**
 * The order is that of the shape weightings in a raw row, which are read by index. A new shape
 * needs its column at the same place in the rows.
 */
const keyShapes = ["G", "A", "C", "D", "dD", "E"] as const;
type KeyShape = (typeof keyShapes)[number];

/**
 * Read by index against the scales column of a raw row, so the order must match it.
 */
const feels: readonly MajorFeel[] = ["sm", "mm", "b"];

/** From this interval on there is room for the note between the open low string and the shape's root. */
const lowerFrom: Partial<Record<KeyShape, number>> = { G: 9, A: 7, C: 4, D: 2 };

interface RunAttributes {
  single: boolean;
  quarters: boolean;
  eighths: boolean;
  descending: boolean;
}

interface Run extends RunAttributes {
  scaleWeightings: Record<MajorFeel, number>;
  shapes: Record<KeyShape, { weighting: number; intervals: RunIntervals }>;
}

export interface RunCandidate extends RunAttributes {
  intervals: RunIntervals;
  /** How well the run lies under the hand in the key's shape, and how well it suits the feel: 0 to 1. */
  keyWeighting: number;
  scaleWeighting: number;
}

interface Change {
  keyChord: Chord;
  fromChord: GuitarChord;
  toChord: GuitarChord;
  voicing: GuitarOpenVoicingsSetting;
  scale: MajorFeel;
}

export type RunFilters = Partial<Record<keyof RunAttributes, boolean>>;

let library: Map<string, Run[]> | undefined;

export const GuitarBassRunLibrary = {
  getRuns({
    timeSignature,
    filters = {},
    ...change
  }: Change & { timeSignature: TimeSignature; filters?: RunFilters }): RunCandidate[] {
    // A filter left undefined accepts both values, whereas false demands that the run lacks the
    // trait.
    const wanted = Object.entries(filters) as [keyof RunAttributes, boolean | undefined][];
    return candidates(change)
      .filter(
        (run) => !run.single && wanted.every(([name, value]) => value === undefined || run[name] === value),
      )
      .map((run) =>
        // In 3/4 the run fills the last two of the cell's three beats.
        timeSignature === "3/4" ? { ...run, intervals: [undefined, undefined, ...run.intervals] } : run,
      );
  },

  getLeadingNotes(change: Change): { interval: number; keyWeighting: number; scaleWeighting: number }[] {
    return candidates(change).flatMap(({ single, intervals: [interval], keyWeighting, scaleWeighting }) =>
      single && interval !== undefined ? [{ interval, keyWeighting, scaleWeighting }] : [],
    );
  },
};

function candidates({ keyChord, fromChord, toChord, voicing, scale }: Change): RunCandidate[] {
  // A run is fingered under one capo, so two voicings with different capos get none. Minor keys
  // have no runs here either.
  if (fromChord.capo !== toChord.capo || keyChord.minor) return [];
  const runs = runLibrary().get(pairOf(degree(fromChord, keyChord), degree(toChord, keyChord)));
  if (!runs) return [];
  const { shape } = voicing.positionToUseForKey(keyChord.toKeyString());
  // "dD" is an entry of its own because the dropped string changes what lies under the hand. Any
  // shape the voicing setting can return needs an entry in keyShapes, since the lookup below is
  // destructured unchecked.
  const keyShape = (shape === "D" && voicing.dropD ? "dD" : shape) as KeyShape;
  return runs.flatMap(({ shapes, scaleWeightings, ...attributes }) => {
    const { weighting, intervals } = shapes[keyShape];
    // A raw weighting of 4 becomes 0.8 here, and a scale weighting of 6 becomes about 0.67 below.
    // A zero in either drops the run.
    const keyWeighting = weighting / 5;
    const scaleWeighting = scaleWeightings[scale] / 9;
    return keyWeighting > 0 && scaleWeighting > 0
      ? [{ ...attributes, intervals, keyWeighting, scaleWeighting }]
      : [];
  });
}

/** The chord's scale degree and kind; a seventh or a missing third makes no difference to a run. */
function degree({ chord }: GuitarChord, keyChord: Chord): string {
  // The degree is taken relative to the key, so one row serves every major key. Only a trailing 7
  // or 5 is cut: "m7" becomes "m", and both "7" and "5" become a plain major.
  const inKey = chord.inKey(keyChord.toKeyString());
  const { number, accidental = "" } = inKey.getInterval();
  return number + accidental + inKey.type.replace(/[75]$/, "");
}

const pairOf = (from: string, to: string) => `${from} ${to}`;

function runLibrary(): Map<string, Run[]> {
  if (library) return library;
  library = new Map();
  for (const row of rawGuitarBassRunDefinitions) {
    const pair = pairOf(row[0], row[1]);
    // Several rows may share a pair of degrees, so each is appended to those already there.
    library.set(pair, [...(library.get(pair) ?? []), runFromRow(row)]);
  }
  return library;
}

function runFromRow([, , kind, notes, scales, shapeWeightings]: GuitarBassRunRow): Run {
  // The kind is a set of letters, so one row can carry several traits at once.
  const descending = kind.includes("D");
  return {
    single: kind.includes("S"),
    quarters: kind.includes("Q"),
    eighths: kind.includes("E"),
    descending,
    scaleWeightings: Object.fromEntries(feels.map((feel, i) => [feel, scales[i]!])) as Run["scaleWeightings"],
    shapes: Object.fromEntries(
      keyShapes.map((shape, i) => [
        shape,
        { weighting: shapeWeightings[i]!, intervals: intervalsInKeyShape(notes, shape, descending) },
      ]),
    ) as Run["shapes"],
  };
}

function intervalsInKeyShape(
  notes: readonly (number | null)[],
  shape: KeyShape,
  descending: boolean,
): RunIntervals {
  const sounding = notes.filter((note) => note !== null);
  const from = lowerFrom[shape];
  // A falling line in G that stays within 9 to 11 is kept up, although 9 would otherwise be low
  // enough to move it down.
  const staysUp = shape === "G" && descending && sounding.every((note) => note >= 9 && note <= 11);
  // The run moves as a whole or not at all, which keeps its contour. In C, where the limit is 4,
  // the notes 4, 5, 7 become -8, -7, -5, but 2, 4, 5 stay because 2 is below the limit. Shapes
  // without a limit, E and "dD", are never lowered.
  const lowered = from !== undefined && !staysUp && sounding.every((note) => note >= from);
  // Rests turn into undefined instead of being removed, so each note keeps its slot.
  return notes.map((note) => (note === null ? undefined : lowered ? note - 12 : note));
}
