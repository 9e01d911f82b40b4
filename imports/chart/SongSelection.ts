/*
 * Keeps a start cell and a moving end cell of one song and derives from them the cells between,
 * their direction and the focused beat. The methods that move, extend or reset work out a target
 * cell and hand it to setCells, the one place that writes this state, emits "set" and marks the
 * dependency as changed. Reading methods register with that dependency first, and those that give
 * cells also with the chart's sections. The cells found are stored, so after a change to the chart
 * revalidate has to collect them again.
 */
import { EventEmitter } from "../../platform/events";
import { Dependency } from "../../platform/reactive";
import type { SectionCellBeat, SelectionRange } from "../../types/SelectionRange";
import { bounded } from "../lib/numbers";
import { unique } from "../lib/lists";
import { Chord } from "../music/Chord";
import type { Cell } from "./Cell";
import { cellAtPlace } from "./cellAtPlace";
import { cellOnLine } from "./cellOnLine";
import type { Section } from "./Section";
import type { Song } from "./Song";

interface SetOptions {
  /** No "set" event; readers run again all the same. */
  noCallback?: boolean;
  /** Collects the cells anew though start and end are the same. */
  forceRevalidate?: boolean;
}

/** A run of cells in chart order, possibly across sections, and a beat when it is one split cell. */
export class SongSelection extends EventEmitter<{ set: SongSelection }> {
  readonly constrainToOneSectionInEditMode: boolean;
  private readonly dependency = new Dependency();
  private _startCell: Cell | undefined;
  private _endCell: Cell | undefined;
  private _cells: readonly Cell[] = [];
  /**
   * The same cells as in _cells, for hasCell to look up without a search. Both are replaced
   * together.
   */
  private _cellsSet: ReadonlySet<Cell> = new Set();
  private _endIsBeforeStart = false;
  /**
   * Set only while start and end are the same split cell. Read it through visibleBeat, since the
   * cell may have changed after it was stored.
   */
  private _focusedBeat: number | undefined;

  constructor(
    readonly song: Song,
    { constrainToOneSectionInEditMode = false } = {},
  ) {
    super();
    this.constrainToOneSectionInEditMode = constrainToOneSectionInEditMode;
  }

  depend(): void {
    this.dependency.depend();
  }

  exists(): boolean {
    // Whether there is a selection does not hang on the chart, so the sections are not registered
    // here.
    this.depend();
    return !!this._startCell;
  }

  hasCell(cell: Cell): boolean {
    this.dependOnCells();
    return this._cellsSet.has(cell);
  }

  spansMultipleCells(): boolean {
    this.depend();
    return !!this._startCell && !!this._endCell && this._startCell !== this._endCell;
  }

  containsEntireSection({ cells }: Section): boolean {
    // The selection is a run without gaps, so holding both outer cells means holding all between
    // them. A section without cells is never contained.
    return cells.length > 0 && this.hasCell(cells[0]!) && this.hasCell(cells.at(-1)!);
  }

  isEndBeforeStart(): boolean {
    this.depend();
    return this._endIsBeforeStart;
  }

  cells(): readonly Cell[] {
    this.dependOnCells();
    return this._cells;
  }

  firstCell(): Cell | undefined {
    this.dependOnCells();
    // First in chart order, which is the moving end when the selection was made backwards.
    return this._endIsBeforeStart ? this._endCell : this._startCell;
  }

  lastCell(): Cell | undefined {
    this.dependOnCells();
    return this._endIsBeforeStart ? this._startCell : this._endCell;
  }

  startCell(): Cell | undefined {
    this.dependOnCells();
    return this._startCell;
  }

  /** The moving end. */
  endCell(): Cell | undefined {
    this.dependOnCells();
    return this._endCell;
  }

  focusedBeat(): number | undefined {
    this.dependOnCells();
    return this.visibleBeat();
  }

  bounds(): SelectionRange | undefined {
    const [start, end] = [this.startCell(), this.endCell()];
    if (!start || !end) return undefined;
    // A beat exists only when start and end are one cell, so both places can carry the same one.
    const beat = this.visibleBeat();
    const place = ({ section, index }: Cell): SectionCellBeat =>
      beat === undefined ? [section.index, index] : [section.index, index, beat];
    return { start: place(start), end: place(end) };
  }

  normalizedBounds(): SelectionRange | undefined {
    const bounds = this.bounds();
    return bounds && this._endIsBeforeStart ? { start: bounds.end, end: bounds.start } : bounds;
  }

  selectedChords(): Chord[] {
    const start = this.startCell();
    const beat = this.visibleBeat();
    if (start?.subdividedBeats && beat !== undefined) {
      const { subdividedBeats } = start;
      // Tries the beat itself, then the one before it, then the whole cell. At beat 0 the index -1
      // finds nothing and falls through.
      return [subdividedBeats[beat]?.chord ?? subdividedBeats[beat - 1]?.chord ?? start.chord];
    }
    // Empty beats have no chord and drop out. Chords are compared as text, because equal chords
    // may be different objects, and are built again from what remains.
    const texts = this.cells().flatMap((cell) =>
      (cell.subdividedBeats ?? [cell]).flatMap(({ chord }) => chord?.toString() ?? []),
    );
    return unique(texts).map((text) => new Chord(text));
  }

  homogenousChordSelection(): boolean {
    // False for an empty selection too, which lists no chords.
    return this.selectedChords().length === 1;
  }

  setCells(
    range?: { start?: Cell; end?: Cell },
    { noCallback, forceRevalidate, focusedBeat }: SetOptions & { focusedBeat?: number } = {},
  ): void {
    const start = range?.start;
    // A range without an end is one cell. Without a start there is no end either, and the
    // selection is cleared.
    let end = start && (range.end ?? start);
    // The beat counts as well, or moving within a split cell would look like no change.
    const same = start === this._startCell && end === this._endCell && focusedBeat === this.visibleBeat();
    if (same && !forceRevalidate) return;

    if (start && end && this.constrainToOneSectionInEditMode && this.song.editMode()) {
      const { section } = start;
      // The start decides the section. An end in an earlier section becomes the first cell here,
      // one in a later section the last.
      if (end.section !== section) end = section.cells.at(end.section.index < section.index ? 0 : -1);
    }
    this._startCell = start;
    this._endCell = end;
    // A split cell focused without a beat gets its first. With three beats, a beat of 5 becomes 2.
    this._focusedBeat =
      start && start === end && start.split ? bounded(focusedBeat ?? 0, 0, start.beatCount - 1) : undefined;
    this._endIsBeforeStart = !!start && !!end && isBefore(end, start);
    // Needs both cells and the direction stored above, as collectCells reads them from the fields.
    this._cells = this.collectCells();
    this._cellsSet = new Set(this._cells);
    // Listeners run when every field already agrees with the new selection.
    if (!noCallback) this.emit("set", this);
    this.dependency.changed();
  }

  setToSingleCell(cell?: Cell, focusedBeat?: number): void {
    this.setCells(cell && { start: cell, end: cell }, { focusedBeat });
  }

  extendToCell(cell?: Cell, { noCallback }: Pick<SetOptions, "noCallback"> = {}): void {
    // The start stays where it is, so the selection can shrink or turn round. With nothing
    // selected there is no start, and it stays empty.
    if (cell) this.setCells({ start: this._startCell, end: cell }, { noCallback });
  }

  /** To the cells nearest to these places, without a "set" event. */
  setToBounds({ start = [0, 0], end = [0, 0] }: Partial<SelectionRange>): void {
    this.setCells(
      { start: cellAtPlace(this.song, start), end: cellAtPlace(this.song, end) },
      { noCallback: true },
    );
  }

  reset(options?: SetOptions): void {
    this.setCells(undefined, options);
  }

  /** For after the selected cells or their neighbours have changed. */
  revalidate(): void {
    if (this._startCell && this._endCell)
      this.setCells({ start: this._startCell, end: this._endCell }, { forceRevalidate: true });
  }

  move(steps: number): void {
    this.moveFrom(this.endCell(), steps);
  }

  moveFromFirst(steps: number): void {
    this.moveFrom(this.firstCell(), steps);
  }

  moveLines(lines: number): void {
    const end = this.endCell();
    // Leaves one selected cell, however many there were, counted from the moving end.
    if (end) this.setToSingleCell(this.cellLinesAway(end, lines));
  }

  moveToEndOfLine(direction: -1 | 1): void {
    const end = this.endCell();
    if (end) this.setToSingleCell(this.cellAtEndOfLine(end, direction));
  }

  extendByLines(lines: number): void {
    const end = this.endCell();
    if (end) this.extendToCell(this.cellLinesAway(end, lines, { constrainToSection: true }));
  }

  extendToEndOfLine(direction: -1 | 1): void {
    const end = this.endCell();
    // The line is the cell's own, so this cannot leave the section and needs no constraint.
    if (end) this.extendToCell(this.cellAtEndOfLine(end, direction));
  }

  extendBy(steps: number): void {
    const end = this.endCell();
    if (!end) return;
    // Skipping beats makes each step a whole cell, even from within a split one.
    const { cell } = this.translateAcross(end, steps, { skipBeats: true, constrainToSection: true });
    this.extendToCell(cell);
  }

  /** The whole sections first, the whole song when that is selected already. */
  selectAll(): void {
    const { sections } = this.song;
    const [start, end] = [this.startCell(), this.endCell()];
    // After a first call the start's section is selected whole, so a second call takes the song. A
    // section of one cell leads to the song at once, as does an empty selection.
    const wholeSong = !start || !end || this.containsEntireSection(start.section);
    const first = wholeSong ? sections[0] : start.section;
    const last = wholeSong ? sections.at(-1) : end.section;
    this.setCells({ start: first?.cells[0], end: last?.cells.at(-1) });
  }

  /** The place so many steps from a cell, through the beats of split cells. Selects nothing. */
  translateAcross(
    from: Cell,
    steps: number,
    { skipBeats = false, constrainToSection = false } = {},
  ): { cell: Cell; beat: number | undefined } {
    const direction = Math.sign(steps);
    let cell = from;
    let beat = this.visibleBeat();
    for (let step = 0; step < Math.abs(steps); step++) {
      // Without a beat this is NaN, which fails both comparisons below, so the step leaves the
      // cell.
      const nextBeat = (beat ?? NaN) + direction;
      if (cell.split && !skipBeats && nextBeat >= 0 && nextBeat < cell.beatCount) {
        beat = nextBeat;
        continue;
      }
      const section = this.song.sections[cell.section.index + direction];
      // The neighbour in the section comes first, then the nearest cell of the next section in
      // that direction. Where neither exists the cell stays, so too many steps end at the edge.
      cell =
        (direction > 0 ? cell.next : cell.prev) ??
        (constrainToSection ? undefined : section?.cells.at(direction > 0 ? 0 : -1)) ??
        cell;
      // Going forwards enters a split cell at its first beat, going backwards at its last: beat 2
      // of three.
      beat = cell.split ? (direction > 0 ? 0 : cell.beatCount - 1) : undefined;
    }
    return { cell, beat };
  }

  collectCells(): Cell[] {
    const [first, last] = this._endIsBeforeStart
      ? [this._endCell, this._startCell]
      : [this._startCell, this._endCell];
    if (!first || !last) return [];
    const cells: Cell[] = [];
    // From cell 8 of a ten-cell section to cell 0 of the next, this takes slice(8, 10) and then
    // slice(0, 1), three cells. Sections in between are taken whole.
    for (const section of this.song.sections.slice(first.section.index, last.section.index + 1)) {
      const from = section === first.section ? first.index : 0;
      const to = section === last.section ? last.index + 1 : section.cells.length;
      cells.push(...section.cells.slice(from, to));
    }
    return cells;
  }

  /** An edit since may have joined the cell, or shortened it. */
  private visibleBeat(): number | undefined {
    const cell = this._startCell;
    // A stored beat 2 reads as 1 once the cell has two beats, and as none once it is no longer
    // split.
    return this._focusedBeat !== undefined && cell?.split
      ? Math.min(this._focusedBeat, cell.beatCount - 1)
      : undefined;
  }

  /** Cells are also read anew after every change of the chart. */
  private dependOnCells(): void {
    this.depend();
    this.song.sections.reactive();
  }

  private moveFrom(from: Cell | undefined, steps: number): void {
    if (!from) return;
    const { cell, beat } = this.translateAcross(from, steps);
    this.setToSingleCell(cell, beat);
  }

  private cellLinesAway(cell: Cell, lines: number, options?: { constrainToSection: boolean }): Cell {
    // The column is that of the cell reached last, so passing through a short line loses the
    // column the movement began in.
    const { lineNumber, column } = cell.layout;
    return cellOnLine(this.song, cell.section.index, lineNumber + lines, column, options);
  }

  private cellAtEndOfLine(cell: Cell, direction: -1 | 1): Cell {
    // The search takes the last cell at or left of the column, so Infinity finds the end of the
    // line.
    const column = direction === -1 ? 0 : Infinity;
    return cellOnLine(this.song, cell.section.index, cell.layout.lineNumber, column);
  }
}

function isBefore(a: Cell, b: Cell): boolean {
  // An index counts only within its section, so cells of different sections are compared by
  // section. A cell is not before itself.
  return a.section === b.section ? a.index < b.index : a.section.index < b.section.index;
}
