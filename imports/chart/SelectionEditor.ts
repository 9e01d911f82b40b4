/*
 * Turns commands on the selected cells into changes of the chart, from chords, effects and meters
 * to copies, deletions, section breaks and pasting. Simple edits run through `edit`, which takes
 * the snapshot, applies the change and has the song process it. Edits that add cells call
 * `beginStructureEdit` instead, splice the cell or section lists themselves and then set the
 * selection. Chord edits go to whole cells or to a single beat, as `targets` decides. Copied and
 * moved cells pass through serialized records, so that new cells are put in.
 */
import { ReactiveValue } from "../../platform/reactive";
import { TimerGroup } from "../../platform/timing";
import type { CellEffect, SerializedCell } from "../../types/SerializedSong";
import type { SectionCellBeat } from "../../types/SelectionRange";
import type { TimeSignature } from "../../types/TimeSignature";
import { unique } from "../lib/lists";
import { bounded, toNumberOr } from "../lib/numbers";
import { Chord } from "../music/Chord";
import { chordTogglePairs } from "../music/chordTogglePairs";
import type { ChordToggle } from "../music/chordTogglePairs";
import type { Cell } from "./Cell";
import type { CellBeat } from "./CellBeat";
import { cellsFromRecords } from "./cellsFromRecords";
import { chartClipboard } from "./chartClipboard";
import { chartServices } from "./ChartServices";
import { Section } from "./Section";
import { sectionRemovalInProgress } from "./sectionRemovalInProgress";
import type { Song } from "./Song";
import type { SongSelection } from "./SongSelection";

type Accidental = "sharp" | "flat" | "bassSharp" | "bassFlat";

/**
 * The first entry stands for no effect. From stop, at 2, the next is 3, diamond; from diamond, 4 %
 * 4 gives 0, no effect again.
 */
const effectCycle: readonly (CellEffect | undefined)[] = [undefined, "rest", "stop", "diamond"];
const sectionAnimationMilliseconds = 500;

/** Every edit of a chart's content. Each works on the selected cells and is one step of undo. */
export class SelectionEditor {
  readonly song: Song;
  /**
   * Starts from what the clipboard holds when the editor is made and turns true on `setClipboard`.
   * `paste` doesn't rely on it but reads the clipboard again.
   */
  private readonly _canPaste: ReactiveValue<boolean>;
  private readonly sectionAnimation = new TimerGroup();

  constructor(readonly selection: SongSelection) {
    this.song = selection.song;
    this._canPaste = new ReactiveValue(this.getClipboard().length > 0);
  }

  /**
   * Arrow functions in fields keep `this` when one is passed on by itself, say as a click handler.
   */
  readonly toggleSharp = () => this.setAccidental("sharp");
  readonly toggleFlat = () => this.setAccidental("flat");
  readonly toggleBassNoteSharp = () => this.setAccidental("bassSharp");
  readonly toggleBassNoteFlat = () => this.setAccidental("bassFlat");
  readonly toggleMinor = () => this.toggleChordAttribute("minor");
  readonly toggleSeven = () => this.toggleChordAttribute("seven");
  readonly toggleSix = () => this.toggleChordAttribute("six");
  readonly toggleFive = () => this.toggleChordAttribute("five");
  readonly toggleNine = () => this.toggleChordAttribute("nine");
  readonly toggleSus2 = () => this.toggleChordAttribute("sus2");
  readonly toggleSus4 = () => this.toggleChordAttribute("sus4");
  readonly toggleDiminished = () => this.toggleChordAttribute("diminished");
  readonly toggleHalfDiminished = () => this.toggleChordAttribute("halfDiminished");
  readonly toggleSuspended = () => this.toggleChordAttribute("suspended");
  readonly toggleAugmented = () => this.toggleChordAttribute("augmented");
  readonly toggleMaj7 = () => this.toggleChordAttribute("maj7");

  /** The chord heard where the selection begins. */
  getFirstFocusedChord(): Chord | undefined {
    return this.selection.firstCell()?.chordHeardOnBeat(this.selection.focusedBeat() ?? 0);
  }

  setChord(chord: Chord | string): void {
    chartServices().recordMilestone("CHORD_SET");
    this.setTargetChords(typeof chord === "string" ? new Chord(chord) : chord);
  }

  setChordType(type: string): void {
    chartServices().recordMilestone("CHORD_SET");
    this.rewriteChords((chord) => chord.withNewType(type));
  }

  /** Without a note the slash bass goes. */
  setBassNote(note?: string): void {
    this.rewriteChords((chord) => chord.withNewBassNote(note));
  }

  /** All targets follow the first chord: they lose the accidental if it has it, else they get it. */
  setAccidental(which: Accidental): void {
    // With no chord to follow, `on` is true. For F Bb it is true as well, giving F# B#; for F# Bb
    // it is false, and both lose their accidental: F B.
    const on = !this.getFirstFocusedChord()?.[which];
    this.changeChords((chord) => chord.withNewAccidental(which, on));
  }

  /** All targets follow the first chord, each by the pair of types that its own type belongs to. */
  toggleChordAttribute(attribute: ChordToggle): void {
    const first = this.getFirstFocusedChord();
    if (!first) return;
    const pairs: readonly (readonly [string, string])[] = chordTogglePairs[attribute];
    const pairOf = ({ type }: Chord) => pairs.find((pair) => pair.includes(type)) ?? pairs[0]!;
    // A pair holds the type without the attribute, then the one with it. For C Am the first chord
    // isn't minor yet, so `on` is true: C becomes Cm, and Am, already the second of its pair,
    // stays. A type in no pair is treated as if it belonged to the first one.
    const on = pairOf(first)[1] !== first.type;
    this.changeChords((chord) => chord.withNewType(pairOf(chord)[on ? 1 : 0]));
  }

  shiftSemitones(semitones: number, key: string): void {
    this.changeChords((chord) => chord.shiftRoot(semitones, key));
  }

  shiftBassNoteSemitones(semitones: number, key: string): void {
    this.changeChords((chord) => chord.shiftBassNote(semitones, key));
  }

  cycleEffect(): void {
    const first = this.selection.firstCell();
    if (first) this.setEffect(effectCycle[(effectCycle.indexOf(first.effect) + 1) % effectCycle.length]);
  }

  setEffect(effect?: CellEffect): void {
    this.editCells((cell) => (cell.effect = effect));
  }

  /**
   * All cells take the opposite of the first one, so a mixed selection becomes uniform: C D:half
   * turns into C:half D:half.
   */
  toggleHalfMeasure(): void {
    this.setHalf(!this.selection.firstCell()?.half);
  }

  setHalf(half: boolean): void {
    this.editCells((cell) => (cell.half = half));
  }

  split(): void {
    this.editCells((cell) => (cell.split = true));
    this.selection.revalidate();
  }

  unsplit(): void {
    this.editCells((cell) => (cell.split = false));
    this.selection.revalidate();
  }

  /** The bars per line that all selected lines share. */
  getLineLength(): number | undefined {
    const lengths = unique(
      this.selection.cells().map(({ section, layout }) => section.lineLengths[layout.lineNumber]),
    );
    // Undefined when the lines differ, and also when nothing is selected.
    return lengths.length === 1 ? lengths[0] : undefined;
  }

  setLineLength(bars: number | string): void {
    // `NaN` marks text that isn't a number. It returns before `edit`, so no undo step is left
    // behind.
    const number = toNumberOr(bars, NaN);
    if (Number.isNaN(number)) return;
    const length = bounded(number, 1, this.song.timeSignature() === "9/8" ? 4 : 6);
    this.editCells((cell) => cell.setLengthOfLine(length));
  }

  addVolta(repetition: number): void {
    this.edit(() => {
      // Dropped first in the whole section, so that the ending moves and isn't doubled: with E
      // selected, C [2] D E becomes C D [2] E.
      this.dropVolta(repetition);
      this.selection.firstCell()?.addVolta(repetition);
    });
  }

  removeVolta(repetition: number): void {
    this.edit(() => this.dropVolta(repetition));
  }

  /** The cells behind the selection keep the time signature they have. */
  setTimeSignature(timeSignature: TimeSignature): void {
    this.edit(() => {
      const following = this.selection.lastCell()?.next;
      // Has to come before the selected cells change, or the cell behind would take on their new
      // meter. When D of C D E in 4/4 gets 3/4, E is given 4/4.
      if (following) following.timeSig = following.effectiveTimeSignature;
      for (const cell of this.selection.cells()) cell.timeSig = timeSignature;
    });
  }

  /** Copies go right behind the last selected cell. A single one is there to be written over. */
  duplicate(): Cell[] {
    const last = this.selection.lastCell();
    if (!last) return [];
    this.beginStructureEdit();
    const copies = cellsFromRecords(this.serializeSelected());
    if (copies.length === 1) {
      const copy = copies[0]!;
      copy.implied = true;
      copy.half = false;
      // The copy of a split cell takes the key's chord: in C, (D E F) is followed by C.
      if (copy.split) copy.chord = new Chord(this.song.key()!);
    }
    last.section.cells.splice(last.index + 1, 0, ...copies);
    // Announced, the new focus would take the copy's mark away at once.
    this.song.processChanges(() =>
      this.selection.setCells({ start: copies[0], end: copies.at(-1) }, { noCallback: true }),
    );
    chartServices().recordMilestone("ADD_REMOVE_CELL_2024");
    return copies;
  }

  /** The focus goes to the cell before, or with `focusForward` to the cell after. */
  delete({ focusForward = false } = {}): void {
    // Taken before the cells go, since the place can't be worked out once they have left their
    // sections.
    const start = this.selection.normalizedBounds()?.start;
    if (!start) return;
    const { sections } = this.song;
    this.song.history.takeSnapshot();
    for (const { cells } of sections) {
      const kept = cells.filter((cell) => !this.selection.hasCell(cell));
      // A lone section is refilled and so keeps its name and repetitions; with several, an empty
      // one is taken out below.
      if (kept.length === 0 && sections.length === 1) kept.push(...Section.blank(this.song).cells);
      cells.splice(0, cells.length, ...kept);
    }
    sections.removeEmptySections();
    const [section, cell] = start;
    // With D E selected in C D E F the start is cell 1: the focus goes to 0, C, or forward to 1,
    // where F is now. At cell 0 this gives -1, which `setToBounds` has to turn into a cell that
    // exists.
    const place: SectionCellBeat = [section, focusForward ? cell : cell - 1];
    this.song.processChanges(() => this.selection.setToBounds({ start: place, end: place }));
    chartServices().recordMilestone("ADD_REMOVE_CELL_2024");
  }

  /** Splits the section at the focus. At its first or last cell, a blank section comes before or behind it. */
  insertSectionBreak(): void {
    const cell = this.selection.firstCell();
    if (!cell) return;
    const { section } = cell;
    this.beginStructureEdit();
    const added = Section.blank(this.song);
    if (cell.prev && cell.next) {
      // At a bar's first cell the break goes before it, otherwise behind it. With D E F G in bars
      // of two, the new section begins at F whether E or F is selected.
      const firstMoved = cell.layout.barStart ? cell : cell.next;
      // The new section would begin in the song's time signature.
      firstMoved.timeSig = firstMoved.effectiveTimeSignature;
      const moved = section.cells.splice(firstMoved.index).map((one) => one.serialize());
      // The moved cells are built anew for their section and replace its one blank cell. Their
      // time signature has to be set before they are serialized, or it wouldn't go along.
      added.cells.splice(0, 1, ...cellsFromRecords(moved));
    }
    if (!cell.prev) this.animateSections();
    this.song.sections.splice(section.index + (cell.prev ? 1 : 0), 0, added);
    this.song.processChanges();
    this.selection.setToSingleCell(added.cells[0]);
  }

  getClipboard(): SerializedCell[] {
    return chartClipboard.read();
  }

  setClipboard(cells: SerializedCell[]): void {
    chartClipboard.write(cells);
    this._canPaste.set(true);
  }

  copy(): void {
    this.song.sections.removeImpliedFlags();
    this.setClipboard(this.serializeSelected());
  }

  cut(): void {
    // Takes no snapshot, so cutting is one step of undo, the one that `delete` takes.
    this.copy();
    this.delete();
  }

  canPaste(): boolean {
    return this._canPaste.get();
  }

  /** Behind the selection, or before a cell that begins a longer bar. A section's only cell gives way. */
  paste(): Cell[] {
    const pasted = cellsFromRecords(this.getClipboard());
    const last = this.selection.lastCell();
    if (pasted.length === 0 || !last) return [];
    const { section, index, layout } = last;
    const givesWay = section.cells.length === 1;
    // With C of C D selected and Am G pasted, C begins the bar but doesn't end it, so the two go
    // before it: Am G C D. With D selected, or with a single cell pasted, they go behind.
    const goesBehind = !layout.barStart || layout.barEnd || pasted.length === 1;
    return this.putCells(pasted, section, givesWay || !goesBehind ? index : index + 1, givesWay ? 1 : 0);
  }

  pasteInPlace(): Cell[] {
    const pasted = cellsFromRecords(this.getClipboard());
    const first = this.selection.firstCell();
    if (pasted.length === 0 || !first) return [];
    return this.putCells(pasted, first.section, first.index, this.selection.cells().length);
  }

  /** The value of a property that all selected cells share, else the list of values. */
  getMeasureProperty<Name extends keyof Cell>(name: Name): Cell[Name] | Cell[Name][] | undefined {
    const values = unique(this.selection.cells().map((cell) => cell[name]));
    return values.length > 1 ? values : values[0];
  }

  private putCells(pasted: Cell[], section: Section, index: number, replaced: number): Cell[] {
    this.beginStructureEdit();
    section.cells.splice(index, replaced, ...pasted);
    this.song.processChanges();
    this.selection.setCells({ start: pasted[0], end: pasted.at(-1) });
    return pasted;
  }

  /** Several cells are written as a whole, a single split cell in its focused beat. */
  private targets(): readonly (Cell | CellBeat)[] {
    const { selection } = this;
    if (selection.spansMultipleCells()) return selection.cells();
    const cell = selection.startCell();
    if (!cell) return [];
    // Falls back on the whole cell when it isn't split. Without a focused beat the first one is
    // meant.
    return [cell.subdividedBeats?.[selection.focusedBeat() ?? 0] ?? cell];
  }

  private edit(change: () => void): void {
    // Has to come before the change, or undo would return to the chart as changed. An edit run
    // inside another would take a second snapshot.
    this.song.history.takeSnapshot();
    change();
    this.song.processChanges();
  }

  private editCells(change: (cell: Cell) => void): void {
    this.edit(() => this.selection.cells().forEach(change));
  }

  private changeChords(change: (chord: Chord) => Chord): void {
    this.edit(() => {
      for (const target of this.targets()) if (target.chord) target.chord = change(target.chord);
    });
  }

  /** As `changeChords`, but an empty beat takes the chord that sounds on it. */
  private rewriteChords(change: (chord: Chord) => Chord): void {
    const heard = this.getFirstFocusedChord();
    // With m7 on the second beat of (D . .), the D still sounding there gives (D Dm7 .). Several
    // cells each change their own chord.
    if (this.selection.spansMultipleCells() || !heard) this.changeChords(change);
    else this.setTargetChords(change(heard));
  }

  private setTargetChords(chord: Chord): void {
    this.edit(() => {
      for (const target of this.targets()) target.chord = chord;
    });
  }

  private dropVolta(repetition: number): void {
    // Covers whole sections, so an ending goes even if its own cell isn't selected. The set visits
    // a section once, however many of its cells are selected.
    const sections = new Set(this.selection.cells().map(({ section }) => section));
    for (const { cells } of sections) for (const cell of cells) cell.removeVolta(repetition);
  }

  private beginStructureEdit(): void {
    this.song.history.takeSnapshot();
    this.song.sections.removeImpliedFlags();
  }

  private serializeSelected(): SerializedCell[] {
    return this.selection.cells().map((cell) => cell.serialize());
  }

  private animateSections(): void {
    sectionRemovalInProgress.set(true);
    // A second break within 500 ms begins the time anew; otherwise the earlier timer would set the
    // flag back too soon.
    this.sectionAnimation.clear();
    this.sectionAnimation.schedule(() => sectionRemovalInProgress.set(false), sectionAnimationMilliseconds);
  }
}
