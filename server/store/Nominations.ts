/*
 * Keeps one nomination for a song, with the song id in a column and the rest as dated JSON.
 * `insert` and `finish` both save through `write`, which replaces the whole row, so `finish` first
 * reads what is stored and carries it over.
 */
import { fromDatedJson, toDatedJson } from "../../types/datedJson";
import type { Nomination } from "../../types/Nomination";
import type { Database } from "./Database";

/** Names are added when it is sent. */
export type StoredNomination = Omit<Nomination, "_id" | "userFirst" | "userLast" | "song">;

type NominationDoc = Omit<StoredNomination, "songId">;

interface NominationRow {
  song: string;
  doc: string;
}

/** Proposals to make songs public, one a song. */
export class Nominations {
  constructor(private readonly database: Database) {}

  find(song: string): StoredNomination | undefined {
    const row = this.database.row<NominationRow>("SELECT song, doc FROM nominations WHERE song = ?", song);
    return row && storedNomination(row);
  }

  all(): StoredNomination[] {
    return this.database.rows<NominationRow>("SELECT song, doc FROM nominations").map(storedNomination);
  }

  insert(song: string, user: string): void {
    // A new nomination has no `status`; `finish` adds one.
    const doc: NominationDoc = { userId: user, createdAt: new Date(this.database.clock.now()) };
    this.write(song, doc);
  }

  finish(song: string): void {
    const nomination = this.find(song);
    // A song that was never nominated is left alone, with nothing written or touched.
    if (!nomination) return;
    const { songId, ...doc } = nomination;
    const now = new Date(this.database.clock.now());
    this.write(songId, { ...doc, status: "public", updatedAt: now, finalizedAt: now });
  }

  private write(song: string, doc: NominationDoc): void {
    // Nominating a song again replaces its earlier row, including the status and times of a
    // finished one.
    this.database.run("INSERT OR REPLACE INTO nominations (song, doc) VALUES (?, ?)", song, toDatedJson(doc));
    this.database.touch("nominations", song);
  }
}

function storedNomination({ song, doc }: NominationRow): StoredNomination {
  return { songId: song, ...(fromDatedJson(doc) as NominationDoc) };
}
