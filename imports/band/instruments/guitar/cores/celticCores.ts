/*
 * Turns one measure into a list of strum strokes for three Celtic-style guitar patterns, and
 * describes each pattern as a core object. A core's processMeasure returns slots in time order,
 * where undefined means nothing is struck. The reel has two slots for each entry of beats, while
 * the jigs have one, so the same index in beats points to different slots. Chord-change flags
 * choose between fixed figures, and random draws vary spreads and figures. The pictures are
 * constant and do not follow the chords.
 */
import type { LinearizedMeasure } from "../../../../chart/LinearizedMeasure";
import { random } from "../../../../lib/random";
import type { PatternViz, PatternVizCommand } from "../../PatternVizCommand";
import { swingOptions } from "../../swingOptions";
import { GuitarActions } from "../GuitarIntent";
import type { GuitarIntent } from "../GuitarIntent";
import type { GuitarCore } from "./GuitarCore";

type Slots = (GuitarIntent | undefined)[];

/** A stroke of a fixed figure; its spread varies by up to one string. */
type Stroke = (bias: string, spread: number, db: number) => GuitarIntent;
/**
 * Calls random() every time, so a figure built twice gets different spreads; a spread of 2 comes
 * out between 2 and 3.
 */
const D: Stroke = (bias, spread, db) => GuitarActions.strumDown(bias, { spread: spread + random(), db });
const U: Stroke = (bias, spread, db) => GuitarActions.strumUp(bias, { spread: spread + random(), db });
const rest = undefined;

function playReel(measure: LinearizedMeasure): Slots {
  if (measure.endOfSong) {
    // With a single cell there is room for just one closing stroke; otherwise the figure ends on a
    // bass stroke in slot 4, where the third beat starts.
    if (measure.cells.length === 1) return [D("bass", 2, 2)];
    return [D("bass", 2, 2), U("mid", 1, -8), D("high", 3, 1), U("high", 0.5, -9), D("bass", 3, 0)];
  }
  const newChord = measure.beats[0]!.chordChanged;
  // The third beat may be absent, which counts as no change.
  const changesHalfWay = !!measure.beats[2]?.chordChanged;
  // A new chord widens the first bass stroke and, in 70% of cases, leaves slot 1 empty, unless the
  // chord changes again half-way. For such a change, slot 3 drops to -9 and slots 4 to 6 repeat
  // the new-chord opening: wide bass, rest, lighter high stroke.
  return [
    D("bass", newChord ? 2 : 1, 2),
    newChord && !changesHalfWay && random() < 0.7 ? rest : U("mid", 1, -8),
    newChord ? D("high", 2, -2) : D("high", 3, 1),
    changesHalfWay ? U("high", 0.5, -9) : U("high", 1, -5),
    changesHalfWay ? D("bass", 2, 2) : D("bass", 1, -3),
    changesHalfWay ? rest : U("mid", 1, -5),
    changesHalfWay ? D("high", 2, -2) : D("high", 3, 1),
    U("mid", 1, -5),
  ];
}

/** One of three figures where the chord stays: the first most often. */
function drawFigure(...figures: [() => Slots, () => Slots, () => Slots]): Slots {
  // The figures arrive as functions so that only the chosen one is built and draws its spreads.
  // The odds are 60%, then half of the remaining 40%, so 20% for each of the other two.
  if (random() < 0.6) return figures[0]();
  return random() < 0.5 ? figures[1]() : figures[2]();
}

function playJig(measure: LinearizedMeasure): Slots {
  if (measure.endOfSong) {
    if (measure.cells.length === 1) return [D("bass", 2, 0)];
    return [D("bass", 2, 0), U("mid", 1, -8), D("high", 2, -3), D("bass", 3, 0)];
  }
  // A new chord's first bass stroke rings through the second slot.
  const second = measure.beats[0]!.chordChanged ? rest : U("mid", 1, -8);
  // A change at slot 3 needs a bass stroke there, which the third figure below lacks, so this case
  // bypasses the draw.
  if (measure.beats[3]?.chordChanged)
    return [D("bass", 2, 0), second, D("mid", 2, -3), D("bass", 2, 0), U("mid", 1, -7), D("low", 2, -4)];
  return drawFigure(
    () => [D("bass", 2, 0), second, D("high", 3, -3), D("mid", 1, -6), U("high", 1, -2), D("low", 1, -4)],
    () => [D("bass", 2, 0), rest, D("high", 3, -1), rest, U("mid", 2, -2), D("bass", 2, 0)],
    () => [D("bass", 2, 0), rest, D("mid", 1, -5), D("low", 3, -3), U("high", 1, -2), D("low", 2, -4)],
  );
}

function playSlipJig(measure: LinearizedMeasure): Slots {
  const second = measure.beats[0]!.chordChanged ? rest : U("mid", 1, -8);
  // The ending and a change at slot 6 share a figure that restarts on the bass every three slots.
  if (measure.endOfSong || measure.beats[6]?.chordChanged) {
    const figure = [
      ...[D("bass", 2, 0), second, D("mid", 2, -3)],
      ...[D("bass", 2, 0), U("mid", 1, -7), D("low", 2, -4)],
      ...[D("bass", 2, 0), U("mid", 1, -7), D("low", 2, -4)],
    ];
    // Seven slots keep the first two groups and the bass stroke that opens the third, so the song
    // stops on that stroke.
    return measure.endOfSong ? figure.slice(0, 7) : figure;
  }
  const lastGroup = () => [D("mid", 1, -6), U("high", 1, -2), D("low", 1, -4)];
  return drawFigure(
    () => [
      ...[D("bass", 2, 0), second, D("high", 3, -3)],
      ...[D("bass", 2, 0), U("mid", 1, -7), D("low", 2, -4)],
      ...lastGroup(),
    ],
    () => [
      ...[D("bass", 2, 0), rest, D("high", 3, -1)],
      ...[rest, U("mid", 2, -2), D("bass", 2, 0)],
      ...lastGroup(),
    ],
    () => [
      ...[D("bass", 2, 0), rest, U("high", 1, -2)],
      ...[D("low", 2, -4), U("mid", 1, -5), D("low", 3, -3)],
      ...[D("high", 1, -2), U("mid", 1, -5), D("low", 2, -4)],
    ],
  );
}

function glyph(
  dir: "d" | "u",
  biasY: number,
  tail: number,
  thickness: number,
  opacity?: number,
): PatternVizCommand {
  // Leaves the opacity key out entirely when none is given, instead of storing undefined.
  return { dir, biasY, tail, thickness, ...(opacity === undefined ? {} : { opacity }) };
}

const reelPicture: PatternViz = [
  glyph("d", 0.2, 0.4, 0.9),
  glyph("u", 0.5, 0.3, 0.4, 0.7),
  glyph("d", 1, 0.6, 0.7),
  glyph("u", 0.9, 0.3, 0.6),
  glyph("d", 0.2, 0.4, 0.9),
  glyph("u", 0.5, 0.3, 0.4),
  glyph("d", 1, 0.6, 0.7),
  glyph("u", 0.9, 0.3, 0.6),
];
/**
 * Shared by both jig pictures: once makes six glyphs, and the slip jig appends it again for nine.
 */
const laterJigGroup = [glyph("d", 0.4, 0.4, 0.9, 0.5), glyph("u", 0.7, 0.3, 0.4), glyph("d", 0.6, 0.6, 0.7)];
const jigPicture: PatternViz = [
  glyph("d", 0.2, 0.4, 0.9),
  glyph("u", 0.5, 0.3, 0.4, 0.5),
  glyph("d", 1, 0.6, 0.7),
  ...laterJigGroup,
];

/**
 * Spread first in each core, so a core's own field of the same name would win.
 */
const common = {
  linkedSettingsKeys: [],
  chordStyle: "celtic",
  swingCategory: "celtic",
  defaultSwing: swingOptions.get("0"),
} as const;

export const CelticReelGuitarCore: GuitarCore = {
  ...common,
  id: "cr",
  title: "Celtic-style strum",
  timeSignatures: ["4/4"],
  otherSettingsKeys: ["timing"],
  presets: [{ name: "Celtic-style strum", settings: {} }],
  processMeasure: playReel,
  // Returns the same array on each call, so callers must not modify it.
  generateViz: () => reelPicture,
};

export const CelticJigGuitarCore: GuitarCore = {
  ...common,
  id: "cj",
  title: "Celtic-style jig strum",
  timeSignatures: ["6/8"],
  otherSettingsKeys: [],
  presets: [{ name: "Celtic jig", settings: {} }],
  processMeasure: playJig,
  generateViz: () => jigPicture,
};

export const CelticSlipJigGuitarCore: GuitarCore = {
  ...common,
  id: "csj",
  title: "Celtic-style slip jig strum",
  timeSignatures: ["9/8"],
  otherSettingsKeys: [],
  presets: [{ name: "Celtic slip jig", settings: {} }],
  processMeasure: playSlipJig,
  generateViz: () => [...jigPicture, ...laterJigGroup],
};
