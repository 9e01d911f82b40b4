/*
 * Defines three strumming styles as core objects that share their preparation, measure playing and
 * pictures. Preparation assigns bass runs and leading notes, then boom strums, and the playing
 * code reads its plan for a cell through cellPlan. Ordinary 4/4 bars go to bluegrassMeasure whole,
 * while endings, split chords and held or stopped cells are treated apart; the syncopated core
 * falls back to that same path when a bar is not plain. feelPicture draws from the landscapes and
 * gradients that also drive the playing.
 */
import type { LinearizedCell } from "../../../../chart/LinearizedCell";
import type { LinearizedMeasure } from "../../../../chart/LinearizedMeasure";
import { lerp } from "../../../../lib/numbers";
import { cellPlan } from "../../beatPlans";
import type { PatternLandscape } from "../../PatternLandscape";
import type { PatternViz } from "../../PatternVizCommand";
import { swingOptions } from "../../swingOptions";
import { assignGuitarBassRunsAndLeadingNotes } from "../assignGuitarBassRunsAndLeadingNotes";
import { assignGuitarBoomStrums } from "../assignGuitarBoomStrums";
import { bluegrassMeasure } from "../blocks/bluegrassMeasure";
import { bluegrassWaltzCell } from "../blocks/bluegrassWaltzCell";
import { endingBoomChuckMeasure } from "../blocks/endingBoomChuckMeasure";
import { splitCell } from "../blocks/splitCell";
import { syncopatedBluegrassMeasure } from "../blocks/syncopatedBluegrassMeasure";
import { GuitarActions } from "../GuitarIntent";
import type { GuitarIntent } from "../GuitarIntent";
import type { GuitarCellPlan } from "../GuitarPlans";
import type { GuitarSettings } from "../guitarSettingDefinitions";
import {
  bluegrassPatternLandscape,
  bluegrassWaltzPatternLandscape,
  syncopatedPatternLandscape,
} from "../patternLandscapes";
import type { Gradient } from "../settings/GuitarBrushinessSetting";
import {
  bluegrassSpreadGradients,
  bluegrassWaltzSpreadGradients,
  syncopatedSpreadGradients,
} from "../spreadGradients";
import type { GuitarCore } from "./GuitarCore";

function isHeldOrStopped({ effect }: LinearizedCell): boolean {
  return effect === "diamond" || effect === "stop";
}

function playBluegrassMeasure(
  measure: LinearizedMeasure,
  settings: GuitarSettings,
): (GuitarIntent | undefined)[] {
  // The ending comes before the other cases, so a closing bar with a split or held cell still ends
  // with the ringing strum.
  if (measure.endOfSong) return endingBoomChuckMeasure(measure);
  const [first, second] = measure.cells;
  const special = measure.cells.some((cell) => cell.split || isHeldOrStopped(cell));
  if (!special) return bluegrassMeasure([first!, second], settings);
  // Each cell fills four slots here: a lone cell's pattern is cut to its first four, and a split
  // cell of two beats yields four by itself.
  return measure.cells.flatMap((cell) =>
    cell.split ? splitCell(cell) : bluegrassMeasure([cell], settings).slice(0, 4),
  );
}

/** Embellishments first, since they decide which cells may open with a strum. */
function prepare(core: () => GuitarCore): GuitarCore["measurePreprocessing"] {
  // The core arrives as a function because prepare runs while the constant holding that core is
  // still being initialised; naming it directly would throw.
  return (measures, settings, { noEmbellishments }) => {
    // Only the embellishments are optional; boom strums are assigned in either case.
    if (!noEmbellishments) assignGuitarBassRunsAndLeadingNotes({ measures, settings, core: core() });
    assignGuitarBoomStrums({ measures, settings });
  };
}

/**
 * biasY is read by slot index, so it needs an entry for every power the landscape yields.
 */
interface Picture {
  landscape: PatternLandscape;
  gradients: readonly Gradient[];
  biasY: readonly number[];
  /** Slots between up-strokes, which are strummed wider the weaker those are. */
  widened: readonly number[];
  thick(slot: number): boolean;
  opacity(power: number, downstroke: boolean): number;
  tailOpacity(tail: number): number | undefined;
}

/** The feel as arrows: the stronger a stroke the thicker, the more strings it reaches the longer. */
function feelPicture({ circularStrumShape, brushiness }: GuitarSettings, picture: Picture): PatternViz {
  // Same shaping as shapedSlots but with no random part, so equal settings give an equal picture.
  const powers = circularStrumShape.powersForLandscape(picture.landscape);
  const spreads = brushiness.spreadsForGradients(picture.gradients);
  return powers.map((power, i) => {
    const own = spreads[i]! * lerp(0.5, 1, power);
    // Neighbour powers of 0.2 and 0.3 give at least 1.7; a last slot counts its absent neighbour
    // as 0.
    const spread = picture.widened.includes(i)
      ? Math.max(2.2 - (powers[i - 1]! + (powers[i + 1] ?? 0)), own)
      : own;
    // A spread of 1 gives no tail, 3 gives 0.5, and 5 or more gives the full 1.
    const tail = Math.min(1, (spread - 1) / 4);
    const tailOpacity = picture.tailOpacity(tail);
    return {
      dir: i % 2 === 0 ? "d" : "u",
      biasY: picture.biasY[i]!,
      thickness: power * (picture.thick(i) ? 1 : 0.7),
      opacity: picture.opacity(power, i % 2 === 0),
      tail,
      ...(tailOpacity === undefined ? {} : { tailOpacity }),
    };
  });
}

const isDownstroke = (slot: number) => slot % 2 === 0;
/**
 * A tail of 0.1 gets opacity 0.5; from 0.2 on, undefined leaves the field out of the arrow.
 */
const fadedBelow = (tail: number) => (tail < 0.2 ? 5 * tail : undefined);
/**
 * Below the threshold nothing shows; with threshold 0.2 and gain 1, a power of 0.3 gives 0.5.
 */
const fadeIn = (power: number, threshold: number, gain: number) =>
  power < threshold ? 0 : Math.min(1, threshold + power * gain);
const bluegrassOpacity = (power: number, downstroke: boolean) =>
  downstroke ? fadeIn(power, 0.1, 2) : fadeIn(power, 0.2, 1);

export const BluegrassGuitarCore: GuitarCore = {
  id: "bg",
  title: "Boom chuck with upstrokes",
  timeSignatures: ["4/4"],
  linkedSettingsKeys: ["brushiness", "circularStrumShape"],
  otherSettingsKeys: ["bassNotes", "bassRuns", "openVoicings", "timing"],
  chordStyle: "cowboy",
  swingCategory: "normal",
  defaultSwing: swingOptions.get("5:4"),
  presets: [
    {
      name: "Boom chuck boom-a-chuck-a",
      settings: { circularStrumShape: { r: 0, t: 0 }, brushiness: { v: 0.5 } },
    },
    {
      name: "Heavy boom-a-chuck-a",
      settings: { circularStrumShape: { r: 0.75, t: 0.75 }, brushiness: { v: 12 / 14 } },
    },
    {
      name: "Boom chuck with crosspicking",
      settings: { circularStrumShape: { r: 0.2, t: 0.75 }, brushiness: { v: 1 / 14 } },
    },
    {
      name: "Boom chuck, a-chuck-a",
      settings: { circularStrumShape: { r: 0.8, t: 0.125 }, brushiness: { v: 10 / 14 } },
    },
  ],
  measurePreprocessing: prepare(() => BluegrassGuitarCore),
  processMeasure: playBluegrassMeasure,
  // Slot 4 moves from 0 to 0.2 when the bass alternates, which sets the second boom apart from the
  // first.
  generateViz: (settings) =>
    feelPicture(settings, {
      landscape: bluegrassPatternLandscape,
      gradients: bluegrassSpreadGradients,
      biasY: [0, 0.6, 1, 1, settings.bassNotes.altBass ? 0.2 : 0, 0.6, 1, 1],
      widened: [2, 6],
      thick: isDownstroke,
      opacity: bluegrassOpacity,
      tailOpacity: fadedBelow,
    }),
};

export const BluegrassWaltzGuitarCore: GuitarCore = {
  id: "bgw",
  title: "Boom chuck with upstrokes",
  timeSignatures: ["3/4"],
  linkedSettingsKeys: ["brushiness", "circularStrumShape"],
  otherSettingsKeys: ["bassNotes", "bassRuns", "openVoicings", "timing"],
  chordStyle: "cowboy",
  swingCategory: "normal",
  defaultSwing: swingOptions.get("3:2"),
  presets: [
    { name: "Standard waltz strum", settings: { circularStrumShape: {}, brushiness: {} } },
    {
      name: "Heavy waltz strum",
      settings: { circularStrumShape: { r: 0.75, t: 0.75 }, brushiness: { v: 12 / 14 } },
    },
  ],
  measurePreprocessing: prepare(() => BluegrassWaltzGuitarCore),
  // The last cell of the song gives up all its slots for one strum, whose width follows
  // brushiness: 0.5 gives a spread of 4.
  processMeasure(measure, settings) {
    const slots = measure.cells.map((cell) => bluegrassWaltzCell(cell, settings));
    if (!measure.endOfSong) return slots.flat();
    const last = GuitarActions.strumDown("root", { spread: lerp(2, 6, settings.brushiness.value), db: 0 });
    return [...slots.slice(0, -1).flat(), last];
  },
  generateViz: (settings) =>
    feelPicture(settings, {
      landscape: bluegrassWaltzPatternLandscape,
      gradients: bluegrassWaltzSpreadGradients,
      biasY: [0, 0.5, 0.8, 1, 0.8, 1],
      widened: [2, 4],
      thick: isDownstroke,
      opacity: bluegrassOpacity,
      // Returns a number for every tail, unlike fadedBelow: full opacity from a tail of 0.2
      // upwards.
      tailOpacity: (tail) => Math.min(1, 5 * tail),
    }),
};

export const SyncopatedBluegrassGuitarCore: GuitarCore = {
  id: "sb",
  title: "Syncopated boom chuck strum",
  timeSignatures: ["4/4"],
  linkedSettingsKeys: ["brushiness", "circularStrumShape"],
  otherSettingsKeys: ["bassRuns", "syncopatedLeadingNotes", "openVoicings", "timing"],
  chordStyle: "cowboy",
  swingCategory: "normal",
  defaultSwing: swingOptions.get("5:4"),
  presets: [
    {
      name: "Syncopated boom chuck",
      settings: { circularStrumShape: { r: 0, t: 0 }, brushiness: { v: 8 / 14 } },
    },
    { name: "Syncopated big strums", settings: { circularStrumShape: { r: 0, t: 0 }, brushiness: { v: 1 } } },
  ],
  measurePreprocessing: prepare(() => SyncopatedBluegrassGuitarCore),
  // syncopatedBluegrassMeasure needs exactly two cells and handles neither leading notes nor held
  // or stopped cells, so a bar with any of these, or with a second chord, takes the ordinary path.
  processMeasure(measure, settings) {
    const [first, second] = measure.cells;
    const plain =
      !measure.endOfSong &&
      measure.cells.length === 2 &&
      measure.onlyOneChord &&
      !measure.cells.some(
        (cell) => isHeldOrStopped(cell) || cellPlan<GuitarCellPlan>(cell, "guitar").leadingNote,
      );
    return plain
      ? syncopatedBluegrassMeasure([first!, second!], settings)
      : playBluegrassMeasure(measure, settings);
  },
  generateViz: (settings) =>
    feelPicture(settings, {
      landscape: syncopatedPatternLandscape,
      gradients: syncopatedSpreadGradients,
      biasY: [0, 0.6, 1, 1, 0.2, 0.6, 1, 1],
      widened: [2, 3, 6],
      // Slot 3 is drawn as thick as a down-stroke, matching the louder range it has when played.
      thick: (slot) => isDownstroke(slot) || slot === 3,
      // The threshold of 0.05 is the power at or below which chooseKind keeps a slot silent.
      opacity: (power, downstroke) => fadeIn(power, 0.05, downstroke ? 2 : 1),
      tailOpacity: fadedBelow,
    }),
};
