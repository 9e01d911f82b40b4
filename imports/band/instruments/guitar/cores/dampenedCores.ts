/*
 * Builds the strokes for a dampened strum in 4/4 and 3/4, alternating an onbeat stroke with a
 * short chopped backbeat. Spread, sustain and loudness come from the guitar settings with small
 * random variations. In 4/4, measurePreprocessing first marks some cells for an up-stroke fill,
 * and processMeasure later reads those marks, so the order matters. Cells that are split between
 * chords get an even row of equal strokes instead. Both cores draw their pictures from the same
 * pair of glyphs.
 */
import type { LinearizedMeasure } from "../../../../chart/LinearizedMeasure";
import { interpolateAcrossGradient, lerp, randomPlusMinus } from "../../../../lib/numbers";
import { random } from "../../../../lib/random";
import { cellPlan } from "../../beatPlans";
import type { PatternViz, PatternVizCommand } from "../../PatternVizCommand";
import { swingOptions } from "../../swingOptions";
import { GuitarActions } from "../GuitarIntent";
import type { GuitarIntent } from "../GuitarIntent";
import type { GuitarCellPlan } from "../GuitarPlans";
import type { GuitarSettings } from "../guitarSettingDefinitions";
import type { GuitarCore } from "./GuitarCore";

/**
 * Taken off the object, so these functions must work without a this value.
 */
const { bassNote, chop, strumDown, strumUp } = GuitarActions;

type Slots = (GuitarIntent | undefined)[];
const rest = undefined;

/** The stroke on a cell's first beat. */
function dampenedDownbeat({
  dampenedOnbeats,
  dampenedSustain,
  dampenedBackbeat,
}: GuitarSettings): GuitarIntent {
  // The stronger the backbeat, the narrower the onbeat strum. A backbeat of 0.25 already takes one
  // string off the full spread, leaving about 4 - 1 = 3.
  const narrowing = interpolateAcrossGradient(dampenedBackbeat.value, [
    [0, 0],
    [0.25, 1],
    [1, 2],
  ]);
  const { spread: width, singleNote } = dampenedOnbeats;
  const spread = lerp(1, 4 + randomPlusMinus(0.2) - narrowing, width);
  // Narrow strokes are raised by up to 2 dB to make up for sounding fewer strings; a full-width
  // strum gets no raise.
  const db = -dampenedBackbeat.onbeatDbReduction + lerp(2, 0, width);
  // Shortened sustain is tested first, so it yields a chop even when singleNote is set. The bass
  // note and the open strum occur only at full sustain.
  if (dampenedSustain.onbeatSustain < 1) return chop(dampenedSustain.onbeatSustain, "jazzD", { spread, db });
  return singleNote ? bassNote("root", { db }) : strumDown("jazzD", { spread, db });
}

/** The strokes between the first beats. */
function backbeat(
  { dampenedSustain, dampenedBackbeat }: GuitarSettings,
  bias: string,
  spread: number,
): GuitarIntent {
  return chop(dampenedSustain.offbeatSustain, bias, { spread, db: dampenedBackbeat.offbeatDbBoost });
}

function backbeatSpread({ dampenedBackbeat }: GuitarSettings): number {
  // Runs from 3.5 to 4.2 with the backbeat value, give or take 0.3.
  return lerp(3.5, 4.2, dampenedBackbeat.value) + randomPlusMinus(0.3);
}

/** The same stroke on every chord of a split cell. */
function splitFigure({ dampenedBackbeat }: GuitarSettings, duration: number, beats: number): Slots {
  // Created once and reused, so all chords in the cell get the same spread and loudness. Only a
  // third of the onbeat reduction applies here.
  const stroke = chop(duration, "jazzD", {
    spread: 3 + random(),
    db: -dampenedBackbeat.onbeatDbReduction / 3,
  });
  // Two slots per beat with the stroke on the even ones: 2 beats give stroke, rest, stroke, rest.
  return Array.from({ length: 2 * beats }, (_, slot) => (slot % 2 === 0 ? stroke : rest));
}

function playDampenedMeasure(measure: LinearizedMeasure, settings: GuitarSettings): Slots {
  const { dampenedOnbeats, dampenedSustain, dampenedBackbeat } = settings;
  const { onbeatSustain, offbeatSustain } = dampenedSustain;
  // The ending ignores the cells: a chop, then a wide final strum in slot 4.
  if (measure.endOfSong)
    return [
      chop(offbeatSustain, "bass", { spread: lerp(1.5, 4, dampenedOnbeats.spread), db: 2 }),
      rest,
      rest,
      rest,
      strumDown("bass", { spread: 5, db: 0 }),
    ];
  // One draw serves both halves: two would sound restless.
  const spread = backbeatSpread(settings);
  // Built once, so both halves of an unsplit measure repeat identical strokes, including the
  // random part.
  const half: Slots = [dampenedDownbeat(settings), rest, backbeat(settings, "jazzD", spread), rest];
  // A function, so its random values are drawn only when a fill is played. It takes four slots
  // like the normal half, with the up-stroke filling the slot that is otherwise a rest.
  const fill = (): Slots => [
    strumDown("jazzD", {
      spread: lerp(1, 4 + randomPlusMinus(0.3) - 2 * dampenedBackbeat.value, dampenedOnbeats.spread),
      db: -dampenedBackbeat.onbeatDbReduction,
    }),
    strumUp("mid", { spread: 1 + 2 * random(), db: -2 - 3 * random() }),
    backbeat(settings, "low", spread),
    rest,
  ];
  // Each cell adds four slots, so two cells make the eight of a full measure.
  return measure.cells.flatMap((cell, index) => {
    if (index === 1 && cellPlan<GuitarCellPlan>(cell, "guitar").upstrokeAccent) return fill();
    // A split cell plays at the mean of the two sustains: 1 and 0.5 give 0.75.
    return cell.split ? splitFigure(settings, (onbeatSustain + offbeatSustain) / 2, 2) : half;
  });
}

/** Up-stroke fills: mostly at the end of a chart line, less often half-way through it. */
function markFills(measures: readonly LinearizedMeasure[], { dampenedFills }: GuitarSettings): void {
  const { probability } = dampenedFills;
  for (const { cells } of measures) {
    const second = cells[1];
    // Only an unsplit second cell can hold a fill, since the fill would replace the strokes for a
    // split cell's chords.
    if (!second || second.split) continue;
    const { column } = second.layout;
    // At probability 0.5, column 7 gets 1.5 and is certain, column 3 gets 1.5 × 0.17 = 0.255, and
    // other columns get -0.17, which never passes the test below.
    const chance =
      column === 7 ? 3 * probability : column === 3 ? 1.5 * (probability - 0.33) : probability - 0.67;
    if (random() < chance) cellPlan<GuitarCellPlan>(second, "guitar").upstrokeAccent = true;
  }
}

function playDampenedWaltzMeasure(measure: LinearizedMeasure, settings: GuitarSettings): Slots {
  const { offbeatSustain } = settings.dampenedSustain;
  // The waltz ending climbs in spread from the downbeat through two chops to the last strum in
  // slot 6.
  if (measure.endOfSong)
    return [
      dampenedDownbeat(settings),
      rest,
      chop(offbeatSustain, "low", { spread: 3, db: 0 }),
      rest,
      chop(offbeatSustain, "low", { spread: 4, db: 2 }),
      rest,
      strumDown("bass", { spread: 5, db: 0 }),
    ];
  // One stroke serves both offbeats, so they match in spread and loudness.
  const stroke = backbeat(settings, "jazzD", backbeatSpread(settings));
  const figure: Slots = [dampenedDownbeat(settings), rest, stroke, rest, stroke, rest];
  // Three beats make the split figure six slots long, the same as the normal one.
  return measure.cells.flatMap((cell) => (cell.split ? splitFigure(settings, offbeatSustain, 3) : figure));
}

function glyphs({ dampenedOnbeats, dampenedSustain, dampenedBackbeat }: GuitarSettings): {
  onbeat: PatternVizCommand | null;
  offbeat: PatternVizCommand;
} {
  const { spread, singleNote, shortStrum } = dampenedOnbeats;
  const { value } = dampenedBackbeat;
  // A single bass note has no strum tail, and singleNote takes precedence over shortStrum.
  const length = singleNote ? 0 : shortStrum ? 0.3 : 0.7;
  // As the backbeat value grows, the onbeat glyph thins and the offbeat thickens: at 0.5 they are
  // 0.33 and 0.915. At exactly 1 the onbeat disappears, leaving null in its slot.
  return {
    onbeat:
      value === 1
        ? null
        : {
            dir: "d",
            biasY: 0.5 - (1 - spread * (1 - value) * 0.2) * 0.3,
            tail: length * (1 - value / 3),
            thickness: 0.83 - value,
            sustain: dampenedSustain.onbeatSustain,
          },
    offbeat: {
      dir: "d",
      biasY: 0.5,
      tail: 0.8,
      thickness: 0.83 + 0.17 * value,
      sustain: dampenedSustain.offbeatSustain,
    },
  };
}

/**
 * The non-breaking space keeps the last two words together when the label wraps.
 */
const strumDampenedStrum = "Strum, dampened\u00a0strum";

export const DampenedGuitarCore: GuitarCore = {
  id: "d",
  title: "Dampened strum",
  timeSignatures: ["4/4"],
  // A function because the waltz core is a const defined further down; reading it while this
  // object is being built would throw.
  equivilantCoresInOtherTimeSignatures: () => ({ "3/4": DampenedWaltzGuitarCore }),
  linkedSettingsKeys: ["dampenedOnbeats", "dampenedSustain", "dampenedBackbeat"],
  otherSettingsKeys: ["dampenedFills", "timing"],
  chordStyle: "barred",
  swingCategory: "jazz",
  defaultSwing: swingOptions.get("2:1"),
  presets: [
    preset(strumDampenedStrum, { s: 1 }, { b1: 1, b2: 0 }),
    preset("Bass note, dampened strum", { s: 0 }, { b1: 1, b2: 0 }),
    preset("Dampened strums", { s: 1 }, { b1: 1 / 12, b2: 0 }, { v: 1 / 6 }),
    preset("Slow jazz ballad strum", { s: 1 }, { b1: 1, b2: 2 / 3 }, { v: 1 / 6 }),
    preset("La Pompe", { s: 0.5 }, { b1: 1 / 12, b2: 0 }),
  ],
  // Marks must be in the cell plans before processMeasure runs, because that is where they are
  // read.
  measurePreprocessing(measures, settings, { noEmbellishments }) {
    if (!noEmbellishments) markFills(measures, settings);
  },
  processMeasure: playDampenedMeasure,
  generateViz(settings): PatternViz {
    const { onbeat, offbeat } = glyphs(settings);
    return [onbeat, null, offbeat, null, onbeat, null, offbeat, null];
  },
};

/**
 * A hoisted function declaration, so the core above can call it while the module loads; a const
 * arrow function in this place would fail.
 */
function preset(name: string, onbeats: object, sustain: object, backbeatSetting: object = {}) {
  return {
    name,
    settings: {
      dampenedOnbeats: onbeats,
      dampenedSustain: sustain,
      dampenedBackbeat: backbeatSetting,
      dampenedUpstrokePattern: {},
    },
  };
}

/**
 * Has no measurePreprocessing, so no fills are marked for waltzes.
 */
export const DampenedWaltzGuitarCore: GuitarCore = {
  id: "dw",
  title: "Dampened",
  timeSignatures: ["3/4"],
  equivilantCoresInOtherTimeSignatures: () => ({ "4/4": DampenedGuitarCore }),
  linkedSettingsKeys: ["dampenedOnbeats", "dampenedSustain", "dampenedBackbeat"],
  otherSettingsKeys: ["timing"],
  chordStyle: "barred",
  presets: [
    {
      name: strumDampenedStrum,
      settings: { dampenedOnbeats: { s: 1 }, dampenedSustain: { b1: 1, b2: 1 / 12 }, dampenedBackbeat: {} },
    },
    {
      name: "Bass note, dampened strum",
      settings: {
        dampenedOnbeats: { s: 0 },
        dampenedSustain: { b1: 1, b2: 2 / 12 },
        dampenedBackbeat: { v: 0 },
      },
    },
  ],
  processMeasure: playDampenedWaltzMeasure,
  generateViz(settings): PatternViz {
    const { onbeat, offbeat } = glyphs(settings);
    return [onbeat, null, offbeat, null, offbeat, null];
  },
};
