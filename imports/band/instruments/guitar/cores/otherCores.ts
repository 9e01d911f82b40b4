/*
 * Holds five smaller guitar patterns: two picked arpeggios, a two-bar half-time strum and a Latin
 * strum, each as a core object built on shared defaults.
 */
import { random } from "../../../../lib/random";
import type { PatternViz } from "../../PatternVizCommand";
import { swingOptions } from "../../swingOptions";
import { GuitarActions } from "../GuitarIntent";
import type { GuitarIntent } from "../GuitarIntent";
import type { GuitarCore } from "./GuitarCore";

const { chick, crosspick, strumDown, strumUp } = GuitarActions;
const rest = undefined;

type Pick = [noteInSeries: number, db: number];
/**
 * Each pair becomes one picked note, in slot order, with no rests between.
 */
const picks = (...notes: Pick[]): GuitarIntent[] =>
  notes.map(([noteInSeries, db]) => crosspick({ noteInSeries, db }));

const down = (bias: string, spread: number, db: number) => strumDown(bias, { spread, db });
const up = (bias: string, spread: number, db: number) => strumUp(bias, { spread, db });

/**
 * Each core spreads this before its own fields, which lets the Latin core replace chordStyle with
 * its own value.
 */
const common = { linkedSettingsKeys: [], otherSettingsKeys: ["timing"], chordStyle: "cowboy" } as const;

export const ArpeggioGuitarCore: GuitarCore = {
  ...common,
  id: "a",
  title: "Arpeggios",
  timeSignatures: ["4/4"],
  swingCategory: "normal",
  defaultSwing: swingOptions.get("5:4"),
  presets: [{ name: "Arpeggios", settings: {} }],
  processMeasure(measure) {
    const rising = picks([1, 0], [2, -2], [3, 0], [4, -2]);
    const falling = picks([3, 0], [2, -2], [1, 0], [3, -2]);
    // If the chord changes on the third beat, the second half starts again from note 1. Otherwise
    // it turns back, giving 1 2 3 4 3 2 1 3 over the eight slots.
    return [...rising, ...(measure.beats[2]?.chordChanged ? rising : falling)];
  },
  // An empty list: this pattern supplies no picture.
  generateViz: () => [],
};

export const ArpeggioWaltzGuitarCore: GuitarCore = {
  ...common,
  id: "aw",
  title: "Arpeggios",
  timeSignatures: ["3/4"],
  swingCategory: "normal",
  defaultSwing: swingOptions.get("5:4"),
  presets: [{ name: "Arpeggiated Waltz", settings: {} }],
  // Every cell gets the same six notes; neither chord changes nor splits are looked at here.
  processMeasure: ({ cells }) =>
    cells.flatMap(() => picks([1, 0], [2, -5], [3, 0], [4, -2], [3, 0], [2, -2])),
  generateViz: () => [
    { dir: "d", biasY: 0.1, thickness: 0.8 },
    { dir: "u", biasY: 0.5, thickness: 0.4 },
    { dir: "d", biasY: 0.7, thickness: 0.8 },
    { dir: "u", biasY: 0.9, thickness: 0.6 },
    { dir: "d", biasY: 0.7, thickness: 0.8 },
    { dir: "u", biasY: 0.5, thickness: 0.6 },
  ],
};

/**
 * Sixteen entries cover two bars of eight slots, with null where nothing is struck. The halves
 * mirror the two branches of processMeasure below.
 */
const halfTimePicture: PatternViz = [
  { dir: "d", biasY: 0, tail: 0.5, thickness: 0.8 },
  null,
  { dir: "d", biasY: 0, tail: 0.25, thickness: 0.4, opacity: 0.5, tailOpacity: 0.5 },
  null,
  { dir: "d", biasY: 1, tail: 0.7, thickness: 0.9 },
  null,
  null,
  { dir: "u", biasY: 1, tail: 0.4, thickness: 0.7 },
  { dir: "d", biasY: 0, tail: 0.5, thickness: 0.8 },
  { dir: "u", biasY: 0.5, tail: 0.4, thickness: 0.7 },
  { dir: "d", biasY: 0, tail: 0.3, thickness: 0.5 },
  null,
  { dir: "d", biasY: 1, tail: 0.7, thickness: 0.9 },
  null,
  { dir: "d", biasY: 1, tail: 0.7, thickness: 0.6 },
  { dir: "u", biasY: 0.8, tail: 0.4, thickness: 0.5 },
];

/** One figure over two bars. */
export const HalfTimeGuitarCore: GuitarCore = {
  ...common,
  id: "ht",
  title: "Half-time strum",
  timeSignatures: ["4/4"],
  swingCategory: "pop",
  defaultSwing: swingOptions.get("3:2"),
  presets: [{ name: "Half-time", settings: {} }],
  processMeasure(measure) {
    // A cell with no column counts as column 0, which selects the first bar of the figure.
    const column = measure.cells[0]!.layout.column ?? 0;
    // The column tells which bar of the pair this is: 2 and 6 play the second bar, while 0 and 4
    // play the first. No state is carried between measures, so they can be processed
    // independently.
    if (column % 4 === 2)
      return [
        down("bass", 2 * random() + 1, -2),
        up("low", random() + 2, 0),
        down("bass", 2 * random() + 1, -2),
        rest,
        down("high", random() + 3, 0),
        rest,
        down("high", random() + 2, -3),
        up("mid", random() + 1, -4),
      ];
    // A new chord or the start of a chart line widens the first bass stroke from 1–3 strings to
    // 2–4.
    const fresh = measure.beats[0]!.chordChanged || column === 0;
    // The soft bass stroke in slot 2 is a coin toss, so the first bar varies between repeats.
    return [
      down("bass", 2 * random() + (fresh ? 2 : 1), 0),
      rest,
      random() > 0.5 ? down("bass", random() + 0.5, -3) : rest,
      rest,
      down("high", random() + 3, 0),
      rest,
      rest,
      up("mid", random() + 2, 0),
    ];
  },
  generateViz: () => halfTimePicture,
};

/**
 * Draws anew on each call: spread 3 to 4, loudness from -2 down to -4.
 */
const bassStrum = () => down("bass", 3 + random(), -2 - 2 * random());
const scratch = () => chick("mid", { spread: 5, db: 2 });

export const LatinGuitarCore: GuitarCore = {
  ...common,
  id: "l",
  timeSignatures: ["4/4"],
  chordStyle: "barred",
  swingCategory: "latin",
  defaultSwing: swingOptions.get("0"),
  presets: [{ name: "Latin???", settings: {} }],
  processMeasure(measure) {
    const { beats, cells, firstInRep, next, endOfSong } = measure;
    // The second cell may be absent, in which case its split is undefined and counts as unsplit.
    const [firstSplit, secondSplit] = [cells[0]!.split, cells[1]?.split];
    // The second beat is normally a percussive scratch, but a new chord there must be heard, so it
    // gets a bass strum. The fourth beat below follows the same rule.
    const onBeat2 = () => (beats[1]?.chordChanged ? bassStrum() : scratch());
    if (endOfSong)
      return [
        bassStrum(),
        firstInRep || firstSplit ? rest : up("low", 3 + random(), -2),
        onBeat2(),
        up("bass", 3 + random(), -2 * random()),
      ];
    // An up-stroke before another root stays off its own high strings.
    const leading = (changes: boolean | undefined, bias: string) =>
      changes ? up(bias, 3 + random(), -8) : up("high", 3 + random(), -2);
    // A split cell drops its up-strokes, leaving just the strokes on the beats. Slots 3 and 7 look
    // ahead, to the third beat and to the next measure's first beat; when the root changes there,
    // they play at -8 instead of -2. With no next measure, slot 7 is the normal high up-stroke.
    return [
      bassStrum(),
      firstInRep || firstSplit ? rest : up("mid", 3 + random(), -2),
      onBeat2(),
      firstSplit ? rest : leading(beats[2]?.chordRootChanged, "mid"),
      bassStrum(),
      secondSplit ? rest : up("mid", 3 + random(), -2),
      beats[3]?.chordChanged ? bassStrum() : scratch(),
      secondSplit ? rest : leading(next?.beats[0]?.chordRootChanged, "low"),
    ];
  },
  generateViz: () => [],
};
