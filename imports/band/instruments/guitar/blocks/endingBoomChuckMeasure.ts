/*
 * Builds the closing bar from its first cell alone: a boom or the strums of a split cell, then a
 * high strum that rings. Fixed powers set the levels, so the guitar settings play no part.
 */
import type { LinearizedMeasure } from "../../../../chart/LinearizedMeasure";
import { lerp } from "../../../../lib/numbers";
import { cellPlan } from "../../beatPlans";
import { GuitarActions } from "../GuitarIntent";
import type { GuitarIntent } from "../GuitarIntent";
import type { GuitarCellPlan } from "../GuitarPlans";
import { splitCell } from "./splitCell";

const boomPower = 0.85;
const chuckPower = 0.75;

/** The last measure: a boom, then one strum that rings. */
export function endingBoomChuckMeasure({ cells: [cell] }: LinearizedMeasure): (GuitarIntent | undefined)[] {
  if (!cell) return [];
  const strength = Math.max(boomPower, chuckPower);
  const last = GuitarActions.strumDown("high", { spread: lerp(3, 4.4, strength), db: lerp(-4, 2, strength) });
  if (cell.split) return [...splitCell(cell), last];
  const db = lerp(-7, 5, boomPower);
  const boom = cellPlan<GuitarCellPlan>(cell, "guitar").boomStrum
    ? GuitarActions.strumDown("bass", {
        spread: lerp(1.25, 3, boomPower),
        db: cell.beats[0]!.chordRootChanged ? db : db - 2,
      })
    : GuitarActions.bassNote("root", { db });
  // Two slots a beat precede the last strum: with 2 beats, one boom and three rests put it in slot
  // 4.
  const rest = new Array<undefined>(2 * cell.beats.length - 1).fill(undefined);
  return [boom, ...rest, last];
}
