/*
 * Joins a collection in memory to a store on the device. Reads are answered from memory alone; at
 * the start the stored records are filled in behind what memory already holds. The methods that
 * change documents by selector change memory at once and queue the device work, whose failures are
 * reported but not thrown at the caller. All device work passes through one chain of steps, in
 * which saves that wait together become a single write. observeSource can also feed the mirror
 * from another cursor or collection.
 */
import { copyData, sameData } from "../../imports/lib/plainData";
import { openStore } from "../device";
import type { Store } from "../device";
import { nonreactive, PendingCounter, ReactiveValue, waitUntilReactive } from "../reactive";
import { Reports } from "../reports";
import { throttle } from "../timing";
import { Collection } from "./Collection";
import type { Change, Cursor, Document } from "./Collection";
import type { Selector } from "./selector";

/**
 * decompress must undo compress. Stored and new values are compared in compressed form, so equal
 * records should compress equally, or they are written again.
 */
export interface Compressor {
  compress(record: object): object;
  decompress(record: object): object;
}

export interface GroundedOptions<T extends Document> {
  /** An existing collection to keep on the device, documents included. */
  collection?: Collection<T>;
  /** The member that carries the record's id; `_id` always equals it. */
  idField?: keyof T & string;
  compressor?: Compressor;
}

type Source<T extends Document> = Pick<Cursor<T>, "fetch" | "observe"> | Pick<Collection<T>, "find">;
type ObservableSource<T extends Document> = Pick<Cursor<T>, "fetch" | "observe">;

const invalidateMs = 60;

/**
 * A collection in memory whose contents are mirrored into one device database, so that they are there at
 * the next start, also without a connection.
 */
export class GroundedCollection<T extends Document> {
  /**
   * Counts documents waiting to be written as well as removals and clearings; shutdown waits for
   * it to reach zero.
   */
  readonly pendingWrites = new PendingCounter();
  readonly pendingReads = new PendingCounter();
  readonly find: Collection<T>["find"];
  readonly findOne: Collection<T>["findOne"];
  /** Tells readers of changes made to the memory without notice. */
  readonly invalidate = throttle(() => this._collection.recomputeAll(), invalidateMs);
  private readonly _collection: Collection<T>;
  private readonly idField: (keyof T & string) | undefined;
  private readonly compressor: Compressor | undefined;
  private readonly table: Store<object>;
  private readonly isLoaded = new ReactiveValue(false);
  private sourceHandle: { stop(): void } | null = null;
  /** Device steps run one after another, so that a removal never overtakes a write. */
  private lastStep: Promise<unknown> = Promise.resolve();
  /** Writes that wait for their turn, and share it; a removal closes them. */
  private waiting: { values: Map<string, object>; written: Promise<void> } | null = null;

  constructor(name: string, options: GroundedOptions<T> = {}) {
    if (!name) throw new Error("GroundedCollection requires a collection name");
    this._collection = options.collection ?? new Collection<T>();
    this.idField = options.idField;
    this.compressor = options.compressor;
    this.find = this._collection.find.bind(this._collection);
    this.findOne = this._collection.findOne.bind(this._collection);
    this.table = openStore<object>(name);
    void this.loadDatabase();
  }

  loaded(): boolean {
    return this.isLoaded.get();
  }

  async waitUntilLoaded(): Promise<void> {
    await waitUntilReactive(() => this.loaded());
  }

  /**
   * Memory wins over the device: a record whose id is already present is neither read nor put in.
   */
  async loadDatabase(): Promise<void> {
    await this.step(this.pendingReads, 1, async () => {
      const { documents } = this._collection;
      const keys = (await this.table.keys()).filter((key) => !documents.has(key));
      if (keys.length === 0) return;
      const values = await this.table.bulkGet(keys);
      keys.forEach((key, i) => {
        const value = values[i];
        // Asked again because a document may have come into memory while the values were being
        // read.
        if (value && !documents.has(key)) documents.set(key, this.fromDevice(key, value));
      });
      this.invalidate();
    }).catch(() => {});
    // Set after a failed reading too, so that nobody waits for ever.
    this.isLoaded.set(true);
  }

  /**
   * Puts a copy straight into the map, so the caller may go on changing its document. Readers hear
   * of it through invalidate, which gathers many such calls into fewer recomputations.
   */
  saveDocumentToMemory(document: T): void {
    const _id = this.idOf(document);
    this._collection.documents.set(_id, copyData({ ...document, _id }));
    this.invalidate();
  }

  removeDocumentFromMemory(document: T): void {
    this._collection.documents.delete(this.idOf(document));
    this.invalidate();
  }

  saveDocumentToStorage(document: T): Promise<void> {
    return this.saveBulkDocumentsToStorage([document]);
  }

  /** Writes only what differs from the stored values. */
  saveBulkDocumentsToStorage(documents: readonly T[]): Promise<void> {
    const entries = documents.map((document) => [this.idOf(document), this.toDevice(document)] as const);
    const { values, written } = (this.waiting ??= this.startWriting());
    // A later save of the same document replaces the waiting one: two saves of "a" before the turn
    // comes give one write with the second value. Both are counted, and each call takes off its
    // own share.
    for (const [key, value] of entries) values.set(key, value);
    this.pendingWrites.inc(entries.length);
    return written.finally(() => this.pendingWrites.dec(entries.length));
  }

  private startWriting() {
    const values = new Map<string, object>();
    // Counts 0 because each save that joins counts its own documents. The work starts from a
    // promise callback, so the first caller has filled the map by then.
    const written = this.step(this.pendingWrites, 0, () => {
      // From here on a save must start a new batch, as this map is about to be read. The
      // comparison spares a newer batch, begun after a removal had closed this one.
      if (this.waiting?.values === values) this.waiting = null;
      return this.write([...values]);
    });
    return { values, written };
  }

  /**
   * Reading, comparing and writing share one transaction. The stored values are matched to the
   * entries by position, and when nothing differs nothing is written.
   */
  private write(entries: (readonly [key: string, value: object])[]): Promise<void> {
    return this.table.transaction(async () => {
      const stored = await this.table.bulkGet(entries.map(([key]) => key));
      const differing = entries.filter(([, value], i) => !sameData(stored[i], value));
      if (differing.length > 0) await this.table.bulkPut(differing);
    });
  }

  removeDocumentFromStorage(document: T | string): Promise<void> {
    const key = typeof document === "string" ? document : this.idOf(document);
    // A later save must not join a batch that runs before this removal, or its value would be
    // deleted. Save, remove, save of one id thus becomes write, delete, write.
    this.waiting = null;
    return this.step(this.pendingWrites, 1, () => this.table.delete(key));
  }

  /** Copies what the source holds, and every change of it, to the device; and into memory, unless it is the memory. */
  observeSource(source: Source<T> = this): { stop(): void } {
    this.stopObserver();
    const own = source === this;
    const cursor: ObservableSource<T> = "observe" in source ? source : source.find();
    // The present documents go out as one batch. observe then reports the same ones as added, and
    // settingUp keeps them from being written a second time, while memory still takes them in.
    void this.saveBulkDocumentsToStorage(cursor.fetch()).catch(() => {});
    let settingUp = true;
    const save = (document: T) => {
      if (!own) this.saveDocumentToMemory(document);
      if (!settingUp) void this.saveDocumentToStorage(document).catch(() => {});
    };
    this.sourceHandle = cursor.observe({
      added: save,
      changed: save,
      removed: (document) => {
        if (!own) this.removeDocumentFromMemory(document);
        void this.removeDocumentFromStorage(document).catch(() => {});
      },
    });
    settingUp = false;
    return this.sourceHandle;
  }

  /**
   * Ends only the following of the source; what has been copied stays in memory and on the device.
   */
  stopObserver(): void {
    this.sourceHandle?.stop();
    this.sourceHandle = null;
  }

  /**
   * Failed writes are counted off too, so this ends even when the device refuses them.
   */
  async shutdown(): Promise<void> {
    await waitUntilReactive(() => this.pendingWrites.isZero());
  }

  /**
   * Memory is emptied only after the device step has succeeded; if that fails, the call rejects
   * and the documents stay.
   */
  async clear(): Promise<void> {
    this.waiting = null;
    await this.step(this.pendingWrites, 1, () => this.table.clear());
    this._collection.documents.clear();
    this.invalidate();
  }

  /** Drops every document that none of the lists holds. */
  keep(...lists: Pick<readonly T[], "forEach">[]): void {
    const kept = new Set<string>();
    for (const list of lists) list.forEach((document: T) => kept.add(this.idOf(document)));
    // Goes by the ids in memory: with a, b and c there and the lists [a] and [c], only b goes.
    // Without lists, or with empty ones, all of them go.
    for (const id of [...this._collection.documents.keys()]) {
      if (kept.has(id)) continue;
      this._collection.documents.delete(id);
      void this.removeDocumentFromStorage(id).catch(() => {});
    }
    this.invalidate();
  }

  insert(document: Omit<T, "_id"> & { _id?: string }): string {
    // With idField, that member must be filled in: its text becomes the id, whatever _id was
    // given. An id already in use makes the insert throw before anything is queued for the device.
    const _id = this.idField ? String((document as T)[this.idField]) : document._id;
    const id = this._collection.insert({ ...document, _id });
    this.saveFound([id]);
    return id;
  }

  upsert(selector: Selector, change: Change<T>): number {
    const ids = this.idsOf(selector);
    if (ids.length > 0) return this.update(selector, change);
    // The collection may make up the id and doesn't return it, so the new record is found by
    // comparing the ids before and after.
    const before = new Set(this._collection.documents.keys());
    const count = this._collection.upsert(selector, change);
    this.saveFound([...this._collection.documents.keys()].filter((id) => !before.has(id)));
    return count;
  }

  update(selector: Selector, change: Change<T>): number {
    // Taken before the change, since afterwards the selector may no longer match: setting done to
    // true in all records with done false leaves none to find.
    const ids = this.idsOf(selector);
    const count = this._collection.update(selector, change);
    this.saveFound(ids);
    return count;
  }

  remove(selector: Selector): number {
    // The ids must be read while the documents are still in memory.
    for (const id of this.idsOf(selector)) void this.removeDocumentFromStorage(id).catch(() => {});
    return this._collection.remove(selector);
  }

  private saveFound(ids: readonly string[]): void {
    const documents = ids.map((id) => this._collection.documents.get(id)!);
    if (documents.length > 0) void this.saveBulkDocumentsToStorage(documents).catch(() => {});
  }

  private idsOf(selector: Selector): string[] {
    // Nonreactive, so that a write made inside a reactive computation doesn't make it depend on
    // the records found.
    return nonreactive(() => this._collection.find(selector, { fields: ["_id"] }).map(({ _id }) => _id));
  }

  private idOf(document: T): string {
    return String(this.idField ? document[this.idField] : document._id);
  }

  /**
   * The id is left out because it is the key: with idField "code", { _id: "x", code: "x", n: 1 }
   * is stored under "x" as { n: 1 } before any compression, and fromDevice puts both members back.
   * The deletions touch only a shallow copy.
   */
  private toDevice(document: T): object {
    const value = { ...document } as Record<string, unknown>;
    delete value._id;
    if (this.idField) delete value[this.idField];
    return this.compressor ? this.compressor.compress(value) : value;
  }

  private fromDevice(key: string, value: object): T {
    const record = this.compressor ? this.compressor.decompress(value) : value;
    return { ...record, _id: key, ...(this.idField && { [this.idField]: key }) } as unknown as T;
  }

  /** Counts a device step until it has ended; a failure is reported, and reaches who waits for the step. */
  private step(counter: PendingCounter, count: number, work: () => Promise<void>): Promise<void> {
    counter.inc(count);
    const step = this.lastStep.then(work);
    // The chain goes on from the caught promise, so one failed step doesn't stop those after it.
    // The caller gets the uncaught one, which is why calls that don't wait for it add an empty
    // catch.
    this.lastStep = step.catch((error: unknown) => Reports.exception(error));
    return step.finally(() => counter.dec(count));
  }
}
