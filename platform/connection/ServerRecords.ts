/*
 * Changes enter through `apply`, which files records under their subscription and collection, then
 * has `show` work out the touched ids afresh. `show` asks `find` whether some subscription still
 * holds each id, and puts or removes it in the collection accordingly. `drop` and `endRefill` go
 * the same way: they change what is held first and show afterwards. Between `startRefill` and
 * `endRefill`, `apply` writes to the waiting records and leaves the collections alone.
 */
import type { CollectionChange, DataRecord } from "../../types/DataMessages";
import { Collection } from "../documents";

/**
 * Keyed from the outside in by subscription, collection name and record id.
 */
type Held = Map<number, Map<string, Map<string, DataRecord>>>;

/**
 * Which records each subscription holds, and from them the collections that screens read. While a new
 * connection fills up again, its records wait apart, so that screens see only what really differs.
 */
export class ServerRecords {
  private readonly collections = new Map<string, Collection<DataRecord>>();
  private held: Held = new Map();
  private refilling: Held | null = null;

  collection<T>(name: string): Collection<T & { _id: string }> {
    let collection = this.collections.get(name);
    if (!collection) this.collections.set(name, (collection = new Collection()));
    return collection as unknown as Collection<T & { _id: string }>;
  }

  apply(changes: readonly CollectionChange[]): void {
    const touched = new Map<string, Set<string>>();
    for (const { s, c, put = [], del = [] } of changes) {
      const records = this.recordsOf(this.refilling ?? this.held, s, c);
      // Puts go before deletions, so an id that stands in both lists of one change ends up
      // deleted.
      for (const record of put) records.set(record._id, record);
      for (const id of del) records.delete(id);
      if (this.refilling) continue;
      const ids = entryOf(touched, c, () => new Set<string>());
      for (const record of put) ids.add(record._id);
      for (const id of del) ids.add(id);
    }
    this.show(touched);
  }

  startRefill(): void {
    this.refilling = new Map();
  }

  endRefill(): void {
    if (!this.refilling) return;
    const before = this.held;
    this.held = this.refilling;
    this.refilling = null;
    const touched = new Map<string, Set<string>>();
    // Ids from both sides are needed: with a and b before and b and c after, a is found nowhere
    // and removed, while b and c are put.
    for (const held of [before, this.held])
      for (const collections of held.values())
        for (const [name, records] of collections) {
          const ids = entryOf(touched, name, () => new Set<string>());
          for (const id of records.keys()) ids.add(id);
        }
    this.show(touched);
  }

  /** A record goes when no subscription holds it any more. */
  drop(subscription: number): void {
    const collections = this.held.get(subscription);
    this.refilling?.delete(subscription);
    // This must come before `show`, or `find` would still meet the dropped records and keep them
    // on screen.
    this.held.delete(subscription);
    if (collections)
      this.show(new Map([...collections].map(([name, records]) => [name, new Set(records.keys())])));
  }

  private show(touched: ReadonlyMap<string, ReadonlySet<string>>): void {
    for (const [name, ids] of touched) {
      const put: DataRecord[] = [];
      const removed: string[] = [];
      for (const id of ids) {
        const record = this.find(name, id);
        if (record) put.push(record);
        else removed.push(id);
      }
      this.collection<DataRecord>(name).apply(put, removed);
    }
  }

  private find(name: string, id: string): DataRecord | undefined {
    // Where several subscriptions hold the same id, the one that entered the map first gives the
    // record.
    for (const collections of this.held.values()) {
      const record = collections.get(name)?.get(id);
      if (record) return record;
    }
    return undefined;
  }

  private recordsOf(held: Held, subscription: number, name: string): Map<string, DataRecord> {
    const collections = entryOf(held, subscription, () => new Map<string, Map<string, DataRecord>>());
    return entryOf(collections, name, () => new Map<string, DataRecord>());
  }
}

function entryOf<Key, Value>(map: Map<Key, Value>, key: Key, make: () => Value): Value {
  let value = map.get(key);
  if (value === undefined) map.set(key, (value = make()));
  return value;
}
