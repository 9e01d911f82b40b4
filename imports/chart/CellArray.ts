import type { SerializedCell } from "../../types/SerializedSong";
import { makeLinkedListInPlace } from "../lib/lists";
import type { Cell, CellRecord } from "./Cell";
import type { CellLayout } from "./CellLayout";
import { cellsFromRecords } from "./cellsFromRecords";
import type { Section } from "./Section";

/** The cells of one section, and everything that follows from their order. */
export class CellArray extends Array<Cell> {
  /** What `splice`, `map` and `filter` return is a plain list. */
  static override get [Symbol.species](): ArrayConstructor {
    return Array;
  }

  readonly section: Section;

  constructor(section: Section, records: readonly CellRecord[]) {
    super();
    this.section = section;
    this.push(...cellsFromRecords(records, section.song.key()));
  }

  serialize({ preserveIds = false } = {}): SerializedCell[] {
    return Array.from(this, (cell) => cell.serialize({ preserveIds }));
  }

  /** Derives all that the chart, the editor and the band read of the cells, always from scratch. */
  updateMeta(): void {
    for (const cell of this) cell.section = this.section;
    this.setLinkedPrevAndNext();
    this.setIndexProperties();
    this.updateChordMeta();
    this.updateChordVolta();
    this.updateTimeSignatures();
    this.recalculateBarLayout();
    this.recalculateLineWrapping();
  }

  private setLinkedPrevAndNext(): void {
    makeLinkedListInPlace(this);
  }

  private setIndexProperties(): void {
    this.forEach((cell, index) => {
      cell.index = index;
      cell.negativeIndex = this.length - 1 - index;
      cell.layout = { sectionIndex: this.section.index, cellIndex: index } as CellLayout;
    });
  }

  private updateChordMeta(): void {
    const { song } = this.section;
    const [keyCharted, keyHeard, keyShown] = [song.key(), song.keyHeard(), song.keyShown()];
    if (!keyCharted || !keyHeard || !keyShown) throw new Error("updateChordMeta with null key");
    for (const cell of this) {
      cell.updateChordHeardAndShown({ keyCharted, keyHeard, keyShown });
      cell.updateRepeated();
    }
  }

  /** An ending number counts where it first stands, and only if the section has that many repetitions. */
  private updateChordVolta(): void {
    const { repetitions } = this.section;
    const used = new Set<number>();
    for (const cell of this) {
      const kept = cell.volta?.filter((rep) => repetitions > 1 && rep <= repetitions && !used.has(rep));
      cell.volta = kept?.length ? kept : undefined;
      kept?.forEach((rep) => used.add(rep));
      cell.updateRepConstraint();
    }
  }

  /** Every section begins in the song's time signature. A mark that changes nothing goes. */
  private updateTimeSignatures(): void {
    let current = this.section.song.timeSignature();
    for (const cell of this) {
      if (cell.timeSig === current) cell.timeSig = undefined;
      cell.effectiveChangeToTimeSignature = cell.timeSig;
      current = cell.effectiveTimeSignature = cell.timeSig ?? current;
    }
  }

  private recalculateBarLayout(): void {
    const cellsPerBar = this.section.song.cellsPerBar();
    for (const { layout, prev, next, half } of this) {
      const startsBar = !prev || !!prev.layout.barEnd;
      layout.barIndex = (prev?.layout.barIndex ?? -1) + (startsBar ? 1 : 0);
      layout.barPos = startsBar ? 0 : prev.layout.barPos + 1;
      if (startsBar) layout.barStart = true;
      if (layout.barPos === cellsPerBar - 1 || half || next?.half || next?.effectiveChangeToTimeSignature)
        layout.barEnd = true;
    }
  }

  private recalculateLineWrapping(): void {
    // A new length moves the bars of its own line too, which had been placed by the old one.
    if (this.placeBarsOnLines()) this.placeBarsOnLines();
    for (const { layout, next } of this) {
      if (layout.column === 0) layout.lineStart = true;
      if (next ? next.layout.column === 0 : layout.barEnd) layout.lineEnd = true;
    }
  }

  /** Tells whether a cell had a new length for its line. */
  private placeBarsOnLines(): boolean {
    const { section } = this;
    const cellsPerBar = section.song.cellsPerBar();
    const defaultLength = Math.ceil(8 / cellsPerBar);
    const barsOnLine = (line: number) => section.lineLengths[line] || defaultLength;
    let overridden = false;
    let line = 0;
    let column = 0;
    for (const bar of this.bars()) {
      if (column + bar.length > barsOnLine(line) * cellsPerBar) {
        line++;
        column = 0;
      }
      for (const cell of bar) {
        if (cell.lineLengthOverride !== undefined) {
          section.lineLengths[line] = cell.lineLengthOverride;
          cell.lineLengthOverride = undefined;
          overridden = true;
        }
        cell.layout.lineNumber = line;
        cell.layout.column = column++;
      }
    }
    section.lineLengths = Array.from({ length: line + 1 }, (_, index) => barsOnLine(index));
    return overridden;
  }

  private bars(): Cell[][] {
    const bars: Cell[][] = [];
    for (const cell of this) {
      if (cell.layout.barStart) bars.push([]);
      bars.at(-1)!.push(cell);
    }
    return bars;
  }
}
