import type { SectionCellBeat } from "../../types/SelectionRange";
import type { Cell } from "./Cell";
import type { Song } from "./Song";

/** The cell at a stored place, or the nearest one: before a section lies the one before it, past it the next. */
export function cellAtPlace({ sections }: Song, [sectionIndex, cellIndex]: SectionCellBeat): Cell {
  if (sections.length === 0) throw new Error("No sections in song?!?");
  const section = sections[sectionIndex];
  if (sectionIndex < 0) return sections[0]!.cells[0]!;
  if (!section) return sections.at(-1)!.cells.at(-1)!;
  if (cellIndex < 0) return sections[sectionIndex - 1]?.cells.at(-1) ?? section.cells[0]!;
  return section.cells[cellIndex] ?? sections[sectionIndex + 1]?.cells[0] ?? section.cells.at(-1)!;
}
