/*
 * Defines the plain boom-chuck styles in four metres. The 4/4 and 3/4 cores take their strengths
 * from balance settings and first assign bass runs and leading notes; then each cell is built, and
 * a run note takes the place of the boom, chuck or rest in its slot. The 4/4 cell writes intents
 * directly, whereas the waltz adjusts Slot objects and converts them at the end with
 * intentsOfSlots. The jigs have no preparation and use no settings. Undefined in a result marks a
 * slot with no new stroke.
 */
import type { LinearizedCell } from "../../../../chart/LinearizedCell";
import type { LinearizedMeasure } from "../../../../chart/LinearizedMeasure";
import { lerp, randomPlusMinus } from "../../../../lib/numbers";
import { cellPlan } from "../../beatPlans";
import type { PatternVizCommand } from "../../PatternVizCommand";
import { swingOptions } from "../../swingOptions";
import { assignGuitarBassRunsAndLeadingNotes } from "../assignGuitarBassRunsAndLeadingNotes";
import { boomNote } from "../blocks/bluegrassWaltzCell";
import { intentsOfSlots, markRunNotes } from "../blocks/boomChuckSlots";
import type { Slot } from "../blocks/boomChuckSlots";
import { GuitarActions } from "../GuitarIntent";
import type { GuitarIntent } from "../GuitarIntent";
import type { GuitarCellPlan } from "../GuitarPlans";
import type { GuitarSettings } from "../guitarSettingDefinitions";
import type { GuitarCore } from "./GuitarCore";

const { bassNote, pickSpecified, strumDown } = GuitarActions;

type Slots = (GuitarIntent | undefined)[];

/**
 * A split cell strums every beat at the mean of the two powers: 0.6 and 0.8 give 0.7, a spread of
 * 3.3.
 */
function splitChords({ beats }: LinearizedCell, { boomChuckBalance }: GuitarSettings): Slots {
  const power = (boomChuckBalance.boomPower + boomChuckBalance.chuckPower) / 2;
  return beats.flatMap(() => [
    strumDown("root", { spread: lerp(2.25, 3.75, power), db: lerp(-9, 3, power) }),
    undefined,
  ]);
}

/** Boom, chuck; notes of a bass run take their places. */
function boomChuckCell(cell: LinearizedCell, settings: GuitarSettings): Slots {
  if (cell.split) return splitChords(cell, settings);
  const { boomPower, chuckPower } = settings.boomChuckBalance;
  const run = cellPlan<GuitarCellPlan>(cell, "guitar").bassRun?.intervals ?? [];
  // The floor of 0.5 keeps run notes at -1 dB or more before trimming, however soft the booms are.
  const runDb = lerp(-7, 5, Math.max(boomPower, 0.5));
  // Gives undefined when the run has no note here, so the ?? below can fall back to a boom or
  // chuck.
  const runNote = (slot: number, trim: number) => {
    const interval = run[slot];
    if (interval === undefined) return undefined;
    const place = settings.openVoicings.intervalStringFretInKey(cell.measure.key, interval);
    return pickSpecified(place, { db: runDb + trim });
  };
  // A run note on slot 2 makes the boom before it softer: at power 0.5 it drops from 0.5 to -7 dB.
  const boomDb = run[2] !== undefined ? lerp(-12, -2, boomPower) : lerp(-5, 6, boomPower);
  const chuck = () =>
    strumDown("strum", {
      spread: lerp(2, 4.6, chuckPower) + randomPlusMinus(0.4),
      db: lerp(-5, 2, chuckPower) + randomPlusMinus(0.4),
    });
  // Four slots, two for each beat. A run note in slot 0 is held back further when the run reaches
  // slot 3.
  return [
    runNote(0, run[3] !== undefined ? -4 : -2) ?? bassNote(boomNote(cell, settings), { db: boomDb }),
    runNote(1, run[2] !== undefined ? -3 : 0),
    runNote(2, -2) ?? chuck(),
    runNote(3, -1),
  ];
}

function boomChuckEndingMeasure(measure: LinearizedMeasure, settings: GuitarSettings): Slots {
  const { boomPower, chuckPower } = settings.boomChuckBalance;
  const strength = Math.max(boomPower, chuckPower);
  return measure.cells.flatMap((cell): Slots => {
    if (cell.split) return splitChords(cell, settings);
    // Only a cell that ends the bar gets the closing strum; earlier ones get a root boom.
    const stroke = cell.layout.barEnd
      ? strumDown(measure.cells[0]!.split ? "root" : "strum", {
          spread: lerp(3, 4.4, strength),
          db: lerp(-4, 2, strength),
        })
      : bassNote("root", { db: lerp(-7, 5, boomPower) });
    return [stroke, undefined, undefined, undefined];
  });
}

/** Boom, chuck, chuck. */
function boomChuckWaltzCell(cell: LinearizedCell, settings: GuitarSettings): Slots {
  const { boomPower, chuck1Power, chuck2Power } = settings.boomChuckWaltzBalance;
  const run = cellPlan<GuitarCellPlan>(cell, "guitar").bassRun?.intervals ?? [];
  const boom = boomNote(cell, settings);
  // Silent slots still carry a power, because markRunNotes may turn them into run notes: 0.75 in
  // slot 1 then gives about -3.25 dB.
  const silent = (): Slot => ({ power: 0.75, spread: 0, bias: "mid", kind: "silent", db: 0 });
  const chuck = (power: number, widest: number): Slot => ({
    power,
    spread: lerp(2, widest, power) + randomPlusMinus(0.4),
    bias: "strum",
    kind: "strum",
    db: 0,
  });
  const slots: Slot[] = [
    { power: boomPower, spread: 3, bias: boom, kind: "pick", db: 0 },
    silent(),
    chuck(chuck1Power, 4.2),
    silent(),
    chuck(chuck2Power, 4.4),
    silent(),
  ];
  const [s0, , s2, , s4] = slots as [Slot, Slot, Slot, Slot, Slot, Slot];
  markRunNotes(slots, run);
  // Lifts run notes that replace weak booms and chucks; silent slots already start at 0.75.
  for (const slot of slots) if (slot.kind === "interval") slot.power = Math.max(0.6, slot.power);

  const strengthen = (slot: Slot, power: number, spread: number) => {
    slot.power = Math.max(power, slot.power);
    slot.spread = Math.max(spread, slot.spread);
  };
  // Comes after markRunNotes, so a chord change on beat 2 replaces a run note in slot 0 with a
  // strum.
  if (cell.beats[1]?.chordChanged) {
    s0.kind = "strum";
    strengthen(s0, 0.8, 3);
    strengthen(s2, 0.8, 3.5);
    s2.bias = "root";
  }
  if (cell.beats[2]?.chordChanged) {
    // A spread of 0 leaves the width alone, and a power already at 0.8 from the case above stays.
    strengthen(s2, 0.3, 0);
    strengthen(s4, 0.8, 3.5);
    s4.bias = "root";
  }

  // Chosen after the chord changes, since they may turn the picked boom into a strum, which has a
  // narrower range.
  const levels: [softest: number, loudest: number][] = [
    s0.kind === "pick" ? [-5, 6] : [-6, 1],
    [-13, 0],
    [-6, 1],
    [-8, 0],
    [-5, 2],
    [-7, 0],
  ];
  slots.forEach((slot, i) => {
    // Power 0.8 in slot 2 gives -0.4 dB, give or take 0.5; slots 0 and 4 get no variation.
    slot.db = lerp(...levels[i]!, slot.power) + (i === 0 || i === 4 ? 0 : randomPlusMinus(0.5));
  });
  return intentsOfSlots(slots, {
    key: cell.measure.key,
    run,
    settings,
    boomNotes: { 0: boom },
    crosspick: (i, db) => ({ noteInSeries: i + 1, db }),
  });
}

/** Root, chuck, fifth, chuck, on the first and third of each group of three. */
function boomChuckJigMeasure(measure: LinearizedMeasure): Slots {
  const first = measure.beats[0]!;
  // The root is 2 dB louder on a new chord or at the first column of the layout.
  const accented = first.chordChanged || measure.cells[0]!.layout.column === 0;
  const root = bassNote("root", { db: accented ? 4 : 2 });
  const chuck = strumDown("high", { spread: 4, db: -1 });
  // The ending stops after four intents, with its last strum opening the second group of three.
  if (measure.endOfSong)
    return [
      measure.onlyOneChord ? root : strumDown("bass", { spread: 4, db: 0 }),
      undefined,
      undefined,
      strumDown("high", { spread: 4, db: 0 }),
    ];
  // Shared by the later groups: the fifth, unless the second cell opens with a new chord.
  const laterBoom = bassNote(measure.cells[1]?.beats[0]?.chordChanged ? "root" : "fifth", { db: 2 });
  return [root, laterBoom, laterBoom].flatMap((boom) => [boom, undefined, chuck]);
}

const boomGlyph = (power: number): PatternVizCommand => ({ dir: "d", biasY: 0, tail: 0, thickness: power });
const chuckGlyph = (power: number, growth = 0.2): PatternVizCommand => ({
  dir: "d",
  biasY: 1,
  tail: 0.5 + growth * power,
  thickness: power,
});
const jigGroup = [boomGlyph(0.7), null, chuckGlyph(0.7)];

export const BoomChuckGuitarCore: GuitarCore = {
  id: "bc",
  title: "Boom chuck",
  timeSignatures: ["4/4"],
  linkedSettingsKeys: ["boomChuckBalance"],
  otherSettingsKeys: ["bassNotes", "bassRuns", "openVoicings", "timing"],
  chordStyle: "cowboy",
  swingCategory: "none",
  defaultSwing: swingOptions.get("5:4"),
  presets: [{ name: "Basic boom chuck", settings: { boomChuckBalance: {} } }],
  // Naming the core inside its own definition works because the method body runs only later, once
  // the constant is set.
  measurePreprocessing(measures, settings, { noEmbellishments }) {
    if (!noEmbellishments)
      assignGuitarBassRunsAndLeadingNotes({ measures, settings, core: BoomChuckGuitarCore });
  },
  processMeasure: (measure, settings) =>
    measure.endOfSong
      ? boomChuckEndingMeasure(measure, settings)
      : measure.cells.flatMap((cell) => boomChuckCell(cell, settings)),
  generateViz({ boomChuckBalance: { boomPower, chuckPower } }) {
    const half = [boomGlyph(boomPower), null, chuckGlyph(chuckPower), null];
    return [...half, ...half];
  },
};

export const BoomChuckWaltzGuitarCore: GuitarCore = {
  id: "bcw",
  title: "Boom chuck",
  timeSignatures: ["3/4"],
  linkedSettingsKeys: ["boomChuckWaltzBalance"],
  otherSettingsKeys: ["bassNotes", "bassRuns", "openVoicings", "timing"],
  chordStyle: "cowboy",
  swingCategory: "none",
  defaultSwing: swingOptions.get("5:4"),
  presets: [{ name: "Basic boom chuck", settings: { boomChuckWaltzBalance: {} } }],
  measurePreprocessing(measures, settings, { noEmbellishments }) {
    if (!noEmbellishments)
      assignGuitarBassRunsAndLeadingNotes({ measures, settings, core: BoomChuckWaltzGuitarCore });
  },
  processMeasure(measure, settings) {
    const slots = measure.cells.map((cell) => boomChuckWaltzCell(cell, settings));
    if (!measure.endOfSong) return slots.flat();
    const { boomPower, chuck2Power } = settings.boomChuckWaltzBalance;
    const strength = Math.max(boomPower, chuck2Power);
    const last = strumDown("root", { spread: lerp(3.5, 5, strength), db: lerp(-4, 2, strength) });
    return [...slots.slice(0, -1).flat(), last];
  },
  generateViz: ({ boomChuckWaltzBalance: { boomPower, chuck1Power, chuck2Power } }) => [
    boomGlyph(boomPower),
    null,
    chuckGlyph(chuck1Power),
    null,
    chuckGlyph(chuck2Power, 0.25),
    null,
  ],
};

/**
 * Has no measurePreprocessing and lists no settings, as boomChuckJigMeasure takes only the
 * measure.
 */
export const BoomChuckJigGuitarCore: GuitarCore = {
  id: "bcj",
  title: "Boom chuck",
  timeSignatures: ["6/8"],
  linkedSettingsKeys: [],
  otherSettingsKeys: [],
  chordStyle: "cowboy",
  swingCategory: "celtic",
  defaultSwing: swingOptions.get("0"),
  presets: [{ name: "Boom chuck jig", settings: {} }],
  processMeasure: boomChuckJigMeasure,
  generateViz: () => [...jigGroup, ...jigGroup],
};

/**
 * Keeps the jig's measure function; only the names, metre and picture differ.
 */
export const BoomChuckSlipJigGuitarCore: GuitarCore = {
  ...BoomChuckJigGuitarCore,
  id: "bcsj",
  title: "Boom chuck (slip jig)",
  timeSignatures: ["9/8"],
  generateViz: () => [...jigGroup, ...jigGroup, ...jigGroup],
};
