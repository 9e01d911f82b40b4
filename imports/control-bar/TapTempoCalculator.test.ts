/*
 * Feeds made-up tap times to the calculator through a clock that the test sets, so no real time
 * passes.
 */
import { expect, test } from "vitest";
import { TapTempoCalculator } from "./TapTempoCalculator";

/** The tempo after each tap, rounded to a tenth; null where there is none. */
function tempos(...taps: number[]): (number | null)[] {
  let now = 0;
  const calculator = new TapTempoCalculator(() => now);
  return taps.map((time) => {
    // The calculator takes a last tap at 0 for none at all, so the times start at 100.
    now = 100 + time;
    calculator.tap();
    const bpm = calculator.calculatedBpm();
    return bpm === undefined ? null : Math.round(bpm * 10) / 10;
  });
}

test.each([
  { name: "three taps make a tempo", taps: [0, 0.5, 1, 1.5], shown: [null, null, 120, 120] },
  { name: "the latest counts most", taps: [0, 0.5, 0.9], shown: [null, null, 134.3] },
  {
    name: "a pause starts over",
    taps: [0, 0.5, 1, 2.2, 2.7, 3.2],
    shown: [null, null, 120, null, null, 120],
  },
  { name: "so does a long first gap", taps: [0, 3.5, 4, 4.5], shown: [null, null, null, 120] },
])("$name", ({ taps, shown }) => expect(tempos(...taps)).toEqual(shown));

test("the mean covers the last eight gaps", () => {
  // The gaps are 0.6 once and then 0.5 eight times; the 0.6 must have dropped out for exactly 120.
  const steady = Array.from({ length: 9 }, (_, i) => 0.6 + i * 0.5);
  expect(tempos(0, ...steady).at(-1)).toBe(120);
});
