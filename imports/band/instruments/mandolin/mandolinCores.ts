/*
 * Defines the playing styles of the mandolin. Each core turns a measure into slots, where the
 * index is the place in time and undefined is a rest, and draws a matching picture of its pattern.
 * ChopMandolinCore works in two steps: preprocessing writes accents into the cells' plans, then
 * processMeasure reads them. The other cores need no such step. In the pictures, places follow the
 * slots, so a change to a rhythm has to be made in both. The cores are collected in a map by id at
 * the end.
 */
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { interpolateAcrossGradient, lerp, randomPlusMinus } from "../../../lib/numbers";
import type { InstrumentCore } from "../InstrumentCore";
import type { PatternLandscape } from "../PatternLandscape";
import type { PatternViz, PatternVizCommand } from "../PatternVizCommand";
import { swingOptions } from "../swingOptions";
import { assignMandolinRhythmAccents } from "./assignMandolinRhythmAccents";
import {
  chopAsSet,
  endingStandardChopMeasure,
  standardChopMeasure,
  standardChopSplitCell,
} from "./chopBlocks";
import type { MandolinSlots } from "./chopBlocks";
import { MandolinActions } from "./MandolinIntent";
import type { MandolinIntent } from "./MandolinIntent";
import type { MandolinSettings } from "./mandolinSettingDefinitions";
import { standardChopPatternLandscape } from "./standardChopPatternLandscape";

const { chop, downstroke } = MandolinActions;
const rest = undefined;

export type MandolinCore = InstrumentCore<MandolinSettings, MandolinIntent>;

const chordStyle = "bluegrass";
/** Where there are no accents around it, the mostly dry chop rings a little more. */
const mostlyDryAlone = { mostlyDry: { duration: 0.03, attenuation: -4 } };

/** A picture with the same glyph at some places. */
function pictureWith(glyph: PatternVizCommand, length: number, ...places: number[]): PatternViz {
  // Places count from 0: a length of 6 with places 2 and 4 puts the glyph third and fifth.
  return Array.from({ length }, (_, place) => (places.includes(place) ? glyph : null));
}

function chopGlyph({
  chopDynamics: { intensityIndex: i, sustainIndex: s },
}: MandolinSettings): PatternVizCommand {
  // Intensity sets the size of the glyph and sustain its dryness, from fully dry at 0 to voiced at
  // 2.
  return {
    dir: "d",
    biasY: 0.3,
    tail: [0.6, 0.8, 1][i]!,
    thickness: [0.65, 0.8, 0.95][i]!,
    sustain: 0,
    chick: ([true, "partial", false] as const)[s],
  };
}

/** Chops with their accents: how likely an accent is shows in its opacity, how strong in its size. */
function accentPicture(settings: MandolinSettings): PatternViz {
  // These are the six powers that assignMandolinRhythmAccents unpacks, so their order must be the
  // same in both places.
  const [iso, dbl, ups, dblUps, down, up] = settings.chopAccents.powersForLandscape(
    standardChopPatternLandscape,
  ) as [number, number, number, number, number, number];
  const i = settings.chopDynamics.intensityIndex;
  // Near-certain accents are solid and very rare ones invisible. Between those limits the opacity
  // stays away from both ends: 0.5 gives 0.2 + 0.3 = 0.5.
  const opacity = (x: number) => (x >= 0.92 ? 1 : x <= 0.08 ? 0 : 0.2 + 0.6 * x);
  const accent = (x: number): PatternVizCommand => ({
    dir: "d",
    biasY: 0.2,
    tail: lerp([0.1, 0.2, 0.3][i]!, [0.3, 0.5, 0.7][i]!, down),
    thickness: lerp(0.3, 0.7, down),
    opacity: opacity(x),
  });
  const upstroke = (tail: number, x: number, muted: boolean): PatternVizCommand => ({
    dir: "u",
    biasY: 0.5,
    tail,
    thickness: lerp(0.3, 0.7, up),
    ...(muted ? { sustain: 0 } : {}),
    opacity: opacity(x),
  });
  const fillTail = lerp([0.2, 0.3, 0.5][i]!, [0.4, 0.6, 0.8][i]!, up);
  const secondTail = lerp([0.1, 0.2, 0.3][i]!, [0.3, 0.5, 0.6][i]!, up);
  const glyph = chopGlyph(settings);
  // Two cells of four places, in the slot order of standardChopMeasure, with the chops at 2 and 6.
  // The first downstroke takes the larger of two powers because an up-stroke also sets one on the
  // next cell. The second depends on a double following a first accent, hence the products. The
  // earlier second up-stroke is shown as less likely: a power of 0.5 drops to 0.2, an opacity of
  // 0.32.
  return [
    accent(Math.max(iso, ups)),
    null,
    glyph,
    upstroke(secondTail, dblUps - 0.3, true),
    accent(Math.max(iso * dbl, ups * dblUps)),
    upstroke(fillTail, ups, false),
    glyph,
    upstroke(secondTail, dblUps, true),
  ];
}

export const ChopMandolinCore: MandolinCore = {
  id: "c",
  title: "Offbeat chop",
  timeSignatures: ["4/4"],
  linkedSettingsKeys: ["chopDynamics", "chopAccents"],
  otherSettingsKeys: ["timing"],
  chordStyle,
  swingCategory: "normal",
  defaultSwing: swingOptions.get("5:4"),
  presets: [
    {
      name: "Basic chop",
      settings: { chopDynamics: { i: 1, s: 1 }, chopAccents: { r: 1, theta: 0.25 } },
    },
    {
      name: "Soft voiced chop",
      settings: { chopDynamics: { i: 0, s: 2 }, chopAccents: { r: 1, theta: 0.25 } },
    },
    {
      name: "Accented chop",
      settings: { chopDynamics: { i: 1, s: 1 }, chopAccents: { r: 0, theta: 0 } },
    },
    { name: "Busy chop", settings: { chopDynamics: { i: 1, s: 1 }, chopAccents: { r: 1, t: 0.75 } } },
  ],
  // Looks at all the measures at once, since the choice of accents compares cells across lines and
  // sections.
  measurePreprocessing: (measures, settings) => assignMandolinRhythmAccents({ measures, settings }),
  processMeasure(measure, settings) {
    // Tested first, so a closing measure gets its final chord even if it has a split cell or an
    // effect.
    if (measure.endOfSong) return endingStandardChopMeasure(measure);
    const { cells } = measure;
    const special = cells.some((cell) => cell.split || cell.effect === "diamond" || cell.effect === "stop");
    // Both places are passed even when the second cell is missing, which keeps the result at eight
    // slots.
    if (!special) return standardChopMeasure([cells[0], cells[1]], settings);
    // Here cells are handled one by one and a missing second cell adds nothing. Each standard cell
    // is passed alone, at index 0, so its downstroke is shaped as in a first cell.
    return cells
      .slice(0, 2)
      .flatMap((cell) => (cell.split ? standardChopSplitCell(cell) : standardChopMeasure([cell], settings)));
  },
  generateViz: accentPicture,
};

/** The two strokes of the swing style: one draw of their random parts serves a whole measure. */
function swingStrokes({ swingSustain, swingBackbeat }: MandolinSettings): [MandolinIntent, MandolinIntent] {
  const { value: v, onbeatDbReduction, offbeatDbBoost } = swingBackbeat;
  // Takes strings away from the on-beat stroke as the backbeat grows: at 0.25 the spread is 3 -
  // 0.75 = 2.25, give or take 0.2, and at 1 it is about 1.5.
  const narrowing = interpolateAcrossGradient(v, [
    [0, 0],
    [0.25, 0.75],
    [1, 1.5],
  ]);
  // A sustain above 0.175 is a downstroke that rings for that many beats. Up to there it is a chop
  // timed in seconds: 1/12 gives 0.167 - 0.14, about 0.027, and 0 gives a negative duration, which
  // leaves only the pick noise.
  const stroke = (
    sustain: number,
    common: Pick<MandolinIntent, "db" | "chordSpread" | "chordAttenuation">,
    velocity: number,
    attack: "normal" | "hard",
  ) =>
    sustain > 2.1 / 12
      ? downstroke({ ...common, velocity: Math.round(velocity), chordBeatDuration: sustain })
      : chop({ ...common, attack, chordDuration: 2 * sustain - 0.14 });
  // The backbeat value moves weight from the first stroke to the second: one loses level and
  // velocity while the other gains them, and above 0.75 an off-beat chop turns hard.
  return [
    stroke(
      swingSustain.onbeatSustain,
      {
        db: -onbeatDbReduction - 4,
        chordSpread: 3 - narrowing + randomPlusMinus(0.2),
        chordAttenuation: lerp(-5, 0, v),
      },
      lerp(3, 2, v),
      "normal",
    ),
    stroke(
      swingSustain.offbeatSustain,
      { db: offbeatDbBoost - 4, chordSpread: lerp(2.8, 3.3, v) + randomPlusMinus(0.2) },
      lerp(2.8, 4, v),
      v > 0.75 ? "hard" : "normal",
    ),
  ];
}

function swingPreset(name: string, b1: number, b2: number) {
  return { name, settings: { swingSustain: { b1, b2 }, swingBackbeat: {} } };
}

export const SwingMandolinCore: MandolinCore = {
  id: "d",
  title: "Swing-style dampening",
  timeSignatures: ["4/4"],
  linkedSettingsKeys: ["swingSustain", "swingBackbeat"],
  otherSettingsKeys: ["timing"],
  chordStyle,
  presets: [
    swingPreset("Strum, dry chop", 1, 0),
    swingPreset("Strum, quick chop", 1, 1 / 12),
    swingPreset("Strum, brief strum", 1, 1 / 3),
    swingPreset("Longer triplet strums", 2 / 3, 2 / 3),
  ],
  processMeasure(measure, settings) {
    const [onbeat, offbeat] = swingStrokes(settings);
    // The song closes on the fifth slot, halfway through the usual eight, with a chord that has no
    // beat duration and so rings on.
    if (measure.endOfSong)
      return [offbeat, rest, rest, rest, downstroke({ db: -4, velocity: 3, chordSpread: 3 })];
    // Strokes take the even slots and rests the odd ones. Both halves reuse the same two intents,
    // so they sound alike within a measure.
    return [onbeat, rest, offbeat, rest, onbeat, rest, offbeat, rest];
  },
  generateViz({ swingSustain: { onbeatSustain, offbeatSustain }, swingBackbeat: { value: v } }) {
    // At a full backbeat the on-beat stroke is left out of the picture, though processMeasure
    // still plays it.
    const onbeat: PatternVizCommand | null =
      v === 1
        ? null
        : {
            dir: "d",
            biasY: 0.5 - 0.3 * v,
            tail: 0.7 - 0.35 * v,
            thickness: 0.83 - v,
            sustain: onbeatSustain,
            chick: onbeatSustain === 0,
          };
    const offbeat: PatternVizCommand = {
      dir: "d",
      biasY: 0.5,
      tail: 0.7 + 0.1 * v,
      thickness: 0.83 + 0.17 * v,
      sustain: offbeatSustain,
      chick: offbeatSustain === 0,
    };
    return [onbeat, null, offbeat, null, onbeat, null, offbeat, null];
  },
};

export const HalfTimeChopMandolinCore: MandolinCore = {
  id: "htc",
  title: "Half-time chop",
  timeSignatures: ["4/4"],
  linkedSettingsKeys: ["chopDynamics"],
  otherSettingsKeys: ["timing"],
  chordStyle,
  swingCategory: "pop",
  defaultSwing: swingOptions.get("3:2"),
  presets: [{ name: "Basic half-time chop", settings: { chopDynamics: { i: 1, s: 0 } } }],
  // Four rests put the single chop in the fifth slot.
  processMeasure: (measure, settings) =>
    measure.endOfSong
      ? endingStandardChopMeasure(measure)
      : [rest, rest, rest, rest, chopAsSet(settings, mostlyDryAlone)],
  // Shows the pattern twice, eight places apart, with the chop at the fifth place of each half.
  generateViz: (settings) => pictureWith(chopGlyph(settings), 16, 4, 12),
};

/**
 * Borrows the first two presets of ChopMandolinCore by position, so reordering that list changes
 * what is offered here.
 */
export const WaltzChopMandolinCore: MandolinCore = {
  id: "cw",
  title: "Offbeat chop",
  timeSignatures: ["3/4"],
  linkedSettingsKeys: ["chopDynamics"],
  otherSettingsKeys: ["timing"],
  chordStyle,
  swingCategory: "none",
  defaultSwing: swingOptions.get("3:2"),
  presets: ChopMandolinCore.presets.slice(0, 2),
  processMeasure({ cells, endOfSong }, settings) {
    // Built once, so all chops of the measure share one random spread.
    const stroke = chopAsSet(settings, mostlyDryAlone);
    // Six slots a cell, with chops at 2 and 4, the second and third of three beats.
    const slots = cells.map((): MandolinSlots => [rest, rest, stroke, rest, stroke, rest]);
    if (!endOfSong) return slots.flat();
    // The final chord replaces the whole last cell: with one cell it stands alone, with two it
    // follows six ordinary slots.
    return [...slots.slice(0, -1).flat(), downstroke({ db: 0, velocity: 3, chordSpread: 3 })];
  },
  generateViz: (settings) => pictureWith(chopGlyph(settings), 6, 2, 4),
};

/** A chop on the third beat of every cell. */
function playJig({ cells, endOfSong }: LinearizedMeasure): MandolinSlots {
  // Fixed values, since this style has no settings to draw on.
  const stroke = chop({ db: 0, attack: "normal", chordSpread: 3, chordDuration: 0.1, chordAttenuation: 0 });
  // Three slots a cell: two cells put chops at 2 and 5. The last measure stops after its first
  // cell, with no closing chord.
  return (endOfSong ? cells.slice(0, 1) : cells).flatMap(() => [rest, rest, stroke]);
}

const jigGlyph: PatternVizCommand = { dir: "d", biasY: 0.3, tail: 0.7, thickness: 0.8, sustain: 0 };

export const JigChopMandolinCore: MandolinCore = {
  id: "cj",
  title: "Chop on beats 3 and 6",
  timeSignatures: ["6/8"],
  linkedSettingsKeys: [],
  otherSettingsKeys: [],
  chordStyle,
  swingCategory: "none",
  defaultSwing: swingOptions.get("0"),
  presets: [{ name: "Chop on beats 3 and 6", settings: {} }],
  processMeasure: playJig,
  generateViz: () => pictureWith(jigGlyph, 6, 2, 5),
};

/**
 * Takes over playJig unchanged, because that goes by the number of cells: three of them give chops
 * at 2, 5 and 8. The overrides must follow the spread to take effect.
 */
export const SlipJigChopMandolinCore: MandolinCore = {
  ...JigChopMandolinCore,
  id: "csj",
  title: "Chop on beats 3, 6, & 9",
  timeSignatures: ["9/8"],
  presets: [{ name: "Chop on beats 3, 6, & 9", settings: {} }],
  generateViz: () => pictureWith(jigGlyph, 9, 2, 5, 8),
};

/**
 * Ids must differ, as a repeated one would replace the earlier core in the map.
 */
export const mandolinCores: ReadonlyMap<string, MandolinCore> = new Map(
  [
    ChopMandolinCore,
    SwingMandolinCore,
    HalfTimeChopMandolinCore,
    WaltzChopMandolinCore,
    JigChopMandolinCore,
    SlipJigChopMandolinCore,
  ].map((core) => [core.id, core]),
);

/**
 * Only the offbeat chop has accents laid out on a landscape; asking for another core throws
 * instead of giving a wrong picture.
 */
export function patternLandscapeForMandolinCore({ id }: { id: string }): PatternLandscape {
  if (id !== ChopMandolinCore.id) throw new Error("No pattern landscape for core " + id);
  return standardChopPatternLandscape;
}
