import { Reports } from "../reports/Reports";

/** What the flush runs: computations and memos, in the order of their creation. */
export interface Runnable {
  readonly id: number;
  rerun(): void;
}

const mostRunsInOneFlush = 100;

const waiting = new Map<number, Runnable>();
const order: number[] = [];
const dirtyDrawings = new Set<() => void>();
const afterFlushCallbacks: (() => void)[] = [];
let scheduled = false;
let flushing = false;

/** Runs the redraws of one flush in one synchronous commit; the views hand theirs in. */
let commitDrawings = (draw: () => void) => draw();

export function setDrawingCommit(commit: (draw: () => void) => void): void {
  commitDrawings = commit;
}

// Timers are slowed in hidden tabs, messages are not. Taken at load, so that faked timers leave flushes alone.
const requestMacrotask: (fn: () => void) => void = (() => {
  if (typeof setImmediate === "function") {
    const immediate = setImmediate;
    return (fn: () => void) => void immediate(fn);
  }
  const channel = new MessageChannel();
  let pending: (() => void)[] = [];
  channel.port1.onmessage = () => {
    const due = pending;
    pending = [];
    for (const fn of due) fn();
  };
  return (fn: () => void) => {
    pending.push(fn);
    channel.port2.postMessage(null);
  };
})();

function requestFlush(): void {
  if (scheduled || flushing) return;
  scheduled = true;
  requestMacrotask(() => {
    if (scheduled) runFlush();
  });
}

export function enqueue(runnable: Runnable): void {
  if (waiting.has(runnable.id)) return;
  waiting.set(runnable.id, runnable);
  pushId(runnable.id);
  requestFlush();
}

export function dequeue(runnable: Runnable): void {
  waiting.delete(runnable.id);
}

export function enqueueDrawing(redraw: () => void): void {
  dirtyDrawings.add(redraw);
  requestFlush();
}

export function dequeueDrawing(redraw: () => void): void {
  dirtyDrawings.delete(redraw);
}

/** Calls `fn` once all that is signalled now has run and is drawn. */
export function afterFlush(fn: () => void): void {
  afterFlushCallbacks.push(fn);
  requestFlush();
}

/** The busy test is handed in by the computations: inside one, `flush` does nothing. */
let busy = () => false;

export function setBusyTest(test: () => boolean): void {
  busy = test;
}

/** Runs and draws now what a coming flush would. */
export function flush(): void {
  if (flushing || busy()) return;
  runFlush();
}

function runFlush(): void {
  flushing = true;
  scheduled = false;
  const runs = new Map<number, number>();
  try {
    for (;;) {
      runComputations(runs);
      if (dirtyDrawings.size > 0) {
        const due = [...dirtyDrawings];
        dirtyDrawings.clear();
        report(() => commitDrawings(() => due.forEach((redraw) => redraw())));
        continue;
      }
      const callback = afterFlushCallbacks.shift();
      if (!callback) break;
      report(callback);
    }
  } finally {
    flushing = false;
  }
}

function runComputations(runs: Map<number, number>): void {
  for (let id = popId(); id !== undefined; id = popId()) {
    const runnable = waiting.get(id);
    if (!runnable) continue;
    waiting.delete(id);
    const count = (runs.get(id) ?? 0) + 1;
    runs.set(id, count);
    if (count > mostRunsInOneFlush) {
      if (count === mostRunsInOneFlush + 1)
        Reports.exception(new Error("A computation keeps signalling itself; left out of this flush"));
      continue;
    }
    runnable.rerun();
  }
}

function report(fn: () => void): void {
  try {
    fn();
  } catch (error) {
    Reports.exception(error);
  }
}

// A binary heap of ids: the lowest, which is the oldest computation, comes out first.
function pushId(id: number): void {
  let at = order.length;
  order.push(id);
  while (at > 0) {
    const parent = (at - 1) >> 1;
    if (order[parent]! <= id) break;
    order[at] = order[parent]!;
    at = parent;
  }
  order[at] = id;
}

function popId(): number | undefined {
  const first = order[0];
  const last = order.pop();
  if (last === undefined || order.length === 0) return first;
  let at = 0;
  for (;;) {
    let child = 2 * at + 1;
    if (child >= order.length) break;
    if (child + 1 < order.length && order[child + 1]! < order[child]!) child++;
    if (order[child]! >= last) break;
    order[at] = order[child]!;
    at = child;
  }
  order[at] = last;
  return first;
}
