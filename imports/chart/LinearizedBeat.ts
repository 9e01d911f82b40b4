import type { PlayerInstruction } from "../../types/PlayerInstruction";
import type { CellEffect } from "../../types/SerializedSong";
import type { Chord } from "../music/Chord";
import type { LinearizedCell } from "./LinearizedCell";
import type { LinearizedMeasure } from "./LinearizedMeasure";

/** One tick of the band. */
export class LinearizedBeat {
  readonly measure: LinearizedMeasure;
  /** The chord that sounds, in the heard key. */
  readonly chord: Chord;
  readonly effect: CellEffect | undefined;
  /** Counted from the start of the bar: a measure that begins in mid-bar does not begin at 0. */
  readonly beatInMeasure: number;

  /** Neighbours among the beats in play, across cells and measures. */
  prev: LinearizedBeat | undefined;
  next: LinearizedBeat | undefined;
  chordChanged = false;
  /** Another root, however it is spelled. */
  chordRootChanged = false;

  /** By instrument id. The band fills both and empties them before it plans anew. */
  playerInstructions: Record<string, PlayerInstruction[]> = {};
  plans: Record<string, object> = {};

  constructor(
    readonly cell: LinearizedCell,
    readonly beatInCell: number,
  ) {
    const chartCell = cell.originalCell;
    this.measure = cell.measure;
    this.chord = chartCell.chordHeardOnBeat(beatInCell);
    this.effect = (chartCell.subdividedBeats?.[beatInCell] ?? chartCell).effect;
    this.beatInMeasure = chartCell.layout.barPos * chartCell.beatCount + beatInCell;
  }

  get rest(): boolean {
    return this.effect === "rest";
  }

  get stop(): boolean {
    return this.effect === "stop";
  }

  get diamond(): boolean {
    return this.effect === "diamond";
  }
}
