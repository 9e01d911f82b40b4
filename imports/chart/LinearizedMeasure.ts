import type { TimeSignature } from "../../types/TimeSignature";
import { Chord } from "../music/Chord";
import type { Cell } from "./Cell";
import type { LinearizedBeat } from "./LinearizedBeat";
import { LinearizedCell } from "./LinearizedCell";
import type { LinearizedSong } from "./LinearizedSong";

/** The cells of one bar that are played in one repetition of their section. */
export class LinearizedMeasure {
  readonly cells: LinearizedCell[];
  readonly beats: LinearizedBeat[];
  readonly timeSignature: TimeSignature;
  /** The heard key. */
  readonly key: string;
  readonly keyChord: Chord;
  readonly position: { section: number; rep: number; cells: number[] };

  /** Neighbours among the measures in play. */
  prev: LinearizedMeasure | undefined;
  next: LinearizedMeasure | undefined;
  timeSignatureChanged = false;
  /** First and last measure in play, on one measure each. */
  firstInRep = false;
  lastInRep = false;

  private _onlyOneChord: boolean | undefined;
  private _subdividedBeats: boolean | undefined;

  constructor(
    readonly song: LinearizedSong,
    cells: readonly Cell[],
    rep: number,
  ) {
    const first = cells[0]!;
    const { key } = first.chordHeard;
    if (!key) throw new Error(`The chord ${first.chordHeard} is played without a key`);
    this.key = key;
    this.keyChord = new Chord(key);
    this.timeSignature = first.effectiveTimeSignature;
    this.position = { section: first.layout.sectionIndex, rep, cells: cells.map((cell) => cell.index) };
    this.cells = cells.map((cell) => new LinearizedCell(this, cell));
    this.beats = this.cells.flatMap((cell) => cell.beats);
  }

  /** The last measure of the last time through everything that is loaded. */
  get endOfSong(): boolean {
    return this.song.endingMeasure === this;
  }

  get onlyOneChord(): boolean {
    return (this._onlyOneChord ??= this.beats.every((beat, index) => index === 0 || !beat.chordChanged));
  }

  /** One of the cells is split. */
  get subdividedBeats(): boolean {
    return (this._subdividedBeats ??= this.cells.some((cell) => cell.split));
  }
}
