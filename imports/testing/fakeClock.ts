import { vi } from "vitest";

const macrotask = setImmediate;

/** Puts the page's timers under the test's control; they move with the audio clock of `startFakePlayback`. */
export function fakeClock(): { passTime(milliseconds: number): Promise<void> } {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval", "Date"] });
  return {
    async passTime(milliseconds) {
      await vi.advanceTimersByTimeAsync(milliseconds);
      await new Promise((resolve) => macrotask(resolve));
    },
  };
}
