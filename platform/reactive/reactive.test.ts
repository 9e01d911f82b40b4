/*
 * Exercises the reactive primitives through the public index, with real scheduling and only the
 * reporting mocked. Most cases count runs: `record` wraps a read in a computation and returns a
 * list that already holds the first run's result, since `autorun` runs at once. A case then sets
 * values and calls `flush()`, which does synchronously what the scheduled macrotask would do
 * later. The queues belong to the scheduler module and are shared by the cases, so each case has
 * to leave them empty.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { Reports } from "../reports/Reports";
import {
  afterFlush,
  autorun,
  Dependency,
  flush,
  memo,
  nonreactive,
  PendingCounter,
  ReactiveMap,
  ReactiveValue,
  waitUntilReactive,
} from ".";

// Flushes before the mocks are restored, so that a run left waiting neither leaks into the next
// case nor reports to the real console.
afterEach(() => {
  flush();
  vi.restoreAllMocks();
});

/** Runs `read` in a computation and notes each run's result. */
function record<T>(read: () => T): T[] {
  // The caller gets this same array, which grows with each later run.
  const seen: T[] = [];
  autorun(() => void seen.push(read()));
  return seen;
}

describe("signals", () => {
  it("run nothing inside the setter, then each reader once, in order of creation", async () => {
    const a = new ReactiveValue(1);
    const b = new ReactiveValue(1);
    const log: string[] = [];
    autorun(() => void log.push(`first ${a.get()}${b.get()}`));
    autorun(() => void log.push(`second ${b.get()}`));
    // Drops the entries of the two first runs, leaving only what the sets cause.
    log.length = 0;
    b.set(2);
    a.set(2);
    b.set(3);
    // The values change at once; only the readers wait. Here 2 + 3 is read before either
    // computation has run again.
    expect(a.get() + b.get()).toBe(5);
    expect(log).toEqual([]);
    // No `flush()` here: this case proves that a set alone schedules one. Three sets give one run
    // per reader, because a computation already waiting isn't queued twice.
    await new Promise((resolve) => setTimeout(resolve, 5));
    expect(log).toEqual(["first 23", "second 3"]);
  });

  it.each([
    ["the same text", "x", "x", false],
    ["another text", "x", "y", true],
    ["not-a-number again", NaN, NaN, false],
    ["null for absent", undefined, null, true],
    ["the same object, which may have changed inside", [1], null, true],
  ])("setting %s", (_name, before, after, signals) => {
    // A null in the table means "set the same object again" only where `before` is an array. In
    // the row with undefined, null itself is set.
    const next = after === null && Array.isArray(before) ? before : after;
    const value = new ReactiveValue<unknown>(before);
    const seen = record(() => value.get());
    value.set(next);
    flush();
    // One run comes from creating the computation, a second only from a signal.
    expect(seen.length).toBe(signals ? 2 : 1);
  });
});

describe("computations", () => {
  it("stop with the outer one, unless detached", () => {
    const outer = new ReactiveValue(0);
    const inner = new ReactiveValue(0);
    let attached = 0;
    let detached = 0;
    const computation = autorun(() => {
      outer.get();
      // Made inside `nonreactive`, it still belongs to the outer one.
      nonreactive(() => autorun(() => void (inner.get(), attached++)));
      // Made in the first run only: a detached computation outlives the outer rerun, so making one
      // each time would add up.
      if (outer.get() === 0) autorun(() => void (inner.get(), detached++), { detached: true });
    });
    outer.set(1);
    flush();
    inner.set(1);
    flush();
    // Attached: 1 at creation, 2 when the outer one reruns and replaces it, 3 on `inner.set(1)`;
    // had the replaced one lived on, it would be 4. Detached: 1 at creation, 2 on `inner.set(1)`.
    expect([attached, detached]).toEqual([3, 2]);
    computation.stop();
    inner.set(2);
    flush();
    expect([attached, detached]).toEqual([3, 3]);
  });

  it("that set what they read run again until equal values bring them to rest", () => {
    const value = new ReactiveValue(0);
    const seen = record(() => {
      const now = value.get();
      // At 3 the set writes 3 over 3, which is equal and signals nothing, so the loop ends after
      // four runs.
      value.set(Math.min(now + 1, 3));
      return now;
    });
    flush();
    expect(seen).toEqual([0, 1, 2, 3]);
  });

  it("that never come to rest are reported and leave the others alive", () => {
    const report = vi.spyOn(Reports, "exception").mockImplementation(() => {});
    const restless = new Dependency();
    // Has the lower id, so the flush takes it first each time. After 100 reruns the next attempt
    // is reported and skipped, and the reader created later still gets its turn.
    const computation = autorun(() => {
      restless.depend();
      restless.changed();
    });
    const value = new ReactiveValue(1);
    const seen = record(() => value.get());
    value.set(2);
    flush();
    expect(seen).toEqual([1, 2]);
    expect(report).toHaveBeenCalledOnce();
    computation.stop();
  });

  it("that throw: the first time to the caller and for good, later reported and they live on", () => {
    const report = vi.spyOn(Reports, "exception").mockImplementation(() => {});
    const value = new ReactiveValue(0);
    let runs = 0;
    // A throw in the first run reaches the caller and ends the computation, so `runs` stays 1
    // through both later sets.
    expect(() =>
      autorun(() => {
        runs++;
        value.get();
        throw new Error("at once");
      }),
    ).toThrow("at once");
    const seen = record(() => {
      // Throws before anything is pushed, so the run for 1 leaves no entry. The value was read
      // before the throw, which is why setting 2 wakes it again.
      if (value.get() === 1) throw new Error("later");
      return value.get();
    });
    value.set(1);
    flush();
    value.set(2);
    flush();
    expect([runs, seen, report.mock.calls.length]).toEqual([1, [0, 2], 1]);
  });

  it("end with their abort signal", () => {
    const controller = new AbortController();
    const value = new ReactiveValue(0);
    let runs = 0;
    autorun(() => void (value.get(), runs++), { signal: controller.signal });
    controller.abort();
    value.set(1);
    flush();
    expect(runs).toBe(1);
  });
});

it("a memo wakes its reader only when the result changed", () => {
  const beat = new ReactiveValue(0);
  const seen = record(() => memo(() => beat.get() >= 2));
  // Results are false for 1, true for 2, true for 3 and false for 1: with the first run that makes
  // three different results in a row, not five.
  for (const n of [1, 2, 3, 1]) {
    beat.set(n);
    flush();
  }
  expect(seen).toEqual([false, true, false]);
});

it("after-flush callbacks come last; what one signals has run before the next", () => {
  const value = new ReactiveValue(0);
  const log: string[] = [];
  autorun(() => void log.push(`run ${value.get()}`));
  // The flush takes one callback at a time and returns to the computations after each, so "run 2"
  // lands between "one" and "two".
  afterFlush(() => {
    log.push("one");
    value.set(2);
  });
  afterFlush(() => log.push("two"));
  value.set(1);
  flush();
  expect(log).toEqual(["run 0", "run 1", "one", "run 2", "two"]);
});

it("a map wakes the readers of the changed key, and of all keys on clear", () => {
  const map = new ReactiveMap<string, number>();
  const a = record(() => map.get("a"));
  const keys = record(() => map.keys().length);
  map.set("b", 1);
  flush();
  // Two sets before one flush: the reader of "a" sees only 2, never 1.
  map.set("a", 1).set("a", 2);
  flush();
  map.clear();
  flush();
  expect(a).toEqual([undefined, 2, undefined]);
  expect(keys).toEqual([0, 1, 2, 0]);
});

it("waiting for a value resolves with the first truthy one and rejects only at the start", async () => {
  const value = new ReactiveValue("");
  const found = waitUntilReactive(() => value.get());
  // The empty string was falsy, so the wait is still on. Awaiting lets the scheduled flush run
  // without a call to `flush()`.
  value.set("here");
  expect(await found).toBe("here");
  await expect(
    waitUntilReactive(() => {
      throw new Error("no");
    }),
  ).rejects.toThrow("no");
});

it("a counter of work in flight signals its zero state only on leaving and reaching zero", () => {
  const counter = new PendingCounter();
  const zero = record(() => counter.isZero());
  // The count goes 3, 2, 1, 0; the steps to 2 and 1 don't wake the reader.
  for (const step of [() => counter.inc(3), () => counter.dec(), () => counter.dec(), () => counter.dec()]) {
    step();
    flush();
  }
  expect(zero).toEqual([true, false, true]);
  // The total counts what was ever added; `dec` doesn't lower it.
  expect(counter.total()).toBe(3);
});
