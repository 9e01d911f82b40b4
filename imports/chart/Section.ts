import type { SectionType, SerializedSection } from "../../types/SerializedSong";
import { quickRandomId } from "../lib/ids";
import { bounded, toNumberOr } from "../lib/numbers";
import type { CellRecord } from "./Cell";
import { CellArray } from "./CellArray";
import type { Song } from "./Song";

export type SectionRecord = Partial<Omit<SerializedSection, "measures">> & {
  cells?: readonly CellRecord[];
  /** The stored name of the cells. */
  measures?: readonly CellRecord[];
};

/** A part of the song, played a number of times in a row. */
export class Section {
  readonly _id: string;
  index = 0;
  name: string | undefined;
  /** 1 to 8. */
  repetitions: number;
  /** Which times through the song the section is played; absent for all. */
  type: SectionType | undefined;
  readonly cells: CellArray;
  /** In bars, one for each line once it is laid out. */
  lineLengths: number[];
  /** Nothing here reads it; old songs keep it. */
  private readonly outroEarly: number | undefined;

  constructor(
    readonly song: Song,
    record: SectionRecord = {},
  ) {
    this._id = record._id || quickRandomId();
    this.name = record.name || undefined;
    this.type = record.type || undefined;
    this.lineLengths = [...(record.lineLengths ?? [])];
    this.repetitions = record.repetitions || 1;
    this.outroEarly = record.outroEarly;
    this.cells = new CellArray(this, record.cells ?? record.measures ?? []);
  }

  static blank(song: Song): Section {
    const key = song.key();
    if (!key) throw new Error("key for new section");
    return new Section(song, { cells: [{ chord: key }] });
  }

  setName(name?: string): void {
    this.edit(() => (this.name = name?.trim()));
  }

  setReps(repetitions: number | string): void {
    this.edit(() => (this.repetitions = bounded(toNumberOr(repetitions, 1) || 1, 1, 8)));
  }

  setType(type?: SectionType | ""): void {
    this.edit(() => (this.type = type || undefined));
  }

  serialize({ preserveIds = false } = {}): SerializedSection {
    const record: SerializedSection = {
      repetitions: this.repetitions,
      measures: this.cells.serialize({ preserveIds }),
      lineLengths: [...this.lineLengths],
    };
    if (preserveIds) record._id = this._id;
    if (this.name) record.name = this.name;
    if (this.type) record.type = this.type;
    if (this.outroEarly) record.outroEarly = this.outroEarly;
    return record;
  }

  private edit(change: () => void): void {
    this.song.history.takeSnapshot();
    change();
    this.song.processChanges();
  }
}
