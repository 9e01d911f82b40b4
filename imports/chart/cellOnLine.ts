import type { Cell } from "./Cell";
import type { Section } from "./Section";
import type { Song } from "./Song";

/** The cell of a line at a column, or the nearest to its left. Lines beyond a section lie in its neighbours. */
export function cellOnLine(
  song: Song,
  sectionIndex: number,
  line: number,
  column: number,
  { constrainToSection = false } = {},
): Cell {
  const sectionAt = (index: number) => (constrainToSection ? undefined : song.sections[index]);
  let section = song.sections[sectionIndex];
  if (!section) throw new Error(`Section ${sectionIndex} (target) does not exist`);
  if (line < 0) {
    const previous = sectionAt(sectionIndex - 1);
    if (previous) [section, line] = [previous, lastLine(previous)];
    else [line, column] = [0, 0];
  } else if (line > lastLine(section)) {
    const next = sectionAt(sectionIndex + 1);
    if (next) [section, line] = [next, 0];
    else [line, column] = [lastLine(section), Infinity];
  }
  const { cells } = section;
  return cells.findLast(({ layout }) => layout.lineNumber === line && layout.column <= column) ?? cells[0]!;
}

function lastLine({ cells }: Section): number {
  return cells.at(-1)!.layout.lineNumber;
}
