import type { Chord } from "../music/Chord";
import { Cell } from "./Cell";
import type { CellRecord } from "./Cell";

/** New cells of stored ones. A cell stored without a chord goes on with the chord before it. */
export function cellsFromRecords(records: readonly CellRecord[], chordBefore?: string | Chord): Cell[] {
  let before = chordBefore;
  return records.map((record) => {
    const cell = new Cell(record.chord ? record : { ...record, chord: before });
    before = cell.chord;
    return cell;
  });
}
