import { copyData, sameData } from "../../imports/lib/plainData";
import { newRecordId } from "../../types/newRecordId";
import { Reports } from "../reports";
import { Query } from "./Query";
import type { FindOptions, Observer, QuerySource } from "./Query";
import { project } from "./selector";
import type { Selector } from "./selector";

export interface Document {
  _id: string;
}

/** Fields to set in the records found; the others stay. */
export class Merge<T> {
  constructor(readonly fields: Partial<T>) {}
}

/** A change that sets some fields; an absent value is stored as null. */
export function merge<T>(fields: Partial<T>): Merge<T> {
  return new Merge(fields);
}

export type Change<T> = Merge<T> | (Omit<T, "_id"> & { _id?: string });

export interface Cursor<T> {
  fetch(): T[];
  count(): number;
  forEach(fn: (document: T) => void): void;
  map<Result>(fn: (document: T) => Result): Result[];
  /** Reports all present documents as added during the call. */
  observe(observer: Observer<T>): { stop(): void };
}

/** What anyone may do with a collection that belongs to the server. */
export interface ReadableCollection<T> {
  find(selector?: Selector, options?: FindOptions<T>): Cursor<T>;
  findOne(selector: Selector, options?: FindOptions<T>): T | undefined;
}

/**
 * Documents in memory. The stored records are never changed, only replaced; results are deep copies,
 * which callers may sort and mark. Whoever read a result runs again when that result differs.
 */
export class Collection<T extends Document> implements ReadableCollection<T>, QuerySource<T> {
  /** May be changed without notice; call `recompute` and `drain` afterwards. */
  readonly documents = new Map<string, T>();
  readonly queries = new Set<Query<T>>();
  revision = 0;
  private readonly changedQueries = new Set<Query<T>>();
  private draining = false;

  find(selector: Selector = {}, options: FindOptions<T> = {}): Cursor<T> {
    const copy = copier(options);
    const read = () => {
      const query = new Query(this, selector, options);
      query.depend();
      return query.results;
    };
    return {
      fetch: () => read().map(copy),
      count: () => read().length,
      forEach: (fn) => read().forEach((record) => fn(copy(record))),
      map: (fn) => read().map((record) => fn(copy(record))),
      observe: (observer) => new Query(this, selector, options).observe(observer, copy),
    };
  }

  findOne(selector: Selector, options: FindOptions<T> = {}): T | undefined {
    const query = new Query(this, selector, options, true);
    query.depend();
    const record = query.results[0];
    return record && copier(options)(record);
  }

  insert(record: Omit<T, "_id"> & { _id?: string }): string {
    const _id = record._id || newRecordId();
    if (this.documents.has(_id)) throw new Error("There is a document with the id " + _id);
    this.apply([copyData({ ...record, _id } as T)]);
    return _id;
  }

  /** Changes all documents found. */
  update(selector: Selector, change: Change<T>): number {
    const found = new Query(this, selector).results;
    this.apply(found.map((record) => changed(record, change)));
    return found.length;
  }

  upsert(selector: Selector, change: Change<T>): number {
    const count = this.update(selector, change);
    if (count > 0) return count;
    const given = typeof selector === "string" ? { _id: selector } : selector;
    this.insert(changed({ ...given, _id: (given._id as string) || newRecordId() } as T, change));
    return 1;
  }

  remove(selector: Selector): number {
    const ids = new Query(this, selector).results.map((record) => record._id);
    this.apply([], ids);
    return ids.length;
  }

  /** Puts and removes many documents as one change. The records belong to the collection from then on. */
  apply(put: readonly T[], removed: readonly string[] = []): void {
    for (const id of removed) this.documents.delete(id);
    for (const record of put)
      if (!sameData(this.documents.get(record._id), record)) this.documents.set(record._id, record);
    this.recomputeAll();
  }

  /** Brings one live query up to date; its readers and observers hear of it with `drain`. */
  recompute(query: Query<T>): void {
    this.revision++;
    if (query.refresh()) this.changedQueries.add(query);
  }

  recomputeAll(): void {
    this.revision++;
    for (const query of this.queries) if (query.refresh()) this.changedQueries.add(query);
    this.drain();
  }

  drain(): void {
    // An observer that writes joins the running round.
    if (this.draining) return;
    this.draining = true;
    try {
      for (const query of this.changedQueries) {
        this.changedQueries.delete(query);
        query.changed();
        try {
          query.notifyObservers(copier(query.options));
        } catch (error) {
          // One faulty observer must not keep the change from the others, nor from whoever made it.
          Reports.exception(error);
        }
      }
    } finally {
      this.draining = false;
    }
  }
}

function changed<T extends Document>(record: T, change: Change<T>): T {
  if (!(change instanceof Merge)) return copyData({ ...change, _id: record._id } as T);
  const result = { ...record } as Record<string, unknown>;
  for (const [name, value] of Object.entries(change.fields)) result[name] = copyData(value ?? null);
  return { ...result, _id: record._id } as T;
}

function copier<T extends Document>({ fields }: FindOptions<T>): (record: T) => T {
  return fields ? (record) => copyData(project(record, fields)) as unknown as T : copyData;
}
