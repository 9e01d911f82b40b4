import type { LinearizedCell } from "../../../chart/LinearizedCell";
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { random } from "../../../lib/random";
import { beatPlan, cellPlan } from "../beatPlans";
import type { GuitarBeatPlan, GuitarCellPlan } from "./GuitarPlans";
import type { GuitarSettings } from "./guitarSettingDefinitions";

/** Marks the cells that open with a strum on the bass side instead of a picked bass note. */
export function assignGuitarBoomStrums({
  measures,
  settings,
}: {
  measures: readonly LinearizedMeasure[];
  settings: GuitarSettings;
}): void {
  const probability = settings.brushiness.boomStrumProbability;
  if (probability === 0) return;
  for (const cell of measures.flatMap((measure) => measure.cells)) {
    if (cell.prev && cellPlan<GuitarCellPlan>(cell.prev, "guitar").bassRun) continue;
    const strummed =
      probability === 1 || (probability >= 0.5 ? isOftenStrummed(cell) : isSometimesStrummed(cell));
    if (strummed) cellPlan<GuitarCellPlan>(cell, "guitar").boomStrum = true;
  }
}

/** The chance of a strum where a chord is repeated, by the open shape it is played from: in column 0, elsewhere. */
const repeatedChances: Record<string, [first: number, later: number]> = {
  G: [0.7, 0.7],
  E: [0.7, 0.7],
  F: [0.7, 0.7],
  A: [0.8, 0.5],
  C: [0.4, 0.3],
};

function isOftenStrummed(cell: LinearizedCell): boolean {
  const shape = shapeRoot(cell);
  if (!shape) return false;
  const { cellIndex, barPos, column } = cell.layout;
  if (cellIndex === 0) return true;
  if (cell.repeated && barPos > 0) return false;
  if (shape === "D") return !cell.repeated && column === 0 && random() < 0.2;
  const chances = repeatedChances[shape];
  if (!chances) return false;
  return !cell.repeated || random() < chances[column === 0 ? 0 : 1];
}

/** The same where strums are rare: in column 0 these shapes always take one. */
const rareChances: Record<string, number> = { G: 0.6, E: 0.6, F: 0.6, A: 0.4, C: 0.4 };

function isSometimesStrummed(cell: LinearizedCell): boolean {
  const chance = rareChances[shapeRoot(cell) ?? ""];
  const { cellIndex, column } = cell.layout;
  if (!chance || (cell.repeated && cellIndex > 0)) return false;
  return column === 0 || random() < chance;
}

/** The root of the open shape that the cell's chord is played from. */
function shapeRoot(cell: LinearizedCell): string | undefined {
  return cell.beats[0] && beatPlan<GuitarBeatPlan>(cell.beats[0], "guitar").chord?.shapeChord.rootNote;
}
