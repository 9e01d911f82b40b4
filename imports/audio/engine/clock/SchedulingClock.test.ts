/*
 * Drives a `SchedulingClock` by hand: the tests set the time, fire the ticker and compare the
 * deadlines whose callbacks ran. Events may run 0.8 s early and less than 1 s late, unless a test
 * changes that.
 */
import { expect, test } from "vitest";
import { ManualTicker } from "../../../../platform/audio";
import { SchedulingClock } from "./SchedulingClock";

/** A clock at 10 s with the band's tolerances, and the deadlines whose callbacks ran. */
function startClock() {
  // `ran` also gathers what runs inside `setTimeout` or `repeat`, before any tick.
  const fake = { now: 10, ran: [] as number[] };
  let ticker!: ManualTicker;
  const clock = new SchedulingClock({
    timeFunction: () => fake.now,
    toleranceEarly: 0.8,
    toleranceLate: 1,
    tickInterval: 0.2,
    makeTicker: (milliseconds, onTick) => (ticker = new ManualTicker(milliseconds, onTick)),
  });
  clock.start();
  // Rounded, as repeated adding of intervals leaves floating-point remainders.
  const note = ({ deadline }: { deadline: number }) => void fake.ran.push(Number(deadline.toFixed(3)));
  // Empties the list first, so the result holds this tick's callbacks alone.
  const tickAt = (time: number) => {
    fake.now = time;
    fake.ran = [];
    ticker.tick();
    return fake.ran;
  };
  // `ticker` is a function because each start makes a new one.
  return { fake, clock, note, tickAt, ticker: () => ticker };
}

test("beats run ahead of their time, and catch up after a sleep", () => {
  const { fake, clock, note, tickAt } = startClock();
  clock.setTimeout(note, 0.2).repeat(0.5);
  // Both may run from 9.4 and 9.9 on, so at 10 they run at once; 11.2 has to wait until 10.4.
  expect(fake.ran).toEqual([10.2, 10.7]);
  expect(tickAt(10.39)).toEqual([]);
  expect(tickAt(10.4)).toEqual([11.2]);
  // What lies a second or more in the past is dropped, the rest runs in order.
  expect(tickAt(15.45)).toEqual([14.7, 15.2, 15.7, 16.2]);
  // An hour's beats don't overflow the stack.
  expect(tickAt(15.45 + 36_000)).toHaveLength(4);
});

test("callbacks clear, move and slow their own event", () => {
  const { fake, clock, note, tickAt } = startClock();
  clock
    .setTimeout((event) => {
      note(event);
      event.clear();
    }, 0.2)
    .repeat(0.5);
  // The callback cleared the event before `repeat` was called, which then doesn't arm it again.
  expect(fake.ran).toEqual([10.2]);
  expect(tickAt(12)).toEqual([]);

  const moved = clock.setTimeout((event) => {
    note(event);
    if (event.deadline < 20) event.schedule(20);
  }, 1);
  moved.repeatTime = 0.5;
  // Rescheduling inside the callback wins over the repeat: the next deadline is 20, not 13.5.
  expect(tickAt(12.2)).toEqual([13]);
  expect(tickAt(19.1)).toEqual([]);
  expect(tickAt(19.2)).toEqual([20]);
  moved.clear();

  const slowing = clock.setTimeout((event) => {
    note(event);
    event.repeatTime! *= 2;
  }, 1);
  slowing.repeatTime = 0.5;
  // The interval is read after the callback, so the doubled one counts: 1 s to 21.2, then 2 s to
  // 23.2.
  expect(tickAt(19.5)).toEqual([20.2]);
  expect(tickAt(20.4)).toEqual([21.2]);
  expect(tickAt(22.4)).toEqual([23.2]);
});

test("events due together: the later made one first, by its own tolerances", () => {
  const { clock, tickAt } = startClock();
  const order: string[] = [];
  clock.setTimeout(() => order.push("first"), 2);
  clock.setTimeout(() => order.push("second"), 2);
  clock.setTimeout(() => order.push("exact"), 1.5).tolerance({ early: 0 });
  clock.setTimeout(() => order.push("expired"), 1).tolerance({ late: 0.1 });
  tickAt(11.4);
  // "first" and "second" tie at 11.2, and a new event goes in front of its equals. "expired" was
  // due until 11.1 and is dropped; "exact" waits for 11.5.
  expect(order).toEqual(["second", "first"]);
  tickAt(11.5);
  expect(order).toEqual(["second", "first", "exact"]);
});

test("stopping forgets every event; a new interval waits for the next start", () => {
  const { clock, note, tickAt, ticker } = startClock();
  clock.setTimeout(note, 2).repeat(0.5);
  clock.tickInterval = 0.06;
  // The running ticker keeps its 200 ms; 0.06 s becomes 60 ms after the restart.
  expect(ticker().milliseconds).toBe(200);
  clock.stop();
  expect(ticker().stopped).toBe(true);
  clock.start();
  expect(ticker().milliseconds).toBe(60);
  expect(tickAt(12)).toEqual([]);
});

test("what is no time or interval is refused, and never loops for ever", () => {
  const { clock, note } = startClock();
  expect(() => clock.setTimeout(note, 1).repeat(0)).toThrow("delay cannot be 0");
  // The text says "number" because that is the `typeof` of NaN.
  expect(() => clock.setTimeout(note, NaN)).toThrow("_earliestTime is number");
  expect(() => clock.setTimeout(note, 0.1).repeat(NaN)).toThrow("_earliestTime is number");
});
