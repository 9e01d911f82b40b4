/*
 * Stores medleys in two tables: one row for the medley, with name, owner and times in columns and
 * the other content as dated JSON, and one row for each song in it, ordered by position. `find`
 * joins both into one object, while `insert` and `update` take the content apart again.
 * `writeEntries` replaces all songs of a medley and touches nothing itself, so its callers touch
 * the medley afterwards.
 */
import { fromDatedJson, toDatedJson } from "../../types/datedJson";
import type { SerializedBandSettings } from "../../types/SerializedBandSettings";
import type { MedleyRecord, MedleySongRecord } from "../../types/schemas/MedleySchema";
import { changeTime } from "./changeTime";
import type { Database } from "./Database";
import { indexEntry, type Identity, type IndexEntry, type IndexRow } from "./Songs";

/** A song's settings in the medley; what belongs to the song itself is added when the medley is sent. */
export type MedleyEntry = Omit<MedleySongRecord, "name" | "userId" | "userFirst" | "userLast" | "updatedAt">;

export interface MedleyContent extends Pick<MedleyRecord, "name" | "customName" | "bpm"> {
  medleySongs: MedleyEntry[];
}

export type StoredMedley = Identity & MedleyContent & { userId: string };

interface MedleyRow extends IndexRow {
  owner: string;
  created: number;
  doc: string;
}

export class Medleys {
  constructor(private readonly database: Database) {}

  find(id: string): StoredMedley | undefined {
    const row = this.row(id);
    // The entries come from the medley's own rows, so songs that have been deleted are still among
    // them, unlike in `songs`.
    return (
      row && {
        _id: id,
        name: row.name,
        ...(fromDatedJson(row.doc) as Pick<MedleyContent, "customName" | "bpm">),
        medleySongs: this.entries(id),
        userId: row.owner,
        createdAt: new Date(row.created),
        updatedAt: new Date(row.updated),
      }
    );
  }

  index(id: string): IndexEntry | undefined {
    const row = this.database.row<IndexRow>("SELECT id, name, updated, owner FROM medleys WHERE id = ?", id);
    return row && indexEntry(row);
  }

  indexOf(owner: string): IndexEntry[] {
    return this.database
      .rows<IndexRow>("SELECT id, name, updated, owner FROM medleys WHERE owner = ?", owner)
      .map(indexEntry);
  }

  /** The songs of the medley that still exist, in its order. */
  songs(id: string): IndexEntry[] {
    return this.database
      .rows<IndexRow>(
        `SELECT songs.id, songs.name, songs.updated, songs.owner FROM medley_songs
         JOIN songs ON songs.id = medley_songs.song WHERE medley = ? ORDER BY position`,
        id,
      )
      .map(indexEntry);
  }

  withSong(song: string): string[] {
    // A medley can hold the same song at several positions; DISTINCT names it once.
    return this.database
      .rows<{ medley: string }>("SELECT DISTINCT medley FROM medley_songs WHERE song = ?", song)
      .map(({ medley }) => medley);
  }

  insert(medley: Identity & { userId: string }, { name, medleySongs, ...content }: MedleyContent): void {
    this.database.run(
      "INSERT INTO medleys (id, owner, name, created, updated, doc) VALUES (?, ?, ?, ?, ?, ?)",
      medley._id,
      medley.userId,
      name,
      medley.createdAt.getTime(),
      medley.updatedAt.getTime(),
      toDatedJson(content),
    );
    this.writeEntries(medley._id, medleySongs);
    this.database.touch("medleys", medley._id);
  }

  /** Replaces what the user made. Gives the time of the last change, which is the old one if there is none. */
  update(
    { _id, createdAt, updatedAt }: Omit<Identity, "userId">,
    { name, medleySongs, ...content }: MedleyContent,
  ): Date {
    // The medley must exist; its row serves to detect changes and to work out the new time.
    const row = this.row(_id)!;
    const doc = toDatedJson(content);
    // Compares the serialized texts, so a different order of the songs counts as a change too.
    const sameEntries = toDatedJson(this.entries(_id)) === toDatedJson(medleySongs);
    // When all is equal, nothing is written or touched, and the given `updatedAt` is ignored in
    // favour of the stored time.
    if (row.name === name && row.created === createdAt.getTime() && row.doc === doc && sameEntries)
      return new Date(row.updated);
    const changed = changeTime(updatedAt, row.updated, this.database.clock.now());
    this.database.run(
      "UPDATE medleys SET name = ?, created = ?, updated = ?, doc = ? WHERE id = ?",
      name,
      createdAt.getTime(),
      changed.getTime(),
      doc,
      _id,
    );
    // The song rows are deleted and inserted anew as a whole, so this is left out when just the
    // name, a time or the other content differs.
    if (!sameEntries) this.writeEntries(_id, medleySongs);
    this.database.touch("medleys", _id);
    return changed;
  }

  /** Makes pages fetch the medley again. */
  stamp(id: string): void {
    // The time grows with each call, even when the clock is behind the stored value: `updated`
    // 1000 with the clock at 990 gives 1001, with the clock at 2000 it gives 2000.
    this.database.run(
      "UPDATE medleys SET updated = max(updated + 1, ?) WHERE id = ?",
      this.database.clock.now(),
      id,
    );
    this.database.touch("medleys", id);
  }

  remove(id: string): void {
    this.database.run("DELETE FROM medley_songs WHERE medley = ?", id);
    this.database.run("DELETE FROM medleys WHERE id = ?", id);
    this.database.touch("medleys", id);
  }

  /** Gives the user's medleys that play with the preset its settings instead. */
  replacePreset(user: string, presetId: string, band: SerializedBandSettings | undefined): void {
    // The preset id of an entry lives inside its JSON, hence `json_extract`. DISTINCT gives a
    // medley once even if several of its songs use the preset, so it is rewritten and stamped
    // once.
    const medleys = this.database.rows<{ id: string }>(
      `SELECT DISTINCT medleys.id FROM medleys JOIN medley_songs ON medley_songs.medley = medleys.id
       WHERE owner = ? AND json_extract(medley_songs.doc, '$.presetId') = ?`,
      user,
      presetId,
    );
    for (const { id } of medleys) {
      this.writeEntries(
        id,
        this.entries(id).map((entry) => {
          // Entries with another preset, or none, are written back unchanged, since `writeEntries`
          // needs the complete medley.
          if (entry.presetId !== presetId) return entry;
          const { presetId: _gone, ...rest } = entry;
          // Without `band` the entry just loses its preset id and keeps its other settings.
          return band ? { ...rest, band } : rest;
        }),
      );
      this.stamp(id);
    }
  }

  private row(id: string): MedleyRow | undefined {
    return this.database.row("SELECT id, name, updated, owner, created, doc FROM medleys WHERE id = ?", id);
  }

  private entries(id: string): MedleyEntry[] {
    return this.database
      .rows<{ song: string; doc: string }>(
        "SELECT song, doc FROM medley_songs WHERE medley = ? ORDER BY position",
        id,
      )
      .map(({ song, doc }) => ({ _id: song, ...(fromDatedJson(doc) as Omit<MedleyEntry, "_id">) }));
  }

  private writeEntries(id: string, entries: MedleyEntry[]): void {
    // Without this the old entries would remain among the new ones. Callers that build on the
    // stored entries must read them before the call, as `replacePreset` does in its argument.
    this.database.run("DELETE FROM medley_songs WHERE medley = ?", id);
    // Positions are numbered afresh from 0. The song id goes into its own column, where `withSong`
    // and `songs` can match it, and `entries` puts it back as `_id`.
    for (const [position, { _id, ...settings }] of entries.entries())
      this.database.run(
        "INSERT INTO medley_songs (medley, position, song, doc) VALUES (?, ?, ?, ?)",
        id,
        position,
        _id,
        toDatedJson(settings),
      );
  }
}
