/*
 * Runs the timing helpers on a faked clock, so delays are exact and nothing waits in real time.
 * One table puts the same four calls through both limiters; separate tests cover timer groups and
 * shared promises.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { debounce, sharedPromise, throttle, TimerGroup } from ".";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// In the first row "a" runs at 0, "c" replaces "b" and runs when the period ends at 100, and "d"
// waits for the next end at 200. Debounced, "d" at 150 runs at 250.
it.each([
  ["throttled", throttle, {}, ["a0", "c100", "d200"]],
  ["throttled without a first call", throttle, { leading: false }, ["c100", "d200"]],
  ["debounced", debounce, {}, ["d250"]],
  ["debounced with a first call", debounce, { leading: true }, ["a0", "d250"]],
] as const)("%s: calls at 0, 50, 90 and 150 ms", (_name, limit, options, expected) => {
  const start = Date.now();
  const seen: string[] = [];
  const limited = limit((text: string) => void seen.push(text + (Date.now() - start)), 100, options);
  for (const [text, at] of [
    ["a", 0],
    ["b", 50],
    ["c", 90],
    ["d", 150],
  ] as const) {
    vi.advanceTimersByTime(start + at - Date.now());
    limited(text);
  }
  vi.advanceTimersByTime(1000);
  expect(seen).toEqual(expected);
  // With a leading call "e" may run at once, so only "f" must be gone after `cancel`.
  limited("e");
  limited("f");
  limited.cancel();
  vi.advanceTimersByTime(1000);
  expect(seen.some((text) => text.startsWith("f"))).toBe(false);
});

it("a cleared group of timers never fires", () => {
  const group = new TimerGroup();
  const fired = vi.fn();
  group.schedule(fired, 10);
  vi.advanceTimersByTime(10);
  group.schedule(fired, 10);
  group.clear();
  vi.advanceTimersByTime(100);
  expect(fired).toHaveBeenCalledOnce();
});

it("a shared promise is kept, and forgotten when it fails", async () => {
  let calls = 0;
  const load = sharedPromise(async () => {
    if (++calls === 1) throw new Error("offline");
    return calls;
  });
  await expect(Promise.all([load(), load()])).rejects.toThrow("offline");
  expect([await load(), await load(), calls]).toEqual([2, 2, 2]);
});
