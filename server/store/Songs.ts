/*
 * Keeps songs in the `songs` table: id, owner, name and times have columns, and the rest of the
 * content is JSON in `doc`. `find` puts the two halves together again, while the index methods
 * leave `doc` unread. Each write is followed by `touch`, which marks the song as changed, and
 * writes belong inside a `change` of the store. Times are milliseconds in the rows and `Date`
 * outside.
 */
import { fromDatedJson, toDatedJson } from "../../types/datedJson";
import type { SongRecord } from "../../types/schemas/SongSchema";
import { changeTime } from "./changeTime";
import type { Database } from "./Database";

/** What the editor makes of a song. */
export type SongContent = Omit<
  SongRecord,
  "userId" | "userFirst" | "userLast" | "originalUserId" | "createdAt" | "updatedAt"
>;

/** What the server says of a song or medley. Songs without owner are public. */
export interface Identity {
  _id: string;
  userId?: string;
  createdAt: Date;
  updatedAt: Date;
}

export type StoredSong = Identity & SongContent;

/** What lists and indexes show of a song or medley. */
export interface IndexEntry {
  _id: string;
  name: string;
  updatedAt: Date;
  userId?: string;
}

export interface IndexRow {
  id: string;
  name: string;
  updated: number;
  owner: string | null;
}

interface SongRow extends IndexRow {
  created: number;
  doc: string;
}

export class Songs {
  constructor(private readonly database: Database) {}

  find(id: string): StoredSong | undefined {
    const row = this.row(id);
    if (!row) return undefined;
    const { _id, name, updatedAt, userId } = indexEntry(row);
    const doc = fromDatedJson(row.doc) as Omit<SongContent, "name">;
    // Owner and times come after `doc`, so the columns win over members of the same name in it. A
    // public song gets no `userId` at all.
    return { _id, name, ...doc, ...(userId && { userId }), createdAt: new Date(row.created), updatedAt };
  }

  index(id: string): IndexEntry | undefined {
    const row = this.database.row<IndexRow>("SELECT id, name, updated, owner FROM songs WHERE id = ?", id);
    return row && indexEntry(row);
  }

  /** The songs of one owner; null stands for the public ones. */
  indexOf(owner: string | null): IndexEntry[] {
    // `IS` also matches NULL with NULL; with `=` a null owner would find no rows.
    return this.database
      .rows<IndexRow>("SELECT id, name, updated, owner FROM songs WHERE owner IS ?", owner)
      .map(indexEntry);
  }

  wholeIndex(): IndexEntry[] {
    return this.database.rows<IndexRow>("SELECT id, name, updated, owner FROM songs").map(indexEntry);
  }

  insert(song: Identity, { name, ...content }: SongContent): void {
    this.database.run(
      "INSERT INTO songs (id, owner, name, created, updated, doc) VALUES (?, ?, ?, ?, ?, ?)",
      song._id,
      song.userId ?? null,
      name,
      song.createdAt.getTime(),
      song.updatedAt.getTime(),
      toDatedJson(content),
    );
    this.database.touch("songs", song._id);
  }

  /** Replaces what the editor made. Gives the time of the last change, which is the old one if there is none. */
  update({ _id, createdAt, updatedAt }: Omit<Identity, "userId">, { name, ...content }: SongContent): Date {
    // The song must exist: without a row the comparison below throws.
    const row = this.row(_id)!;
    const doc = toDatedJson(content);
    if (row.name === name && row.created === createdAt.getTime() && row.doc === doc)
      return new Date(row.updated);
    // With 1000 stored and 5000 now, a sent 3000 is kept, while 1000 or 9000 gives 5000. With 7000
    // stored the result is 7001, so the time grows even if the clock lags behind.
    const changed = changeTime(updatedAt, row.updated, this.database.clock.now());
    this.database.run(
      "UPDATE songs SET name = ?, created = ?, updated = ?, doc = ? WHERE id = ?",
      name,
      createdAt.getTime(),
      changed.getTime(),
      doc,
      _id,
    );
    this.database.touch("songs", _id);
    return changed;
  }

  makePublic(id: string): void {
    // SQLite takes the old row for all assignments, so `former_owner` gets the owner that is being
    // cleared. The last condition keeps a second call from overwriting it with NULL.
    this.database.run(
      `UPDATE songs SET former_owner = owner, owner = NULL, updated = max(updated + 1, ?)
       WHERE id = ? AND owner IS NOT NULL`,
      this.database.clock.now(),
      id,
    );
    this.database.touch("songs", id);
  }

  /** Owner and former owner: whose links to the song everybody may see. */
  makers(id: string): string[] {
    const row = this.database.row<{ owner: string | null; former_owner: string | null }>(
      "SELECT owner, former_owner FROM songs WHERE id = ?",
      id,
    );
    // An unknown song gives an empty list, and a null owner or former owner drops out.
    return [row?.owner, row?.former_owner].filter((maker) => typeof maker === "string");
  }

  remove(id: string): void {
    this.database.run("DELETE FROM songs WHERE id = ?", id);
    this.database.touch("songs", id);
  }

  private row(id: string): SongRow | undefined {
    return this.database.row("SELECT id, name, updated, owner, created, doc FROM songs WHERE id = ?", id);
  }
}

export function indexEntry({ id, name, updated, owner }: IndexRow): IndexEntry {
  return { _id: id, name, updatedAt: new Date(updated), ...(owner !== null && { userId: owner }) };
}
