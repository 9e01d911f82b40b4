import type { CellEffect } from "../../types/SerializedSong";
import type { Chord } from "../music/Chord";
import type { Cell } from "./Cell";
import type { CellLayout } from "./CellLayout";
import { LinearizedBeat } from "./LinearizedBeat";
import type { LinearizedMeasure } from "./LinearizedMeasure";

/** A cell of the chart in one repetition of its section. */
export class LinearizedCell {
  readonly beats: LinearizedBeat[] = [];
  /** Neighbours among the cells in play, across measures. */
  prev: LinearizedCell | undefined;
  next: LinearizedCell | undefined;
  /** By instrument id. The band fills it and empties it before it plans anew. */
  plans: Record<string, object> = {};

  constructor(
    readonly measure: LinearizedMeasure,
    readonly originalCell: Cell,
  ) {
    for (let beat = 0; beat < originalCell.beatCount; beat++) this.beats.push(new LinearizedBeat(this, beat));
  }

  get chordHeard(): Chord {
    return this.originalCell.chordHeard;
  }

  get chordShown(): Chord {
    return this.originalCell.chordShown;
  }

  get effect(): CellEffect | undefined {
    return this.originalCell.effect;
  }

  get split(): boolean {
    return this.originalCell.split;
  }

  /** How many cells follow in the section. */
  get negativeIndex(): number {
    return this.originalCell.negativeIndex;
  }

  get layout(): CellLayout {
    return this.originalCell.layout;
  }

  /** The chart shows the chord of the cell before once more. */
  get repeated(): boolean {
    return this.originalCell.repeated;
  }
}
