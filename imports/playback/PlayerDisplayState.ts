/*
 * Mirrors the state of playback in reactive values for display. `replaceState` takes over a whole
 * snapshot and wraps its places in new `ReactiveChartPosition` objects, while `setRound` and
 * `setBeat` change one field inside the current object. A reader can therefore depend on the place
 * as a whole or on a single field of it, such as the beat.
 */
import { ReactiveValue } from "../../platform/reactive";
import type { ChartPosition } from "../../types/ChartPosition";
import type { CountInState, PlayerStateInfo } from "../../types/PlayerStateInfo";

/** A place in the chart whose fields can be read and changed one by one. Every beat brings a new one. */
export class ReactiveChartPosition {
  private readonly _song = new ReactiveValue<number | undefined>(undefined);
  private readonly _round = new ReactiveValue<number | undefined>(undefined);
  private readonly _section = new ReactiveValue<number | undefined>(undefined);
  private readonly _rep = new ReactiveValue<number | undefined>(undefined);
  private readonly _cell = new ReactiveValue<number | undefined>(undefined);
  private readonly _beat = new ReactiveValue<number | undefined>(undefined);

  constructor(position: Partial<ChartPosition>) {
    this.set(position);
  }

  song = () => this._song.get();
  round = () => this._round.get();
  section = () => this._section.get();
  rep = () => this._rep.get();
  cell = () => this._cell.get();
  beat = () => this._beat.get();

  /**
   * Song and round survive when their keys are absent, but the other four fields are always
   * overwritten. With song 0 and round 3 held, `set({ section: 1, beat: 2 })` keeps both, and
   * clears rep and cell.
   */
  set(position: Partial<ChartPosition>): void {
    // `in` tests for the key and not the value, so an explicit `song: undefined` does clear the
    // song.
    if ("song" in position) this._song.set(position.song);
    if ("round" in position) this._round.set(position.round);
    this._section.set(position.section);
    this._rep.set(position.rep);
    this._cell.set(position.cell);
    this._beat.set(position.beat);
  }

  setRound(round: number): void {
    this._round.set(round);
  }

  setBeat(beat: number): void {
    this._beat.set(beat);
  }

  toChartPosition(): ChartPosition {
    // The cast hides that fields never given are still undefined here.
    return {
      song: this.song(),
      round: this.round(),
      section: this.section(),
      rep: this.rep(),
      cell: this.cell(),
      beat: this.beat(),
    } as ChartPosition;
  }
}

/** What is heard now, for the interface. */
export class PlayerDisplayState {
  private readonly _playing = new ReactiveValue(false);
  private readonly _footOut = new ReactiveValue(false);
  private readonly _countIn = new ReactiveValue<CountInState | undefined>(undefined);
  private readonly _startingPosition = new ReactiveValue<ReactiveChartPosition | undefined>(undefined);
  private readonly _position = new ReactiveValue<ReactiveChartPosition | undefined>(undefined);

  replaceState({ countIn, playing, footOut, startingPosition, position }: PlayerStateInfo): void {
    this._countIn.set(countIn);
    this._playing.set(playing);
    this._footOut.set(footOut ?? false);
    this.setStartingPosition(startingPosition);
    this.setPosition(position);
  }

  /**
   * Gives plain values instead of reactive objects. A computation that calls this depends on every
   * field, and so runs again on any change.
   */
  get() {
    return {
      playing: this.playing(),
      footOut: this.footOut(),
      countIn: this.countIn(),
      position: this.position()?.toChartPosition(),
      startingPosition: this.startingPosition()?.toChartPosition(),
    };
  }

  playing(): boolean {
    return this._playing.get();
  }

  setPlaying(playing: boolean): void {
    this._playing.set(playing);
  }

  footOut(): boolean {
    return this._footOut.get();
  }

  setFootOut(footOut: boolean): void {
    this._footOut.set(footOut);
  }

  countIn(): CountInState | undefined {
    return this._countIn.get();
  }

  startingPosition(): ReactiveChartPosition | undefined {
    return this._startingPosition.get();
  }

  setStartingPosition(position?: ChartPosition): void {
    // Replaces the object instead of changing it, so whoever keeps the former one no longer sees
    // changes made through this class. Undefined clears the place.
    this._startingPosition.set(position && new ReactiveChartPosition(position));
  }

  position(): ReactiveChartPosition | undefined {
    return this._position.get();
  }

  setPosition(position?: ChartPosition): void {
    this._position.set(position && new ReactiveChartPosition(position));
  }

  setRound(round: number): void {
    // A pending start takes precedence over the place being played, as in `PlayerState.position`.
    // With neither, nothing happens.
    (this.startingPosition() ?? this.position())?.setRound(round);
  }

  setBeat(beat: number): void {
    (this.startingPosition() ?? this.position())?.setBeat(beat);
  }
}
