/** Something that reads reactive state: a computation, a memo or a drawing. */
export interface Reader {
  read(dependency: Dependency): void;
}

/** A subscribed reader. */
export interface Subscriber {
  signalled(): void;
}

let reader: Reader | null = null;

/** Runs `fn` with `next` registering on what it reads (null: nobody registers). */
export function readingAs<T>(next: Reader | null, fn: () => T): T {
  const before = reader;
  reader = next;
  try {
    return fn();
  } finally {
    reader = before;
  }
}

export function currentReader(): Reader | null {
  return reader;
}

/** Runs `fn` without registering; computations made in it still belong to the outer one. */
export function nonreactive<T>(fn: () => T): T {
  return readingAs(null, fn);
}

export class Dependency {
  private readonly subscribers = new Set<Subscriber>();
  /** Grows with every signal, so that a reader who subscribes late sees what it missed. */
  version = 0;

  depend(): void {
    reader?.read(this);
  }

  changed(): void {
    this.version++;
    for (const subscriber of [...this.subscribers]) subscriber.signalled();
  }

  hasReaders(): boolean {
    return this.subscribers.size > 0;
  }

  subscribe(subscriber: Subscriber): void {
    this.subscribers.add(subscriber);
  }

  unsubscribe(subscriber: Subscriber): void {
    this.subscribers.delete(subscriber);
  }
}
