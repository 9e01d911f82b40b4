/*
 * Checks two watchers of audio trouble, one for beats that come too late and one for an audio
 * clock that runs at the wrong speed. Both depend on time, so the tests fake the timers and supply
 * audio clocks of their own.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Reports } from "../../platform/reports/Reports";
import { eventTracker } from "../analytics/eventTracker";
import { startFakeAudio } from "../testing/startFakeAudio";
import { MissedAudioDeadlineTracker } from "./MissedAudioDeadlineTracker";
import { WebAudioTimeDilationWatcher } from "./WebAudioTimeDilationWatcher";

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("document", { hidden: false });
});
afterEach(() => {
  // The watcher is shared by the tests, and one left running would go on into the next.
  WebAudioTimeDilationWatcher.stop();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test("missed beats are counted, not one by one, and not after a sleep or in a hidden page", async () => {
  const sent = vi.spyOn(eventTracker, "missedScheduledBeat").mockImplementation(() => {});
  const fake = await startFakeAudio();
  // With the clock at 10, a deadline of 9.8 is 0.2 seconds past, which is the 200 in the events
  // below.
  fake.backEnd.time = 10;
  const miss = (deadline: number) => MissedAudioDeadlineTracker.handleMissedDeadline({ deadline }, 0.8);
  MissedAudioDeadlineTracker.reset();
  // Five misses at one moment count once at first. After the wait the others have added just one
  // more, which makes two.
  for (let i = 0; i < 5; i++) miss(9.8);
  expect(MissedAudioDeadlineTracker.glitchCount()).toBe(1);
  await vi.advanceTimersByTimeAsync(1100);
  expect(MissedAudioDeadlineTracker.glitchCount()).toBe(2);
  expect(sent.mock.calls).toEqual([
    [{ value: 200, toleranceEarly: 0.8 }],
    [{ value: 200, toleranceEarly: 0.8 }],
  ]);

  // Five seconds late is taken for a sleep of the device, so the count must not rise.
  miss(5);
  await vi.advanceTimersByTimeAsync(600);
  vi.stubGlobal("document", { hidden: true });
  miss(9.8);
  await vi.advanceTimersByTimeAsync(600);
  expect(MissedAudioDeadlineTracker.glitchCount()).toBe(2);
});

test.each([
  { name: "6 % slow", rate: 0.94, reports: 1 },
  { name: "6 % fast", rate: 1.06, reports: 1 },
  { name: "3 % slow", rate: 0.97, reports: 0 },
  { name: "suspended", rate: 0.1, reports: 0 },
])("an audio clock that is $name is reported $reports times a run", async ({ rate, reports }) => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const report = vi.spyOn(Reports, "message").mockImplementation(() => {});
  const start = performance.now();
  const context = {
    get currentTime() {
      // At a rate of 0.94 this clock shows 9.4 after ten seconds of performance.now(), which has
      // to move with the faked timers.
      return ((performance.now() - start) / 1000) * rate;
    },
  } as BaseAudioContext;
  WebAudioTimeDilationWatcher.start(context);
  // Nothing may be reported this early. After 20 more seconds there is one report at most, however
  // long the fault lasts.
  await vi.advanceTimersByTimeAsync(7500);
  expect(report).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(report).toHaveBeenCalledTimes(reports);
});
