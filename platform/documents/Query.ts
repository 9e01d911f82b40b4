/*
 * Keeps the records that a selector finds in a source, and works out what has changed for readers
 * and observers. A search runs only when the source's revision has moved since the last one. The
 * query stands in the source's `queries` set while it has subscribers or observers, and on
 * entering the set it catches up with the writes it missed. Observers are told by comparing the
 * result with the records each was last told of.
 */
import { sameData } from "../../imports/lib/plainData";
import { Dependency } from "../reactive";
import type { Subscriber } from "../reactive/Dependency";
import { idOf, matcher, project } from "./selector";
import type { Selector } from "./selector";

export interface FindOptions<T> {
  fields?: readonly string[];
  sort?: (a: T, b: T) => number;
}

export interface Observer<T> {
  added?(document: T): void;
  changed?(document: T, old: T): void;
  removed?(document: T): void;
}

export interface QuerySource<T extends { _id: string }> {
  documents: Map<string, T>;
  queries: Set<Query<T>>;
  /** Grows with every write. */
  revision: number;
}

/**
 * The result of one search. It is kept up to date only while somebody reads or observes it; who
 * subscribes late is told when the result has changed since it was read.
 */
export class Query<T extends { _id: string }> extends Dependency {
  results: readonly T[] = [];
  private seen = -1;
  private readonly id: string | undefined;
  private readonly matches: (record: T) => boolean;
  private readonly observers = new Map<Observer<T>, Map<string, T>>();

  constructor(
    private readonly source: QuerySource<T>,
    selector: Selector,
    readonly options: FindOptions<T> = {},
    private readonly onlyFirst = false,
  ) {
    super();
    this.id = idOf(selector);
    this.matches = matcher(selector);
    this.refresh();
  }

  /** True when the result is another than before. */
  refresh(): boolean {
    if (this.seen === this.source.revision) return false;
    this.seen = this.source.revision;
    const before = this.results;
    // The new records are kept even when they look the same, so that fields outside `fields` are
    // current too. They are compared by position: the same records in another order count as a
    // change.
    this.results = this.search();
    const { results } = this;
    return (
      results.length !== before.length || results.some((record, i) => !this.looksSame(record, before[i]!))
    );
  }

  override subscribe(subscriber: Subscriber): void {
    this.wake();
    super.subscribe(subscriber);
  }

  override unsubscribe(subscriber: Subscriber): void {
    super.unsubscribe(subscriber);
    this.rest();
  }

  observe(observer: Observer<T>, copy: (record: T) => T): { stop(): void } {
    this.wake();
    const known = new Map<string, T>();
    this.observers.set(observer, known);
    for (const record of this.results) {
      known.set(record._id, record);
      observer.added?.(copy(record));
    }
    return {
      stop: () => {
        this.observers.delete(observer);
        this.rest();
      },
    };
  }

  /** Tells each observer what is different from what it was told last. */
  notifyObservers(copy: (record: T) => T): void {
    for (const [observer, known] of [...this.observers]) {
      const now = new Map(this.results.map((record) => [record._id, record]));
      const before = new Map(known);
      // Brought up to date before the first call, so that a notification started from inside a
      // callback compares with this state and tells no difference twice.
      known.clear();
      for (const [id, record] of now) known.set(id, record);
      for (const [id, record] of before)
        if (!now.has(id) && this.observers.has(observer)) observer.removed?.(copy(record));
      for (const [id, record] of now) {
        // A callback may have stopped this observer, which then hears nothing more.
        if (!this.observers.has(observer)) break;
        const old = before.get(id);
        if (!old) observer.added?.(copy(record));
        else if (!this.looksSame(record, old)) observer.changed?.(copy(record), copy(old));
      }
    }
  }

  private search(): T[] {
    const { documents } = this.source;
    if (this.id !== undefined) {
      // The id narrows the search to one record, but the other fields must still match: { _id:
      // "r", name: "Waltz" } finds nothing when r is named Reel.
      const record = documents.get(this.id);
      return record && this.matches(record) ? [record] : [];
    }
    const { sort } = this.options;
    const found: T[] = [];
    for (const record of documents.values()) {
      if (!this.matches(record)) continue;
      found.push(record);
      // Without a sort the first match in the map's order is the answer; with one, all matches
      // must be gathered before the first is known.
      if (this.onlyFirst && !sort) break;
    }
    if (sort) found.sort(sort);
    return this.onlyFirst ? found.slice(0, 1) : found;
  }

  private looksSame(a: T, b: T): boolean {
    if (a === b) return true;
    const { fields } = this.options;
    if (!fields) return sameData(a, b);
    return sameData(project(a, fields), project(b, fields));
  }

  private wake(): void {
    if (this.source.queries.has(this)) return;
    this.source.queries.add(this);
    if (this.refresh()) this.version++;
  }

  private rest(): void {
    if (!this.hasReaders() && this.observers.size === 0) this.source.queries.delete(this);
  }
}
