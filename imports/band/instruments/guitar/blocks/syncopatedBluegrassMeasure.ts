/*
 * Plays two cells of one 4/4 bar as eight slots, with a strong up-stroke in slot 3. Shapes and
 * kinds come first, then a bass run from the second cell claims slots from 4 on, and levels are
 * taken last from the adjusted powers. The first cell supplies the boom's kind and the key.
 */
import type { LinearizedCell } from "../../../../chart/LinearizedCell";
import { lerp, randomPlusMinus } from "../../../../lib/numbers";
import { random } from "../../../../lib/random";
import { cellPlan } from "../../beatPlans";
import type { GuitarIntent } from "../GuitarIntent";
import type { GuitarCellPlan, RunIntervals } from "../GuitarPlans";
import type { GuitarSettings } from "../guitarSettingDefinitions";
import { syncopatedPatternLandscape } from "../patternLandscapes";
import { syncopatedSpreadGradients } from "../spreadGradients";
import { fourFourBiases } from "./bluegrassMeasure";
import {
  chooseKind,
  intentsOfSlots,
  markRunNotes,
  pickedBoomTrim,
  shapedSlots,
  variedPowers,
} from "./boomChuckSlots";
import type { Slot } from "./boomChuckSlots";

const soundChance = 0.12;

/** Down, down-up, up-down-up: the big up-stroke after beat 2 is held over beat 3. */
export function syncopatedBluegrassMeasure(
  [first, second]: readonly [LinearizedCell, LinearizedCell],
  settings: GuitarSettings,
): (GuitarIntent | undefined)[] {
  const slots = shapedSlots(
    variedPowers(settings.circularStrumShape.powersForLandscape(syncopatedPatternLandscape)),
    settings.brushiness.spreadsForGradients(syncopatedSpreadGradients),
    fourFourBiases,
    [0, 4],
  );
  const [s0, , s2, s3, s4, s5, s6, s7] = slots as [Slot, Slot, Slot, Slot, Slot, Slot, Slot, Slot];
  // Slot 3 is widened when its neighbours are weak: powers adding up to 0.4 leave it a spread of
  // 1.8 or more.
  s3.spread = Math.max(2.2 - (s2.power + s4.power), s3.spread);
  slots.forEach((slot, i) => {
    if (i === 0) slot.kind = cellPlan<GuitarCellPlan>(first, "guitar").boomStrum ? "strum" : "pick";
    else slot.kind = chooseKind(slot, soundChance);
  });

  const run: (number | undefined)[] = [];
  const { bassRun } = cellPlan<GuitarCellPlan>(second, "guitar");
  if (bassRun) {
    const notes: RunIntervals = bassRun.intervals;
    // Quarter notes use only the first and third notes of the run, on beats 3 and 4; the
    // up-strokes around them are held down.
    if (bassRun.quarters) {
      run[4] = notes[0];
      run[6] = notes[2];
      s3.power = Math.min(0.5, s3.power);
      s4.power = 1.5 * s0.power;
      // Drops whatever was drawn; markRunNotes then turns the slot into a run note if there is
      // one.
      s4.kind = "silent";
      // The cap lies between -0.3 and 0.2. The kind is already drawn, so this lowers only the
      // level.
      s5.power = Math.min(0.5 * random() - 0.3, s5.power);
      s6.power = 1.4 * s0.power;
      s7.power = Math.min(0.5 * random() - 0.2, s7.power);
    } else {
      // The run starts late here: its second note would fall on the held stroke.
      run[5] = notes[0];
      run[6] = notes[2];
      run[7] = notes[3];
      if (run[5] !== undefined) s5.power = 1.1 * s0.power;
      s6.power = s7.power = 1.4 * s0.power;
    }
  }
  markRunNotes(slots, run);

  const trim = pickedBoomTrim(settings);
  slots.forEach((slot, i) => {
    const db = levelOfSlot(slot, i, trim);
    slot.db = slot.kind === "interval" ? Math.max(db, i % 2 === 0 ? -2 : -4) : db;
  });
  return intentsOfSlots(slots, {
    key: first.measure.key,
    run,
    settings,
    boomNotes: { 0: "root" },
    crosspick: (i, db) => ({ noteInSeries: i + 1, db }),
  });
}

function levelOfSlot({ power, kind }: Slot, i: number, trim: number): number {
  if (i === 0) return kind === "pick" ? lerp(-5, 6, power) + trim : lerp(-9, 3, power);
  if (i === 4) return lerp(-10, 2, power);
  // At power 0.8 slot 3 reaches 2.4 dB, where the other up-strokes get -5.4.
  const level = i === 3 ? lerp(-8, 5, power) : i % 2 === 1 ? lerp(-15, -3, power) : lerp(-10, 3, power);
  return level + randomPlusMinus(0.5);
}
