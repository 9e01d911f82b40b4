/*
 * Signals one dependency at a fixed interval, so a computation that called `watch` runs again
 * after each tick until `stop`.
 */
import { Dependency } from "./Dependency";

/** A reactive tick every so many seconds. */
export class ReactiveTimer {
  private readonly ticked = new Dependency();
  private interval: ReturnType<typeof setInterval> | null = null;

  constructor(seconds?: number) {
    if (seconds) this.start(seconds);
  }

  start(seconds: number): void {
    // Without this, a second start would leave the former interval ticking.
    this.stop();
    this.interval = setInterval(() => this.ticked.changed(), seconds * 1000);
  }

  stop(): void {
    if (this.interval !== null) clearInterval(this.interval);
    this.interval = null;
  }

  watch(): void {
    this.ticked.depend();
  }
}
