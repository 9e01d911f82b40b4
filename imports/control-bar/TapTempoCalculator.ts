/*
 * Measures the gap between successive taps and keeps the newest ones, from which each tap works
 * out a weighted mean. The result sits in a reactive value, so whoever reads it reactively hears
 * of each change. A tempo needs two gaps, hence three taps.
 */
import { pageSeconds } from "../../platform/audio";
import { ReactiveValue } from "../../platform/reactive";

const mostIntervals = 8;
const longestGap = 3;

/** Turns taps into a tempo: the latest count most, and a pause starts over. */
export class TapTempoCalculator {
  /** Seconds between taps, newest first. */
  private tapIntervals: number[] = [];
  private lastTapTime = 0;
  private readonly bpm = new ReactiveValue<number | undefined>(undefined);

  constructor(private readonly now: () => number = pageSeconds) {}

  tap(): void {
    const time = this.now();
    // The first tap has no gap; 0 stands for "not tapped yet".
    if (this.lastTapTime > 0) this.addInterval(time - this.lastTapTime);
    // Also after a pause, so the tap that ends it is the first of the new series.
    this.lastTapTime = time;
  }

  reset(): void {
    // Only the gaps go; the tempo stays readable until later taps replace or clear it.
    this.tapIntervals = [];
  }

  calculatedBpm(): number | undefined {
    return this.bpm.get();
  }

  private addInterval(gap: number): void {
    const newest = this.tapIntervals[0];
    // After gaps of 0.5, one of 1.2 is more than twice the newest and starts over.
    if (gap > longestGap || (newest !== undefined && gap > 2 * newest)) {
      this.tapIntervals = [];
      this.bpm.set(undefined);
      return;
    }
    this.tapIntervals = [gap, ...this.tapIntervals].slice(0, mostIntervals);
    if (this.tapIntervals.length < 2) return;
    // Weights run from 8 for the newest down to 1 for the eighth, so the list mustn't grow longer
    // than that.
    const weights = this.tapIntervals.map((_, index) => mostIntervals - index);
    const weighted = this.tapIntervals.reduce((sum, interval, index) => sum + interval * weights[index]!, 0);
    // Gaps of 0.4 and 0.5, newest first, give 60 * (8 + 7) / (3.2 + 3.5), about 134.3.
    this.bpm.set((60 * weights.reduce((sum, weight) => sum + weight)) / weighted);
  }
}
