import type { Cell } from "./Cell";
import { LinearizedMeasure } from "./LinearizedMeasure";
import type { LinearizedSong } from "./LinearizedSong";
import type { Section } from "./Section";
import type { Song } from "./Song";
import type { SongSelection } from "./SongSelection";

/** Unrolls one time through the song: every section with its repetitions and endings, within the loop. */
export function getLinearizedMeasuresForSong({
  linearization,
  song,
  loop,
}: {
  linearization: LinearizedSong;
  song: Song;
  loop: SongSelection;
}): LinearizedMeasure[] {
  // A loop of one cell only marks a place.
  const range = loop.spansMultipleCells() ? loop : undefined;
  const unroll = (section: Section, rep: number) =>
    runsOfCells(section, rep, range).map((cells) => new LinearizedMeasure(linearization, cells, rep));
  const measures: LinearizedMeasure[] = [];
  for (const section of song.sections) {
    if (!range || range.containsEntireSection(section)) {
      for (let rep = 0; rep < section.repetitions; rep++) measures.push(...unroll(section, rep));
    } else if (section.cells.some((cell) => range.hasCell(cell))) {
      const loopEndsHere = range.lastCell()!.section === section;
      const rep = loopEndsHere ? 0 : section.repetitions - 1;
      measures.push(...firstThatPlays(section, rep, unroll));
    }
  }
  return measures;
}

/** The part of a section in the loop is played once; an ending only has measures in its own repetitions. */
function firstThatPlays(
  section: Section,
  preferred: number,
  unroll: (section: Section, rep: number) => LinearizedMeasure[],
): LinearizedMeasure[] {
  const measures = unroll(section, preferred);
  for (let rep = 0; measures.length === 0 && rep < section.repetitions; rep++)
    measures.push(...unroll(section, rep));
  return measures;
}

/** The longest runs of cells that this repetition plays without leaving their bar. */
function runsOfCells(section: Section, rep: number, range: SongSelection | undefined): Cell[][] {
  const runs: Cell[][] = [];
  let run: Cell[] = [];
  for (const cell of section.cells) {
    const plays =
      (!cell.repConstraint || cell.repConstraint.includes(rep + 1)) && (!range || range.hasCell(cell));
    if (plays) run.push(cell);
    if ((!plays || cell.layout.barEnd || !cell.next) && run.length > 0) {
      runs.push(run);
      run = [];
    }
  }
  return runs;
}
