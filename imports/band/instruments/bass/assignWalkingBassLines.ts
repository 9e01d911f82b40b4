import { Reports } from "../../../../platform/reports/Reports";
import type { LinearizedCell } from "../../../chart/LinearizedCell";
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { random } from "../../../lib/random";
import { chordTypeDefinitions } from "../../../music/chordTypeDefinitions";
import { cellPlan } from "../beatPlans";
import type { BassCellPlan } from "./BassCellPlan";
import { getWalkingBassPatterns } from "./WalkingBassPatternLibrary";
import type { WalkingBassPattern } from "./WalkingBassPatternLibrary";

/** The range of the lines, in semitones from the C on the A string. */
const lowestNote = -8;
const highestNote = 12;

interface Start {
  /** Where the line starts, in semitones above its chord's root. */
  startingRelativeChroma: number;
  /** Turns a pattern's intervals into pitches. */
  offset: number;
}

/** Plans a walking line over all cells in play: each line aims at the root that the next one starts on. */
export function assignWalkingBassLines({ measures }: { measures: readonly LinearizedMeasure[] }): void {
  // Skipped sections are out of the row of links: a walk begun there would lead nowhere.
  const inPlay = new Set(measures[0]?.song.measuresInPlay);
  const home = measures.find((measure) => inPlay.has(measure))?.cells[0];
  let running: number | undefined;
  let cell: LinearizedCell | undefined = home;
  while (cell && home) {
    if (isBreak(cell)) {
      running = undefined;
      cell = cell.next;
      continue;
    }
    const root = cell.chordHeard.chroma;
    running ??= rootFromScratch(root);
    const startingRelativeChroma = modulo12(running - root);
    const start = { startingRelativeChroma, offset: running - startingRelativeChroma };
    const group = groupFrom(cell);
    const found = findLines(group, home, start);
    if (!found) {
      reportMissingLine(group, home, start);
      running = undefined;
      cell = cell.next;
      continue;
    }
    const { intervals } = found.line;
    cell = writeLine(found.line, cell, start.offset);
    running = found.continues ? intervals.at(-1)! + start.offset : undefined;
  }
}

/** A line picked at random from the longest that fit. */
function findLines(
  group: LinearizedCell[],
  home: LinearizedCell,
  start: Start,
): { line: WalkingBassPattern; continues: boolean } | undefined {
  const first = group[0]!;
  const searches = [
    { cells: group, target: group.at(-1)!.next ?? home, continues: true },
    ...(group.length > 2
      ? [{ cells: group.slice(0, 2), target: group[1]!.next ?? home, continues: true }]
      : []),
    { cells: [first], target: first.next ?? home, continues: true },
    { cells: [first], target: first, continues: false },
  ];
  for (const { cells, target, continues } of searches) {
    const candidates = search(cells, target, start);
    if (candidates.length === 0) continue;
    const smooth = preferring(candidates, (pattern) => pattern.biggestJump < 9);
    return { line: smooth[Math.floor(random() * smooth.length)]!, continues };
  }
  return undefined;
}

function search(
  cells: LinearizedCell[],
  target: LinearizedCell,
  { startingRelativeChroma, offset }: Start,
): WalkingBassPattern[] {
  const targetChord = target.chordHeard;
  const targetIntervals = chordTypeDefinitions.get(targetChord.type)?.intervals ?? [];
  const last = cells.at(-1)!.measure.lastInRep;
  const fits = getWalkingBassPatterns({
    cells,
    startingRelativeChroma,
    highestInterval: highestNote - offset,
    lowestInterval: lowestNote - offset,
  }).filter(
    (pattern) =>
      pattern.nextChordMustContain.every((interval) => targetIntervals.includes(interval)) &&
      (last
        ? pattern.intervals.at(-1) === rootFromScratch(targetChord.chroma) - offset
        : pattern.endingRelativeChroma === modulo12(targetChord.chroma - offset)),
  );
  return preferring(fits, (pattern) => pattern.biggestJump < 12);
}

/** Two bars of one chord at the head of a line or half-line, else one bar of one chord, else the cell alone. */
function groupFrom(cell: LinearizedCell): LinearizedCell[] {
  if (!cell.layout.barStart) return [cell];
  const { measure } = cell;
  const next = measure.next;
  const simple = (one: LinearizedMeasure) => one.onlyOneChord && !one.cells.some(isBreak);
  if (next && cell.layout.column % 4 === 0 && simple(measure) && simple(next)) {
    const cells = [...measure.cells, ...next.cells];
    if (cells.length === 4 && measure.cells[0]!.chordHeard.equals(next.cells[0]!.chordHeard)) return cells;
  }
  return simple(measure) ? measure.cells : [cell];
}

/** Gives each cell its two notes, or one where an effect cuts it short; returns the cell after them. */
function writeLine(
  { intervals, runLength }: WalkingBassPattern,
  from: LinearizedCell,
  offset: number,
): LinearizedCell | undefined {
  let cell: LinearizedCell | undefined = from;
  for (let note = 0; note < runLength && cell; note += 2) {
    cellPlan<BassCellPlan>(cell, "bass").walkingBassChromaIndices = intervals
      .slice(note, cell.effect ? note + 1 : note + 2)
      .map((interval) => interval + offset);
    cell = cell.next;
  }
  return cell;
}

function reportMissingLine(group: LinearizedCell[], home: LinearizedCell, start: Start): void {
  const { layout, chordHeard } = group[0]!;
  Reports.message("No walking bass patterns found", {
    level: "warning",
    extra: {
      debugInfo: {
        cellIndex: layout.cellIndex,
        sectionIndex: layout.sectionIndex,
        key: chordHeard.key,
        cellChords: group.map((cell) => cell.chordHeard.toString()).join(","),
        nextChord: (group.at(-1)!.next ?? home).chordHeard.toString(),
        startingRelativeChroma: start.startingRelativeChroma,
        chromaIndexOffset: start.offset,
      },
    },
  });
}

/** No line goes through a rest or a split cell. */
function isBreak(cell: LinearizedCell): boolean {
  return cell.effect === "rest" || cell.split;
}

/** A chord's root where a line starts afresh: from G on the E string to F# on the D string. */
function rootFromScratch(chroma: number): number {
  return ((chroma + 5) % 12) - 5;
}

function modulo12(semitones: number): number {
  return ((semitones % 12) + 12) % 12;
}

function preferring<T>(items: T[], test: (item: T) => boolean): T[] {
  const preferred = items.filter(test);
  return preferred.length > 0 ? preferred : items;
}
