import { createHash } from "node:crypto";
import type { Subscription } from "./Feed";
import type { Publication } from "./Publication";

/** A record on its way: its id and its JSON text. */
export type RecordText = [id: string, text: string];

/** Id and hash of each record that a page holds. */
type Held = Map<string, string>;

const recordsAMessage = 1000;

/** One publication as one user sees it, and what the user's pages were last sent of it. */
export class Copy {
  readonly subscriptions = new Set<Subscription>();
  private held: Held = new Map();
  private firstParts: string[] | null = null;

  constructor(
    readonly publication: Publication,
    /** Null for signed-out pages and for what everybody shares. */
    readonly user: string | null,
  ) {}

  /** Whether the record must be looked at: it is held, or its present readers include this user. */
  mayShow(id: string, readers: string[] | undefined): boolean {
    return !readers || this.held.has(id) || (this.user !== null && readers.includes(this.user));
  }

  /** Takes all records as they are now; gives what the pages lack. */
  replace(records: RecordText[]): string | undefined {
    const { held, part } = this.compare(this.held, records);
    this.held = held;
    if (part) this.firstParts = null;
    return part;
  }

  /** Takes some records as they are now, without a text when they are not shown. */
  update(records: [id: string, text: string | undefined][]): string | undefined {
    const put: string[] = [];
    const del: string[] = [];
    for (const [id, text] of records) {
      if (text === undefined) {
        if (this.held.delete(id)) del.push(id);
        continue;
      }
      const hash = hashOf(text);
      if (this.held.get(id) === hash) continue;
      this.held.set(id, hash);
      put.push(text);
    }
    const part = this.part(put, del);
    if (part) this.firstParts = null;
    return part;
  }

  /** What a page that holds `before` must be sent to hold these records. */
  differenceFrom(before: Copy, records: RecordText[]): string | undefined {
    return this.compare(before.held, records).part;
  }

  /** All records for a page that holds none. Kept for what everybody shares, until something changes. */
  first(read: () => RecordText[]): string[] {
    if (this.firstParts) return this.firstParts;
    const texts = read().map(([, text]) => text);
    const parts: string[] = [];
    for (let start = 0; start < texts.length; start += recordsAMessage)
      parts.push(this.part(texts.slice(start, start + recordsAMessage), [])!);
    if (this.publication.shared) this.firstParts = parts;
    return parts;
  }

  private compare(before: Held, records: RecordText[]): { held: Held; part: string | undefined } {
    const held: Held = new Map();
    const put: string[] = [];
    for (const [id, text] of records) {
      const hash = hashOf(text);
      held.set(id, hash);
      if (before.get(id) !== hash) put.push(text);
    }
    const del = [...before.keys()].filter((id) => !held.has(id));
    return { held, part: this.part(put, del) };
  }

  /** The change as JSON text without its beginning, which names the page's subscription. */
  private part(put: string[], del: string[]): string | undefined {
    if (put.length === 0 && del.length === 0) return undefined;
    return (
      `,"c":${JSON.stringify(this.publication.collection)}` +
      (put.length > 0 ? `,"put":[${put.join()}]` : "") +
      (del.length > 0 ? `,"del":${JSON.stringify(del)}` : "") +
      "}"
    );
  }
}

export function changeText(subscription: number, part: string): string {
  return `{"s":${subscription}${part}`;
}

function hashOf(text: string): string {
  return createHash("sha1").update(text).digest("base64");
}
