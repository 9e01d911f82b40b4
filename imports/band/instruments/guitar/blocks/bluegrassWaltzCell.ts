/*
 * Turns one waltz cell into six guitar intents, down-strokes on even slots and up-strokes on odd
 * ones. Powers and spreads from the settings shape the slots and a kind is drawn for each; then
 * run notes and chord changes override what was drawn, and levels are computed last from the final
 * powers. That order matters, because later steps overwrite what earlier ones set. boomNote also
 * serves the plain boom-chuck cores.
 */
import type { LinearizedCell } from "../../../../chart/LinearizedCell";
import { lerp, randomPlusMinus } from "../../../../lib/numbers";
import { random } from "../../../../lib/random";
import { cellPlan } from "../../beatPlans";
import type { GuitarIntent } from "../GuitarIntent";
import type { GuitarCellPlan } from "../GuitarPlans";
import type { GuitarSettings } from "../guitarSettingDefinitions";
import { bluegrassWaltzPatternLandscape } from "../patternLandscapes";
import { bluegrassWaltzSpreadGradients } from "../spreadGradients";
import {
  chooseKind,
  intentsOfSlots,
  markRunNotes,
  pickedBoomTrim,
  shapedSlots,
  variedPowers,
} from "./boomChuckSlots";
import type { Slot } from "./boomChuckSlots";

/**
 * With random() between 0 and 1, a power above 0.35 always sounds, while 0.2 sounds about half the
 * time.
 */
const soundChance = 0.3;
/** Which note of the cross-picking order each slot picks. */
const crosspickNotes = [1, 2, 3, 4, 7, 6];

/** A cell of boom-chuck-chuck with up-strokes: six slots. */
export function bluegrassWaltzCell(
  cell: LinearizedCell,
  settings: GuitarSettings,
): (GuitarIntent | undefined)[] {
  const { bassRun, boomStrum } = cellPlan<GuitarCellPlan>(cell, "guitar");
  const run = bassRun?.intervals ?? [];
  const boom = boomNote(cell, settings);
  const slots = shapedSlots(
    variedPowers(settings.circularStrumShape.powersForLandscape(bluegrassWaltzPatternLandscape)),
    settings.brushiness.spreadsForGradients(bluegrassWaltzSpreadGradients),
    [boom, "afterRoot", "chuck1", "afterChuck1", "chuck2", "afterChuck2"],
    [0, 4],
  );
  // These names point at the same objects as slots, so changing s2 changes slots[2].
  const [s0, s1, s2, s3, s4, s5] = slots as [Slot, Slot, Slot, Slot, Slot, Slot];
  // Weak neighbours widen a chuck: up-strokes of 0.2 and 0.3 give it a spread of at least 1.7.
  s2.spread = Math.max(2.2 - (s1.power + s3.power), s2.spread);
  s4.spread = Math.max(2.2 - (s3.power + s5.power), s4.spread);

  slots.forEach((slot, i) => {
    slot.kind = i > 0 ? chooseKind(slot, soundChance) : boomStrum ? "strum" : "pick";
  });
  // Must follow the draw above, which would otherwise overwrite the kinds set for the run.
  markRunNotes(slots, run);
  if (s2.kind === "interval") stepBack(s3, 0.6, 1.4);
  if (s4.kind === "interval") stepBack(s5, 0.4, 1.2);

  if (cell.beats[1]?.chordChanged) {
    s0.kind = "strum";
    raise(s0, 0.8, 3);
    raise(s2, 0.8, 3.5);
    s2.bias = "root";
    s1.power = s3.power = 0;
  }
  // When both later beats bring chords, s2 keeps its 0.8, since raise never lowers a value.
  if (cell.beats[2]?.chordChanged) {
    raise(s2, 0.3, 0);
    raise(s4, 0.8, 3.5);
    s4.bias = "root";
    s3.power = s5.power = 0;
  }

  const trim = pickedBoomTrim(settings);
  const levels = [
    s0.kind === "pick" ? lerp(-5, 6, s0.power) + trim : lerp(-10, 2, s0.power),
    lerp(-13, 0, s1.power),
    lerp(-10, 3, s2.power),
    lerp(-15, -3, s3.power),
    lerp(-10, 2, s4.power),
    lerp(-15, -3, s5.power),
  ];
  slots.forEach((slot, i) => {
    const pickedGain = i % 2 === 1 && s1.kind === "pick" ? 1 : 0;
    const db = levels[i]! + pickedGain + (i === 0 || i === 4 ? 0 : randomPlusMinus(0.5));
    // A run note stays audible even in a weak slot: -13 dB on an up-stroke becomes -4.
    slot.db = slot.kind === "interval" ? Math.max(db, i % 2 === 0 ? -2 : -4) : db;
  });
  return intentsOfSlots(slots, {
    key: cell.measure.key,
    run,
    settings,
    boomNotes: { 0: boom },
    crosspick: (i, db) => ({ noteInSeries: crosspickNotes[i]!, db }),
  });
}

/** Root and fifth by turns, beginning anew with every bar and chord. */
export function boomNote(cell: LinearizedCell, { bassNotes }: GuitarSettings): "root" | "fifth" {
  return !bassNotes.altBass || cell.layout.barStart || cell.beats[0]?.chordChanged ? "root" : "fifth";
}

/** After a note of a run the up-stroke is softer, or at least narrower. */
function stepBack(slot: Slot, chance: number, most: number): void {
  if (slot.kind !== "interval" && random() < chance) slot.power -= most * random();
  else slot.spread = Math.min(2, slot.spread);
}

function raise(slot: Slot, power: number, spread: number): void {
  slot.power = Math.max(power, slot.power);
  slot.spread = Math.max(spread, slot.spread);
}
