/*
 * Checks that eventTracker merges quick repeats, formats settings and contains failures.
 * Analytics.trackEvent is spied on and timers are faked, so the delays pass at once.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Analytics } from "./Analytics";
import { eventTracker } from "./eventTracker";

const sent = vi.spyOn(Analytics, "trackEvent");

beforeEach(() => {
  vi.useFakeTimers();
  sent.mockReset();
});
afterEach(() => vi.useRealTimers());

test("a gesture is one event, each setting on its own", () => {
  eventTracker.playbackStart();
  for (const volume of [0.1, 0.2]) eventTracker.bandCustomVolumeSet({ instrument: "guitar", volume });
  for (const e of [1, 2])
    eventTracker.bandSettingSet({
      instrument: "guitar",
      key: "bassRuns",
      serialized: { e, jf: "mm", t: "a b", d: { x: 1 } },
    });
  // An array goes through Object.entries like an object, so its index becomes the name: 0=0.1.
  eventTracker.bandSettingSet({ instrument: "bass", key: "timing", serialized: [0.1] });
  vi.advanceTimersByTime(1000);
  // The order follows the delays: play is sent at once, the volume after 800 ms with its last
  // value, the settings after 1000 ms.
  expect(sent.mock.calls).toEqual([
    ["Song.Play", undefined],
    ["Band.CustomVolumeSet", { instrument: "guitar", volume: 0.2 }],
    ["Band.SettingSet", { instrument: "guitar", key: "bassRuns", value: 'e=2 jf=mm t="a b" d={"x":1}' }],
    ["Band.SettingSet", { instrument: "bass", key: "timing", value: "0=0.1" }],
  ]);
});

test("a failure of the statistics stays there", () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  // Throws synchronously, which a catch on a promise wouldn't hold back.
  sent.mockImplementation(() => {
    throw new Error("no statistics");
  });
  expect(() => eventTracker.loopSet()).not.toThrow();
});
