/*
 * Holds the progress of the speed-up and key-change tools while a song repeats, in reactive
 * values. The rules raise the count at each repetition, compare it with the setting and put it
 * back to 0 once the tool has acted. The starting tempo and key are kept apart from that count, so
 * reset leaves them alone.
 */
import { nonreactive, ReactiveValue } from "../../platform/reactive";

/** Repetitions of the song since the tool last acted. */
abstract class RepetitionCount {
  private readonly _currentRep = new ReactiveValue(0);

  reset(): void {
    this._currentRep.set(0);
  }

  currentRep(): number {
    return this._currentRep.get();
  }

  setCurrentRep(rep: number): void {
    this._currentRep.set(rep);
  }

  /**
   * Reads without tracking, so a computation that counts up doesn't come to depend on the value it
   * writes.
   */
  incrementCurrentRep(): void {
    this._currentRep.set(nonreactive(() => this.currentRep()) + 1);
  }
}

export class AutoSpeedupState extends RepetitionCount {
  private readonly _startingBpm = new ReactiveValue(0);

  /** The tempo that playback began with; 0 while there is none. */
  startingBpm(): number {
    return this._startingBpm.get();
  }

  /**
   * Called without an argument, it forgets the tempo, and the next start of playback can record a
   * new one.
   */
  setStartingBpm(bpm?: number): void {
    this._startingBpm.set(bpm || 0);
  }
}

export class AutoModulateState extends RepetitionCount {
  private readonly _startingKey = new ReactiveValue<string | undefined>(undefined);
  private readonly _posInSeq = new ReactiveValue(0);

  override reset(): void {
    super.reset();
    this._posInSeq.set(0);
  }

  startingKey(): string | undefined {
    return this._startingKey.get();
  }

  setStartingKey(key?: string): void {
    this._startingKey.set(key || undefined);
  }

  /** Where in the sequence of keys the song is. */
  posInSeq(): number {
    return this._posInSeq.get();
  }

  setPosInSeq(position: number): void {
    this._posInSeq.set(position);
  }
}

export interface AutoToolStates {
  autoSpeedupState: AutoSpeedupState;
  autoModulateState: AutoModulateState;
}

/**
 * Builds new objects at every call, so callers don't share counts.
 */
export function createAutoToolStates(): AutoToolStates {
  return { autoSpeedupState: new AutoSpeedupState(), autoModulateState: new AutoModulateState() };
}
