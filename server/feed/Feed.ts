import { toDatedJson } from "../../types/datedJson";
import type { Touched } from "../store/Database";
import type { Store } from "../store/Store";
import { changeText, Copy, type RecordText } from "./Copy";
import type { Publication } from "./Publication";
import { withShowing } from "./showing";

/** A page that holds copies of records. */
export interface Reader {
  /** Takes the changes of one transaction, each as JSON text. */
  changed(changes: string[]): void;
}

export interface Subscription {
  reader: Reader;
  /** The page's number for it; 0 is its own user's record. */
  id: number;
  copy: Copy;
}

/** Keeps what pages hold equal to what is stored. */
export class Feed {
  private readonly copies = new Map<Publication, Map<string | null, Copy>>();

  constructor(
    private readonly store: Store,
    publications: Publication[],
  ) {
    for (const publication of publications) this.copies.set(publication, new Map());
  }

  /** Opens a subscription; `first` holds the records it begins with, as JSON texts of changes. */
  subscribe(
    reader: Reader,
    id: number,
    name: string,
    user: string | null,
  ): { subscription: Subscription; first: string[] } | undefined {
    const publication = [...this.copies.keys()].find((each) => each.name === name);
    if (!publication) return undefined;
    const copy = this.copyFor(publication, user);
    const first = copy.first(() => this.reread(copy)).map((part) => changeText(id, part));
    const subscription = { reader, id, copy };
    copy.subscriptions.add(subscription);
    return { subscription, first };
  }

  /** Moves a page's subscriptions to another user; gives all that differs for the page. */
  changeUser(subscriptions: Iterable<Subscription>, user: string | null): string[] {
    const changes: string[] = [];
    for (const subscription of subscriptions) {
      const before = subscription.copy;
      if (before.publication.shared) continue;
      const after = this.copyFor(before.publication, user);
      const part = after.differenceFrom(before, this.reread(after));
      if (part) changes.push(changeText(subscription.id, part));
      this.close(subscription);
      subscription.copy = after;
      after.subscriptions.add(subscription);
    }
    return changes;
  }

  close(subscription: Subscription): void {
    const { copy } = subscription;
    copy.subscriptions.delete(subscription);
    if (copy.subscriptions.size === 0 && !copy.publication.shared)
      this.copies.get(copy.publication)!.delete(copy.user);
  }

  /** Sends what a transaction has changed, each page's share in one message. */
  follow(touched: Touched): void {
    const all = withShowing(this.store, touched);
    const userById = remember((id: string) => this.store.users.find(id) ?? null);
    const outgoing = new Outgoing();
    for (const [publication, copies] of this.copies) {
      const ids = [...(all.get(publication.collection) ?? [])];
      if (ids.length === 0 || copies.size === 0) continue;
      const readers = ids.map((id) => publication.readers?.(this.store, id));
      for (const copy of copies.values()) {
        const asked = ids.filter((id, index) => copy.mayShow(id, readers[index]));
        if (asked.length === 0) continue;
        const user = copy.user === null ? null : userById(copy.user);
        const records = asked.map((id): [string, string | undefined] => {
          const record = publication.one(this.store, user, id);
          return [id, record && toDatedJson(record)];
        });
        outgoing.add(copy, copy.update(records));
      }
    }
    outgoing.send();
  }

  /** Compares everything afresh, giving way to other work in between. */
  async refresh(which: (publication: Publication) => boolean = () => true): Promise<void> {
    for (const [publication, copies] of this.copies) {
      if (!which(publication)) continue;
      for (const copy of [...copies.values()]) {
        this.reread(copy);
        await new Promise(setImmediate);
      }
    }
  }

  private copyFor(publication: Publication, user: string | null): Copy {
    const copies = this.copies.get(publication)!;
    const key = publication.shared ? null : user;
    let copy = copies.get(key);
    if (!copy) copies.set(key, (copy = new Copy(publication, key)));
    return copy;
  }

  /** Reads all records anew. Pages that hold the copy already are sent what another process has changed. */
  private reread(copy: Copy): RecordText[] {
    const user = copy.user === null ? null : (this.store.users.find(copy.user) ?? null);
    const records = copy.publication
      .all(this.store, user)
      .map((record): RecordText => [record._id, toDatedJson(record)]);
    const outgoing = new Outgoing();
    outgoing.add(copy, copy.replace(records));
    outgoing.send();
    return records;
  }
}

/** Gathers the changes of each page, which draws them in one step. */
class Outgoing {
  private readonly changes = new Map<Reader, string[]>();

  add(copy: Copy, part: string | undefined): void {
    if (!part) return;
    for (const { reader, id } of copy.subscriptions) {
      const change = changeText(id, part);
      const changes = this.changes.get(reader);
      if (changes) changes.push(change);
      else this.changes.set(reader, [change]);
    }
  }

  send(): void {
    for (const [reader, changes] of this.changes) reader.changed(changes);
  }
}

function remember<Key, Value>(find: (key: Key) => Value): (key: Key) => Value {
  const found = new Map<Key, Value>();
  return (key) => {
    if (!found.has(key)) found.set(key, find(key));
    return found.get(key)!;
  };
}
