/*
 * A test calls `tick` in place of a timer; after `stop`, ticks no longer reach the callback.
 */
import type { Ticker } from "./Ticker";

/** Ticks when a test says so. */
export class ManualTicker implements Ticker {
  stopped = false;

  constructor(
    readonly milliseconds: number,
    private readonly onTick: () => void,
  ) {}

  tick(): void {
    if (!this.stopped) this.onTick();
  }

  stop(): void {
    this.stopped = true;
  }
}
