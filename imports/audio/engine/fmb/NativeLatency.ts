/*
 * Keeps asking the phone for its output latency and holds the last answer in seconds for others to
 * read. Each answer or failure plans the next question, so questions don't pile up behind a slow
 * bridge.
 */
import type { NativeExtrasBridge } from "../../../../platform/bridges";
import { device } from "../../../../platform/device";
import { Reports } from "../../../../platform/reports";
import { PageVisibilityWatcher } from "../../../browser/PageVisibilityWatcher";
import { errorText } from "../../../lib/errorText";
import { bounded } from "../../../lib/numbers";

const longestMs = 3000;
const askAgainMs = 3000;
const askSeldomMs = 10_000;
const whileHiddenMs = 5000;

/** What the phone says lies between its engine and the ear. Headphones change it while the band plays. */
export class NativeLatency {
  /**
   * Stays 0 until the first answer; a failure leaves the last value in place.
   */
  seconds = 0;
  private lastFailure: string | undefined;

  constructor(private readonly extras: NativeExtrasBridge) {
    this.poll();
  }

  private poll(): void {
    // A hidden page asks nothing and looks again after 5 s.
    if (!PageVisibilityWatcher.currentlyVisible) return this.pollAfter(whileHiddenMs);
    try {
      this.extras.getLatency?.(
        undefined,
        (milliseconds) => {
          const reported = bounded(Number(milliseconds), 0, longestMs) / 1000;
          // 250 ms becomes 0.25 and 5000 ms is cut to 3. An answer that gives NaN becomes 0.
          this.seconds = reported || 0;
          this.pollAfter(device().isAndroid ? askSeldomMs : askAgainMs);
        },
        (error) => this.fail(error),
      );
    } catch (error) {
      this.fail(error);
    }
  }

  /** Each new kind of failure is reported once. */
  private fail(error: unknown): void {
    const failure = errorText(error);
    const isNew = failure !== this.lastFailure;
    if (isNew) Reports.exception(error);
    this.lastFailure = failure;
    // A new failure is followed by another try after 3 s, a repeated one after 10 s.
    this.pollAfter(isNew ? askAgainMs : askSeldomMs);
  }

  private pollAfter(milliseconds: number): void {
    setTimeout(() => this.poll(), milliseconds);
  }
}
