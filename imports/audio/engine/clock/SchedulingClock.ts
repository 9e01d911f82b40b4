import type { MakeTicker, Ticker } from "../../../../platform/audio";
import { ScheduledEvent } from "./ScheduledEvent";

export interface SchedulingClockOptions {
  /** The audio clock, in seconds. */
  timeFunction: () => number;
  /** How long before its deadline an event may run. */
  toleranceEarly: number;
  /** How long after it an event still runs. */
  toleranceLate: number;
  tickInterval: number;
  makeTicker: MakeTicker;
}

/** Runs callbacks ahead of their time on the audio clock, driven by a ticker that hidden pages don't slow. */
export class SchedulingClock {
  readonly timeFunction: () => number;
  toleranceEarly: number;
  toleranceLate: number;
  /** Takes effect at the next start. */
  tickInterval: number;
  _started = false;
  /** Sorted by the earliest time at which each may run. */
  private _events: ScheduledEvent[] = [];
  private _worker: Ticker | undefined;
  private readonly makeTicker: MakeTicker;

  constructor(options: SchedulingClockOptions) {
    this.timeFunction = options.timeFunction;
    this.toleranceEarly = options.toleranceEarly;
    this.toleranceLate = options.toleranceLate;
    this.tickInterval = options.tickInterval;
    this.makeTicker = options.makeTicker;
  }

  start(): void {
    if (this._started) return;
    this._started = true;
    this._events = [];
    this._worker = this.makeTicker(this.tickInterval * 1000, () => this._tick());
  }

  stop(): void {
    if (!this._started) return;
    this._started = false;
    this._events = [];
    this._worker?.stop();
    this._worker = undefined;
  }

  /** An event that is due at once has run before this returns. */
  setTimeout(func: (event: ScheduledEvent) => void, delay: number): ScheduledEvent {
    return new ScheduledEvent(this, func, this.timeFunction() + delay);
  }

  _tick(): void {
    if (this._events.length === 0) return;
    const now = this.timeFunction();
    while (this._events[0] && this._events[0]._earliestTime <= now) this._events.shift()!._execute();
  }

  _hasEvent(event: ScheduledEvent): boolean {
    return this._events.includes(event);
  }

  _removeEvent(event: ScheduledEvent): void {
    const index = this._events.indexOf(event);
    if (index >= 0) this._events.splice(index, 1);
  }

  _upsertEvent(event: ScheduledEvent): void {
    this._removeEvent(event);
    this._insertEvent(event);
  }

  _updateEvent(event: ScheduledEvent): void {
    if (this._hasEvent(event)) this._upsertEvent(event);
  }

  private _insertEvent(event: ScheduledEvent): void {
    const time = event._earliestTime;
    if (typeof time !== "number" || Number.isNaN(time)) throw new Error("_earliestTime is " + typeof time);
    this._events.splice(this._indexByTime(time), 0, event);
  }

  /** The first place whose event isn't earlier. */
  private _indexByTime(time: number): number {
    let [low, high] = [0, this._events.length];
    while (low < high) {
      const middle = (low + high) >> 1;
      if (this._events[middle]!._earliestTime < time) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}
