import { newRunnableId, whileDrawing } from "./Computation";
import { Dependency, readingAs } from "./Dependency";
import type { Reader, Subscriber } from "./Dependency";
import type { Equals } from "./equality";
import { ReadSet } from "./ReadSet";
import { dequeue, dequeueDrawing, enqueue, enqueueDrawing } from "./scheduler";
import type { Runnable } from "./scheduler";

/**
 * One drawing of a component. It only notes what it read; it subscribes when it is committed, so a drawing
 * that is thrown away leaves nothing behind.
 */
export class Drawing implements Reader, Subscriber {
  private readonly reads = new ReadSet();
  private readonly memos: DrawingMemo<unknown>[] = [];

  constructor(private readonly redraw: () => void) {}

  draw<T>(fn: () => T): T {
    return whileDrawing(() => readingAs(this, fn));
  }

  read(dependency: Dependency): void {
    this.reads.read(dependency);
  }

  memo<T>(fn: () => T, equals: Equals<T>): T {
    const memo = new DrawingMemo(fn, equals);
    this.memos.push(memo as DrawingMemo<unknown>);
    memo.result.depend();
    return memo.value;
  }

  attach(): void {
    this.reads.subscribe(this);
    for (const memo of this.memos) memo.attach();
    if (!this.reads.isCurrent()) this.redraw();
  }

  detach(): void {
    this.reads.unsubscribe(this);
    for (const memo of this.memos) memo.detach();
    dequeueDrawing(this.redraw);
  }

  signalled(): void {
    enqueueDrawing(this.redraw);
  }
}

/** A derived value read by a drawing: computed again after a signal, it redraws only when it differs. */
class DrawingMemo<T> implements Runnable, Subscriber {
  readonly id = newRunnableId();
  readonly result = new Dependency();
  value: T;
  private reads = new ReadSet();
  private attached = false;

  constructor(
    private readonly fn: () => T,
    private readonly equals: Equals<T>,
  ) {
    this.value = readingAs(this.reads, fn);
  }

  attach(): void {
    this.attached = true;
    this.reads.subscribe(this);
    if (!this.reads.isCurrent()) this.rerun();
  }

  detach(): void {
    this.attached = false;
    dequeue(this);
    this.reads.unsubscribe(this);
  }

  signalled(): void {
    enqueue(this);
  }

  rerun(): void {
    if (!this.attached) return;
    this.reads.unsubscribe(this);
    const reads = (this.reads = new ReadSet());
    const before = this.value;
    try {
      this.value = whileDrawing(() => readingAs(reads, this.fn));
    } catch {
      // The component draws again and meets the exception itself, where it can be shown.
      this.result.changed();
      return;
    } finally {
      reads.subscribe(this);
    }
    if (!this.equals(before, this.value)) this.result.changed();
  }
}
