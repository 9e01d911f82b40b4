/*
 * Defines the bass styles as constant records, with the helpers they share. Where a style has a
 * preprocessing step, it first leaves octaves or walking lines in the cell plans; processMeasure
 * then reads the plans and returns plucks and ghosts placed by slot. The pictures are drawn
 * separately from settings or fixed figures, so a change to a rhythm has to be made in both
 * places.
 */
import type { LinearizedBeat } from "../../../chart/LinearizedBeat";
import type { LinearizedCell } from "../../../chart/LinearizedCell";
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { randomPlusMinus } from "../../../lib/numbers";
import { random } from "../../../lib/random";
import { cellPlan } from "../beatPlans";
import type { InstrumentCore, IntentSlots } from "../InstrumentCore";
import type { PatternViz } from "../PatternVizCommand";
import { offbeatPosition, swingOptions } from "../swingOptions";
import { assignBassOctaves } from "./assignBassOctaves";
import { assignWalkingBassLines } from "./assignWalkingBassLines";
import { ghost, pluck } from "./BassActions";
import type { BassCellPlan } from "./BassCellPlan";
import type { BassIntent } from "./BassIntent";
import { bassNoteForBeat, bassNoteFromChromaIndex, halfTimeBassNoteForBeat } from "./bassNotes";
import type { BassSettings } from "./bassSettingDefinitions";

export type BassCore = InstrumentCore<BassSettings, BassIntent>;

const rings = 0;
const stopped = 0.425;
/**
 * A floor for computed lengths: a sustain of 0 would otherwise give 0, which means ringing on, the
 * opposite of a very short note.
 */
const shortest = 0.02;

const chromaOfD = 2;

/** A beat says something new: it isn't a rest, and it opens its cell or changes the chord. */
function speaks(beat: LinearizedBeat): boolean {
  return !beat.rest && (beat.beatInCell === 0 || beat.chordChanged);
}

/** Root and fifth by turns, or whatever the notes setting asks for. */
function playBasicMeasure(
  measure: LinearizedMeasure,
  { onbeatNotes }: BassSettings,
  length: number,
): IntentSlots<BassIntent> {
  const note = (cell: LinearizedCell, cellIndex: number, beat: LinearizedBeat) => {
    const { chord } = beat;
    // Much the same places get the low octave in assignBassOctaves, so a change to one list
    // usually concerns the other.
    const rootWanted =
      beat.chordRootChanged ||
      cellIndex === 0 ||
      cell.split ||
      cell.effect === "stop" ||
      cell.effect === "diamond" ||
      measure.endOfSong;
    // Only a D chord without a bass note of its own goes down to the low D, and only where the
    // alternating octaves are at their low end.
    const lowD =
      onbeatNotes.rootOnly &&
      onbeatNotes.rootOctaves === "alternating" &&
      rootWanted &&
      chord.chroma === chromaOfD &&
      chord.bassChroma === undefined;
    if (lowD) return "drop-d";
    // With one unaltered chord over a bar of two cells, the first cell passes true and the second
    // false, which gives root and fifth by turns.
    const preferRoot = rootWanted || chord.alteredFifth || onbeatNotes.rootOnly;
    return bassNoteForBeat(beat, preferRoot, cellPlan<BassCellPlan>(cell, "bass").octave);
  };
  return measure.cells.flatMap((cell, cellIndex) =>
    cell.beats.flatMap((beat) => {
      // A silent beat still fills its two slots; returning nothing would pull the later notes
      // forward.
      if (!speaks(beat)) return [undefined, undefined];
      const lastNote = measure.endOfSong && cell.layout.barEnd;
      // The order matters: a stop is cut short even on the song's last note, and a diamond or that
      // last note ignores the sustain setting.
      const duration = beat.stop ? stopped : beat.diamond || lastNote ? rings : Math.max(length, shortest);
      return [pluck(note(cell, cellIndex, beat), duration), undefined];
    }),
  );
}

/** Where the picture of a basic style draws its two notes. */
function basicHeights({ onbeatNotes }: BassSettings): [number, number] {
  // The heights mirror each other about 0.5, so roots kept in one octave are drawn level.
  const h = !onbeatNotes.rootOnly ? -0.2 : onbeatNotes.rootOctaves === "alternating" ? 0.3 : 0;
  return [0.5 + h, 0.5 - h];
}

/**
 * Slots are eighths over two bars, 16 in 4/4 and 12 in 3/4; those not listed stay null and blank.
 */
function picture(length: number, glyphs: [slot: number, biasY: number, thickness?: number][]): PatternViz {
  const viz: PatternViz = new Array(length).fill(null);
  for (const [slot, biasY, thickness = 0.8] of glyphs) viz[slot] = { biasY, thickness };
  return viz;
}

export const BasicBassCore: BassCore = {
  id: "b",
  title: "Basic bass",
  timeSignatures: ["4/4"],
  // The waltz record is initialised further down, so naming it here outside a function would throw
  // at load.
  equivilantCoresInOtherTimeSignatures: () => ({ "3/4": BasicWaltzBassCore }),
  linkedSettingsKeys: ["onbeatNotes", "onbeatSustain"],
  otherSettingsKeys: ["timing"],
  presets: [{ name: "Root-fifth bass", settings: { onbeatNotes: {}, onbeatSustain: {} } }],
  measurePreprocessing: (measures, settings) => assignBassOctaves({ measures, settings }),
  // Sustain is a share of the two beats of a cell: 0.5 gives one beat.
  processMeasure: (measure, settings) =>
    playBasicMeasure(measure, settings, 2 * settings.onbeatSustain.sustain),
  generateViz(settings) {
    const [first, second] = basicHeights(settings);
    return picture(16, [
      [0, first],
      [4, second],
      [8, first],
      [12, second],
    ]);
  },
};

export const BasicWaltzBassCore: BassCore = {
  id: "bw",
  title: "Basic bass",
  timeSignatures: ["3/4"],
  equivilantCoresInOtherTimeSignatures: () => ({ "4/4": BasicBassCore }),
  linkedSettingsKeys: ["onbeatNotes", "onbeatWaltzSustain"],
  otherSettingsKeys: ["timing"],
  presets: [{ name: "Root-fifth bass", settings: { onbeatNotes: {}, onbeatWaltzSustain: {} } }],
  measurePreprocessing: (measures, settings) => assignBassOctaves({ measures, settings }),
  // Scaled to the three beats of the bar: a sustain of 0.5 gives 1.5 beats.
  processMeasure: (measure, settings) =>
    playBasicMeasure(measure, settings, 3 * settings.onbeatWaltzSustain.sustain),
  generateViz(settings) {
    const [first, second] = basicHeights(settings);
    return picture(12, [
      [0, first],
      [6, second],
    ]);
  },
};

export const BasicJigBassCore: BassCore = {
  id: "bj",
  title: "Basic jig bass",
  timeSignatures: ["6/8"],
  linkedSettingsKeys: [],
  otherSettingsKeys: [],
  presets: [{ name: "Root-fifth jig bass", settings: {} }],
  // Meters of eighths take one slot a beat, so no blank follows each note. After the first cell
  // only a chord change brings a new note; until then the last one rings.
  processMeasure: (measure) =>
    measure.cells.flatMap((cell, cellIndex) =>
      cell.beats.map((beat) =>
        speaks(beat) && (cellIndex === 0 || beat.chordChanged)
          ? pluck(bassNoteForBeat(beat, true), rings)
          : undefined,
      ),
    ),
  generateViz: () => [],
};

export const HalfTimeBassCore: BassCore = {
  id: "ht",
  title: "Half-time bass",
  timeSignatures: ["4/4"],
  equivilantCoresInOtherTimeSignatures: () => ({ "3/4": BasicWaltzBassCore }),
  linkedSettingsKeys: [],
  otherSettingsKeys: ["timing"],
  presets: [{ name: "Half-time bass", settings: {} }],
  processMeasure(measure, _settings, { swing }) {
    // Indexes count eighths from 0: slot 4 is beat three, slot 7 the "and" of beat four. Slots
    // never set read as undefined and stay silent.
    const slots: IntentSlots<BassIntent> = [];
    const first = measure.beats[0]!;
    const last: LinearizedBeat | undefined = measure.beats[3];
    const root = halfTimeBassNoteForBeat(first, "root");
    if (measure.endOfSong) {
      slots[0] = pluck(root, 1);
      slots[4] = pluck(root, rings);
      return slots;
    }
    // The figure spans two bars and columns count cells, two to a bar: columns 0 and 4 open a
    // pair, 2 and 6 are its second bar.
    const secondOfPair = (measure.cells[0]!.layout.column ?? 0) % 4 === 2;
    if (!secondOfPair) {
      if (!first.rest) slots[0] = pluck(root, rings);
      if (last && !last.rest) {
        // The pickup takes the ghost role only before a new root; with no next measure it stays on
        // the root.
        const role = measure.next?.beats[0]?.chordRootChanged ? "ghost" : "root";
        slots[7] = pluck(halfTimeBassNoteForBeat(last, role), rings, { db: -5 });
      }
      return slots;
    }
    // Lifted where the swung off-beat falls, so that the next note has air before it.
    if (!first.rest) slots[0] = pluck(root, offbeatPosition(swing));
    // Any effect on the first beat drops this second stroke, while a rest alone drops the one
    // before it.
    if (!first.effect) slots[2] = pluck(root, rings);
    if (last && !last.rest) slots[5] = pluck(halfTimeBassNoteForBeat(last, "ghost"), rings, { db: -2 });
    if (!last?.rest) slots[6] = pluck(root, rings, { db: -1 });
    return slots;
  },
  generateViz: () =>
    picture(16, [
      [0, 0.6],
      [7, 0.3, 0.5],
      [8, 0.6],
      [10, 0.6],
      [13, 0.3, 0.5],
      [14, 0.6],
    ]),
};

export const WalkingBassCore: BassCore = {
  id: "wb",
  title: "Walking bass",
  timeSignatures: ["4/4"],
  linkedSettingsKeys: [],
  otherSettingsKeys: [],
  swingCategory: "jazz",
  defaultSwing: swingOptions.get("2:1"),
  presets: [{ name: "Walking bass", settings: { onbeatNotes: {}, onbeatSustain: { v: 1 } } }],
  measurePreprocessing: (measures) => assignWalkingBassLines({ measures }),
  processMeasure(measure) {
    const ghostWanted = random() < (measure.onlyOneChord ? 0.25 : 0.5);
    const drawnBeat = Math.floor(4 * random());
    // A draw of 1 is folded into 0, so the ghost follows the first beat half the time, the third
    // or fourth a quarter each, and never the second.
    const ghostBeat = drawnBeat === 1 ? 0 : drawnBeat;
    return measure.cells.flatMap((cell, cellIndex) => {
      // The song's last measure ignores its planned line and asks for chord roots, so that its
      // final note can ring.
      const line = measure.endOfSong
        ? undefined
        : cellPlan<BassCellPlan>(cell, "bass").walkingBassChromaIndices;
      // Adding 2 * cellIndex turns a place in the cell into a beat of the bar: position 1 in the
      // second cell is beat 3, counted from 0. The ghost fills the slot after that beat's note.
      if (line && !cell.effect)
        return line.flatMap((index, position) => [
          pluck(bassNoteFromChromaIndex(index), 0.98),
          ghostWanted && ghostBeat === position + 2 * cellIndex
            ? ghost(index > 1 ? "a" : "d", { omitAboveTpm: 250 + randomPlusMinus(50) })
            : undefined,
        ]);
      return cell.beats.flatMap((beat) => {
        if (!speaks(beat)) return [undefined, undefined];
        // Cells with an effect, or without a line, end up here. An effect leaves one planned note,
        // which belongs to the cell's first beat; a chord change later in the cell asks for its
        // own root.
        const planned = beat.beatInCell === 0 ? line?.[0] : undefined;
        const note = planned === undefined ? bassNoteForBeat(beat, true) : bassNoteFromChromaIndex(planned);
        const lastNote = measure.endOfSong && cell.layout.barEnd;
        return [pluck(note, beat.stop ? stopped : beat.diamond || lastNote ? rings : 2), undefined];
      });
    });
  },
  generateViz: () =>
    picture(
      16,
      [0.9, 0.7, 0.5, 0.4, 0.2, 0.3, 0.4, 0.5].map((biasY, beat) => [2 * beat, biasY]),
    ),
};

/**
 * Reads the records at load, so it has to stay below them.
 */
export const bassCores: ReadonlyMap<string, BassCore> = new Map(
  [BasicBassCore, WalkingBassCore, HalfTimeBassCore, BasicWaltzBassCore, BasicJigBassCore].map((core) => [
    core.id,
    core,
  ]),
);
