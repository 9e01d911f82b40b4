import type { ChartPosition } from "../../types/ChartPosition";
import type { LinearizedBeat } from "../chart/LinearizedBeat";
import type { LinearizedCell } from "../chart/LinearizedCell";
import type { LinearizedMeasure } from "../chart/LinearizedMeasure";
import type { Song } from "../chart/Song";

/** A beat of a linearised song in one round. The lookups of `LinearizedSong` make them. */
export class PlayerPosition {
  readonly song: Song;
  readonly beat: LinearizedBeat;
  readonly cell: LinearizedCell;
  readonly measure: LinearizedMeasure;
  readonly beatInMeasure: number;
  /** How often the whole song has been played before; absent when whoever asked left it open. */
  round: number | undefined;
  readonly position: Omit<ChartPosition, "song" | "round"> & { round?: number };

  constructor({ song, round, beat }: { song: Song; round?: number; beat: LinearizedBeat }) {
    this.song = song;
    this.beat = beat;
    this.cell = beat.cell;
    this.measure = beat.measure;
    this.beatInMeasure = beat.beatInMeasure;
    const { section, rep } = beat.measure.position;
    this.position = { section, rep, cell: beat.cell.layout.cellIndex, beat: beat.beatInCell };
    if (typeof round === "number") this.setRound(round);
  }

  setRound(round: number): void {
    this.round = round;
    this.position.round = round;
  }

  toChartPosition(): ChartPosition {
    return { song: this.song.index(), round: this.round ?? 0, ...this.position };
  }
}
