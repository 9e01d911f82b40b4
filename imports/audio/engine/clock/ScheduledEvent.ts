import type { SchedulingClock } from "./SchedulingClock";

/** A callback for a time on the audio clock. It runs ahead of that time, so that what it plays can be handed over. */
export class ScheduledEvent {
  deadline = 0;
  toleranceEarly: number;
  toleranceLate: number;
  /** Seconds to the next deadline; absent for a one-off event. */
  repeatTime: number | undefined;
  _cleared = false;

  constructor(
    readonly clock: SchedulingClock,
    readonly func: (event: ScheduledEvent) => void,
    deadline: number,
  ) {
    this.toleranceEarly = clock.toleranceEarly;
    this.toleranceLate = clock.toleranceLate;
    this.schedule(deadline);
  }

  get _earliestTime(): number {
    return this.deadline - this.toleranceEarly;
  }

  get _latestTime(): number {
    return this.deadline + this.toleranceLate;
  }

  /** Arms it for a deadline. If that is due, it runs inside this call. */
  schedule(deadline: number): this {
    this._cleared = false;
    this.deadline = deadline;
    if (this.clock.timeFunction() >= this._earliestTime) this._execute();
    else this.clock._upsertEvent(this);
    return this;
  }

  clear(): this {
    this.clock._removeEvent(this);
    this._cleared = true;
    return this;
  }

  repeat(interval: number): this {
    if (interval === 0) throw new Error("delay cannot be 0");
    this.repeatTime = interval;
    if (!this.clock._hasEvent(this) && !this._cleared) this.schedule(this.deadline + interval);
    return this;
  }

  tolerance({ early, late }: { early?: number; late?: number }): this {
    if (typeof early === "number") this.toleranceEarly = early;
    if (typeof late === "number") this.toleranceLate = late;
    this.clock._updateEvent(this);
    return this;
  }

  /** Runs it, or drops it when it is too late. One that repeats catches up until its next deadline lies ahead. */
  _execute(): void {
    for (;;) {
      if (!this.clock._started) return;
      this.clock._removeEvent(this);
      if (this.clock.timeFunction() < this._latestTime) this.func(this);
      if (this.clock._hasEvent(this) || this.repeatTime === undefined || this._cleared) return;
      this.deadline += this.repeatTime;
      // Also for a deadline that is no number, which the clock then refuses: this must not go on for ever.
      if (!(this.clock.timeFunction() >= this._earliestTime)) {
        this.clock._upsertEvent(this);
        return;
      }
    }
  }
}
