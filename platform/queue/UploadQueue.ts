import { copyData, sameData } from "../../imports/lib/plainData";
import { Account, connection } from "../connection";
import { openStore } from "../device";
import type { Store } from "../device";
import { ToastAlert } from "../dialogs";
import { checkOfflineStorageAvailable } from "../offline";
import { autorun, Dependency, nonreactive, ReactiveValue } from "../reactive";
import { Reports } from "../reports";
import { MethodError } from "../../types/MethodError";

export type ChangeKind = "insert" | "update" | "remove";

export interface QueuedChange<T> {
  kind: ChangeKind;
  id: string;
  record: T;
}

interface Entry<T> extends QueuedChange<T> {
  user: string;
}

export interface UploadQueueOptions<T> {
  /** Device databases: one for all changes, or one each. */
  databases: string | Record<ChangeKind, string>;
  /** Calls to the server, without retry. An insertion answers with the id given by the server. */
  send: {
    insert?(record: T, id: string): Promise<unknown>;
    update(record: T, id: string): Promise<unknown>;
    remove(id: string): Promise<unknown>;
  };
  /** What remains of a waiting record and a later one; by default the later one. */
  merge?(queued: T, next: T): T;
  /** Seconds after a success and after a failure. */
  pause: readonly [success: number, failure: number];
  /** Shown when sending fails for want of a connection. */
  toast?: string;
  /** Reactive; true keeps everything back. */
  hold?(): boolean;
  onNewId?(old: string, id: string): void;
}

/** Failures that another try may mend. All others are refusals. */
const passingFailures = new Set(["invocation-failed", "server-error", "too-many-requests"]);

/**
 * Changes on their way to the server. They are kept on the device until the server has them, and sent
 * under the user who made them only, since two people may share a device.
 */
export class UploadQueue<T> {
  private readonly all = new Map<string, Entry<T>>();
  private readonly changed = new Dependency();
  private readonly isLoaded = new ReactiveValue(false);
  private readonly busy = new ReactiveValue(false);
  private readonly inFlight = new Set<string>();
  /** Refused by the server as they are. */
  private readonly refused = new Map<string, Entry<T>>();
  /** Read from the device, where other open pages read them too. */
  private readonly found = new WeakSet<Entry<T>>();
  private stores: Record<ChangeKind, Store<Entry<T>>> | null = null;
  private lastStep: Promise<unknown>;

  constructor(private readonly options: UploadQueueOptions<T>) {
    this.lastStep = this.load();
  }

  /** Sends from now on, whenever the page is connected and somebody is signed in. */
  start(): void {
    autorun(
      () => {
        const user = Account.userId();
        if (this.busy.get() || !this.loaded() || !connection.connected() || !user) return;
        if (this.options.hold?.()) return;
        this.changed.depend();
        const entries = this.entriesOf(user).filter((entry) => !this.isRefused(entry));
        if (entries.length > 0) void nonreactive(() => this.sendAll(entries));
      },
      { detached: true },
    );
  }

  loaded(): boolean {
    return this.isLoaded.get();
  }

  /** Shows at once; resolves when it is on the device. */
  add(kind: ChangeKind, id: string, record: T): Promise<void> {
    const user = nonreactive(() => Account.userId());
    if (!user) return Promise.reject(new Error("Nobody is signed in"));
    const key = keyOf(user, id);
    // A copy, or a record changed in place would seem to be what was sent.
    this.put(key, this.join(this.all.get(key), { kind, id, record: copyData(record), user }));
    return this.store(key);
  }

  entries(): QueuedChange<T>[] {
    this.changed.depend();
    const user = Account.userId();
    return user ? this.entriesOf(user) : [];
  }

  get(id: string): QueuedChange<T> | undefined {
    this.changed.depend();
    const user = Account.userId();
    return user ? this.all.get(keyOf(user, id)) : undefined;
  }

  /** While it does, every save of the record goes through the queue, or the older version would win. */
  holds(id: string): boolean {
    return this.get(id) !== undefined;
  }

  /** How many are still to be sent; what the server refused is not counted. */
  count(): number {
    return (this.entries() as Entry<T>[]).filter((entry) => !this.isRefused(entry)).length;
  }

  private join(before: Entry<T> | undefined, next: Entry<T>): Entry<T> | null {
    if (!before) return next;
    // Its insertion may be with the server already, so the removal must follow.
    if (before.kind === "insert" && next.kind === "remove")
      return this.inFlight.has(keyOf(next.user, next.id)) ? next : null;
    if (before.kind === "remove" || next.kind === "remove") return next;
    const record = this.options.merge?.(before.record, next.record) ?? next.record;
    return { ...next, kind: before.kind, record };
  }

  private async sendAll(due: Entry<T>[]): Promise<void> {
    this.busy.set(true);
    const stillDue = await Promise.all(due.map((entry) => this.isStillDue(entry)));
    const entries = due.filter((_, i) => stillDue[i]);
    const [afterSuccess, afterFailure] = this.options.pause;
    const inserts = entries.filter(({ kind }) => kind === "insert");
    const others = entries.filter(({ kind }) => kind !== "insert");
    const results = await Promise.all([...inserts, ...others].map((entry) => this.send(entry)));
    const failed = results.includes(false);
    if (failed && this.options.toast) ToastAlert.alert(this.options.toast);
    setTimeout(() => this.busy.set(false), (failed ? afterFailure : afterSuccess) * 1000);
  }

  /** Another page may have sent or changed it since; sent from here, it would undo what came later. */
  private async isStillDue(entry: Entry<T>): Promise<boolean> {
    if (!this.found.has(entry)) return true;
    const key = keyOf(entry.user, entry.id);
    try {
      const now = await this.stores![entry.kind].get(key);
      if (this.all.get(key) !== entry) return false;
      if (sameData(now, entry)) return true;
      if (now) this.found.add(now);
      this.put(key, now ?? null);
      return false;
    } catch (error) {
      Reports.exception(error);
      return true;
    }
  }

  /** False when it should be tried again. */
  private async send(entry: Entry<T>): Promise<boolean> {
    const key = keyOf(entry.user, entry.id);
    this.inFlight.add(key);
    try {
      const answer = await this.call(entry);
      this.inFlight.delete(key);
      this.settle(entry, typeof answer === "string" ? answer : entry.id);
      return true;
    } catch (error) {
      this.inFlight.delete(key);
      // Refused because somebody else has signed in meanwhile; it waits for its own user.
      if (Account.userId() !== entry.user) return true;
      Reports.exception(error);
      if (!(error instanceof MethodError) || passingFailures.has(error.error)) return false;
      this.refused.set(key, entry);
      this.changed.changed();
      ToastAlert.alert(error.reason);
      return true;
    }
  }

  private call({ kind, id, record }: Entry<T>): Promise<unknown> {
    const { insert, update, remove } = this.options.send;
    if (kind === "remove") return remove(id);
    return kind === "insert" && insert ? insert(record, id) : update(record, id);
  }

  /** The entry goes only if it still is what was sent; what changed meanwhile follows. */
  private settle(sent: Entry<T>, id: string): void {
    const key = keyOf(sent.user, sent.id);
    const now = this.all.get(key);
    const isRenamed = sent.kind === "insert" && id !== sent.id;
    if (now) {
      let rest: Entry<T> | null = null;
      if (!sameData(now, sent)) rest = { ...now, id, kind: now.kind === "insert" ? "update" : now.kind };
      this.put(key, isRenamed ? null : rest);
      if (isRenamed && rest) {
        this.put(keyOf(rest.user, id), rest);
        void this.store(keyOf(rest.user, id));
      }
      void this.store(key);
    }
    if (isRenamed) this.options.onNewId?.(sent.id, id);
  }

  private put(key: string, entry: Entry<T> | null): void {
    if (entry) this.all.set(key, entry);
    else this.all.delete(key);
    this.changed.changed();
  }

  private entriesOf(user: string): Entry<T>[] {
    return [...this.all.values()].filter((entry) => entry.user === user);
  }

  private isRefused(entry: Entry<T>): boolean {
    const refused = this.refused.get(keyOf(entry.user, entry.id));
    return refused !== undefined && sameData(refused, entry);
  }

  private async load(): Promise<void> {
    if (await checkOfflineStorageAvailable()) {
      this.stores = openStores(this.options.databases);
      await this.readDevice().catch((error: unknown) => Reports.exception(error));
    }
    this.isLoaded.set(true);
  }

  /** What was added before the device had answered stays, joined to what it had kept. */
  private async readDevice(): Promise<void> {
    const { remove, insert, update } = this.stores!;
    const kept = new Map<string, Entry<T>>();
    const doubled = new Set<string>();
    // A page that ended while a change moved left it in two places; then a removal counts least.
    for (const store of new Set([remove, insert, update])) {
      const keys = await store.keys();
      const values = await store.bulkGet(keys);
      keys.forEach((key, i) => {
        if (kept.has(key)) doubled.add(key);
        if (values[i]) kept.set(key, values[i]);
      });
    }
    const early = [...this.all];
    this.all.clear();
    for (const [key, entry] of kept) {
      this.all.set(key, entry);
      this.found.add(entry);
    }
    for (const [key, entry] of early) this.put(key, this.join(kept.get(key), entry));
    this.changed.changed();
    for (const key of doubled) await this.write(key);
  }

  private store(key: string): Promise<void> {
    const step = this.lastStep.then(() => this.write(key));
    this.lastStep = step.catch((error: unknown) => Reports.exception(error));
    return step;
  }

  /** Makes the device hold what the queue holds by now, whatever it was when this was asked for. */
  private async write(key: string): Promise<void> {
    if (!this.stores) return;
    const entry = this.all.get(key);
    const place = entry && this.stores[entry.kind];
    // The new place first: a page that ends in between finds the change twice, not at all never.
    if (entry) await place!.put(key, entry);
    for (const store of new Set(Object.values(this.stores))) if (store !== place) await store.delete(key);
  }
}

function openStores<T>(databases: string | Record<ChangeKind, string>): Record<ChangeKind, Store<T>> {
  if (typeof databases !== "string")
    return {
      insert: openStore(databases.insert),
      update: openStore(databases.update),
      remove: openStore(databases.remove),
    };
  const store = openStore<T>(databases);
  return { insert: store, update: store, remove: store };
}

function keyOf(user: string, id: string): string {
  return `${user}/${id}`;
}
