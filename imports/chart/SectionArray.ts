/*
 * Holds a song's sections as an array and carries out the edits that add, copy, move or remove
 * whole sections. Such an edit takes a history snapshot first, changes the array in place, then
 * calls `song.processChanges` and, where needed, settles the focus. Code that has called
 * `reactive` is told through one shared dependency, which `updateMeta` triggers once everything is
 * renumbered.
 */
import { Dependency, nonreactive } from "../../platform/reactive";
import type { SerializedSection } from "../../types/SerializedSong";
import { Section } from "./Section";
import type { SectionRecord } from "./Section";
import type { Song } from "./Song";

/** The chart: its sections in order. */
export class SectionArray extends Array<Section> {
  /** What `splice`, `map` and `filter` return is a plain list. */
  static override get [Symbol.species](): ArrayConstructor {
    // The built-in methods call the species with a length, which this constructor would take for
    // the song.
    return Array;
  }

  readonly song: Song;
  private readonly dependency = new Dependency();

  constructor(song: Song) {
    super();
    this.song = song;
  }

  /** Readers run again after every change of the chart. */
  reactive(): this {
    this.dependency.depend();
    return this;
  }

  changed(): void {
    this.dependency.changed();
  }

  /**
   * The default is made before the snapshot, so a song without a key throws before anything is
   * recorded or changed.
   */
  insertBefore(index: number, section = Section.blank(this.song)): void {
    this.song.history.takeSnapshot();
    this.splice(index, 0, section);
    this.song.processChanges();
    this.song.focus.setToSingleCell(section.cells[0]);
  }

  append(section?: Section): void {
    this.insertBefore(this.length, section);
  }

  /** The copy goes to the end of the song and is played once, every time. */
  duplicate(index: number): void {
    const section = this[index];
    if (!section) return;
    // `serialize` leaves `_id` out unless asked, so the new section draws an id of its own.
    this.append(new Section(this.song, { ...section.serialize(), type: undefined, repetitions: 1 }));
  }

  delete(index: number): void {
    const { focus, history } = this.song;
    history.takeSnapshot();
    const [removed] = this.splice(index, 1);
    if (this.length === 0) this.push(Section.blank(this.song));
    this.song.processChanges(() => {
      // The next chord typed must land on a cell that is still there.
      const lost = [focus.startCell(), focus.endCell()].some((cell) => cell && cell.section === removed);
      // The section that moved up into the gap gets the focus, or the last one if the gap was at
      // the end.
      if (lost) focus.setToSingleCell((this[index] ?? this.at(-1)!).cells[0]);
      else focus.revalidate();
    });
  }

  move(index: number, direction: number): void {
    const target = direction === -1 ? index - 1 : index + 1;
    const section = this[index];
    if (!section || !this[target]) return;
    this.song.history.takeSnapshot();
    // With the section taken out first, `target` fits both ways: moving 0 down in C D E leaves D
    // E, and inserting at 1 gives D C E.
    this.splice(index, 1);
    this.splice(target, 0, section);
    this.song.processChanges();
  }

  updateMeta(): void {
    nonreactive(() => {
      this.forEach((section, index) => (section.index = index));
      for (const section of this) section.cells.updateMeta();
    });
    this.changed();
  }

  removeEmptySections(): void {
    // Backwards, so that a removal doesn't shift sections still to be looked at.
    for (let index = this.length - 1; index >= 0; index--)
      if (this[index]!.cells.length === 0) this.splice(index, 1);
    if (this.length === 0) this.append();
  }

  removeImpliedFlags(): void {
    for (const section of this) {
      for (const cell of section.cells) {
        if (!cell.implied) continue;
        cell.implied = false;
        this.changed();
      }
    }
  }

  load(records: readonly SectionRecord[]): void {
    this.length = 0;
    nonreactive(() => this.push(...records.map((record) => new Section(this.song, record))));
    this.updateMeta();
  }

  serialize({ preserveIds = false } = {}): SerializedSection[] {
    return Array.from(this, (section) => section.serialize({ preserveIds }));
  }
}
