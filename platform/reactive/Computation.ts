import { Reports } from "../reports/Reports";
import { readingAs } from "./Dependency";
import { ReadSet } from "./ReadSet";
import { dequeue, enqueue, setBusyTest } from "./scheduler";
import type { Runnable } from "./scheduler";

let nextId = 1;
let owner: Computation | null = null;
let running = 0;
let drawing = 0;

setBusyTest(() => running > 0 || drawing > 0);

/** The next creation number; memos of drawings take theirs from the same row. */
export function newRunnableId(): number {
  return nextId++;
}

/** Marks `fn` as a drawing: computations made in it belong to nobody, and `flush` does nothing. */
export function whileDrawing<T>(fn: () => T): T {
  const before = owner;
  owner = null;
  drawing++;
  try {
    return fn();
  } finally {
    drawing--;
    owner = before;
  }
}

/** A function that runs again after anything it read was signalled. */
export class Computation implements Runnable {
  readonly id = newRunnableId();
  firstRun = true;
  stopped = false;
  private reads = new ReadSet();
  private readonly children = new Set<Computation>();
  private parent: Computation | null;

  constructor(
    private readonly fn: (computation: Computation) => void,
    options: { detached?: boolean; signal?: AbortSignal } = {},
  ) {
    this.parent = options.detached ? null : owner;
    this.parent?.children.add(this);
    if (options.signal?.aborted) {
      this.stop();
      return;
    }
    options.signal?.addEventListener("abort", () => this.stop(), { once: true });
    try {
      this.run();
    } catch (error) {
      this.stop();
      throw error;
    }
  }

  signalled(): void {
    if (!this.stopped) enqueue(this);
  }

  rerun(): void {
    if (this.stopped) return;
    try {
      this.run();
    } catch (error) {
      Reports.exception(error);
    }
  }

  stop(): void {
    if (this.stopped) return;
    this.stopped = true;
    dequeue(this);
    this.reads.unsubscribe(this);
    this.stopChildren();
    this.parent?.children.delete(this);
    this.parent = null;
  }

  private run(): void {
    this.stopChildren();
    this.reads.unsubscribe(this);
    const reads = (this.reads = new ReadSet());
    const outerOwner = owner;
    owner = this;
    running++;
    try {
      readingAs(reads, () => this.fn(this));
    } finally {
      running--;
      owner = outerOwner;
      this.firstRun = false;
      if (!this.stopped) {
        reads.subscribe(this);
        // It changed what it had read: it runs again until equal values bring it to rest.
        if (!reads.isCurrent()) this.signalled();
      }
    }
  }

  private stopChildren(): void {
    for (const child of [...this.children]) child.stop();
  }
}

/** Runs `fn` at once and again, in a later flush, after anything it read was signalled. */
export function autorun(
  fn: (computation: Computation) => void,
  options?: { detached?: boolean; signal?: AbortSignal },
): Computation {
  return new Computation(fn, options);
}
