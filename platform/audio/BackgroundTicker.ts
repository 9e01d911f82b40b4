/*
 * Calls back at a fixed interval from a small inline worker, or from a timer of the page where
 * `Worker` does not exist. The constructor fills one of the two fields, and `stop` can address
 * both.
 */
import type { Ticker } from "./Ticker";

const tickingWorker = `let timer; onmessage = ({ data }) => { clearInterval(timer); timer = setInterval(() => postMessage(0), data); };`;

/** A worker that only ticks, because the timers of a hidden page sleep. */
export class BackgroundTicker implements Ticker {
  private readonly worker: Worker | undefined;
  private readonly interval: ReturnType<typeof setInterval> | undefined;

  constructor(milliseconds: number, onTick: () => void) {
    if (typeof Worker === "undefined") {
      this.interval = setInterval(onTick, milliseconds);
      return;
    }
    const address = URL.createObjectURL(new Blob([tickingWorker], { type: "text/javascript" }));
    this.worker = new Worker(address);
    URL.revokeObjectURL(address);
    this.worker.onmessage = onTick;
    // The worker has no timer until this message brings it the interval.
    this.worker.postMessage(milliseconds);
  }

  stop(): void {
    this.worker?.terminate();
    clearInterval(this.interval);
  }
}
