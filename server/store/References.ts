/*
 * Stores the references of songs, with song and owner in columns and the rest as dated JSON, and
 * in a second table which references a user has hidden. A NULL owner is read back as a missing
 * `userId`. Writes need a surrounding `Database.change`, but they touch no record, so by
 * themselves they cause no call to its listeners.
 */
import { fromDatedJson, toDatedJson } from "../../types/datedJson";
import type { SongReference } from "../../types/SongReference";
import type { Database } from "./Database";

interface ReferenceRow {
  id: string;
  song: string;
  owner: string | null;
  doc: string;
}

const columns = "id, song, owner, doc";

/** Links that users have attached to songs; those without an owner are public. */
export class References {
  constructor(private readonly database: Database) {}

  find(id: string): SongReference | undefined {
    const row = this.database.row<ReferenceRow>(`SELECT ${columns} FROM refs WHERE id = ?`, id);
    return row && songReference(row);
  }

  ofSong(song: string): SongReference[] {
    return this.database
      .rows<ReferenceRow>(`SELECT ${columns} FROM refs WHERE song = ? ORDER BY rowid`, song)
      .map(songReference);
  }

  insert({ _id, songId, userId, ...doc }: SongReference): void {
    this.database.run(
      "INSERT INTO refs (id, song, owner, doc) VALUES (?, ?, ?, ?)",
      _id,
      songId,
      userId ?? null,
      toDatedJson(doc),
    );
  }

  makePublic(id: string): void {
    // The condition on the owner matters when this runs twice: without it, the second run would
    // overwrite `former_owner` with NULL.
    this.database.run(
      "UPDATE refs SET former_owner = owner, owner = NULL WHERE id = ? AND owner IS NOT NULL",
      id,
    );
  }

  remove(id: string): void {
    this.database.run("DELETE FROM refs WHERE id = ?", id);
    // Rows in `hidden_refs` name the reference by id and would otherwise outlast it.
    this.database.run("DELETE FROM hidden_refs WHERE ref = ?", id);
  }

  hide(user: string, song: string, id: string): void {
    this.database.run("INSERT OR IGNORE INTO hidden_refs (user, ref, song) VALUES (?, ?, ?)", user, id, song);
  }

  hiddenBy(user: string, song: string): string[] {
    return this.database
      .rows<{ ref: string }>("SELECT ref FROM hidden_refs WHERE user = ? AND song = ?", user, song)
      .map(({ ref }) => ref);
  }

  /** Removes what a user who leaves has hidden, and their own links on other people's songs. */
  forgetUser(user: string): void {
    this.database.run("DELETE FROM hidden_refs WHERE user = ?", user);
    // A link on a song the user owns stays. One on another's song goes, and so does one whose song
    // no longer exists, since the subquery finds no row for it.
    this.database.run(
      `DELETE FROM refs WHERE owner = ? AND NOT EXISTS
         (SELECT 1 FROM songs WHERE songs.id = refs.song AND songs.owner = ?)`,
      user,
      user,
    );
  }
}

function songReference({ id, song, owner, doc }: ReferenceRow): SongReference {
  return {
    _id: id,
    songId: song,
    ...(owner !== null && { userId: owner }),
    ...(fromDatedJson(doc) as Omit<SongReference, "_id" | "songId" | "userId">),
  };
}
