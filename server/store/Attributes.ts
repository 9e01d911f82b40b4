/*
 * Stores what each user has chosen for a song, with the preset id in its own column and the other
 * members as dated JSON in `doc`. That split lets SQL count and find the songs that use a preset;
 * `attributesOf` joins the two again on reading. Changes to a song's choices go through `merge`,
 * which reads the row, lays the changes over it and writes the whole back, so it must run inside a
 * `Database.change`.
 */
import { fromDatedJson, toDatedJson } from "../../types/datedJson";
import type { SerializedBandSettings } from "../../types/SerializedBandSettings";
import type { SongUserAttributes, SongUserAttributesRecord } from "../../types/SongUserAttributes";
import type { Database } from "./Database";

interface AttributesRow {
  song: string;
  preset: string | null;
  updated: number;
  doc: string;
}

const columns = "song, preset, updated, doc";

/** What users have chosen for songs. It outlives a song's deletion, since the song may return. */
export class Attributes {
  constructor(private readonly database: Database) {}

  find(user: string, song: string): SongUserAttributesRecord | undefined {
    const row = this.row(user, song);
    return row && attributesRecord(row);
  }

  of(user: string): SongUserAttributesRecord[] {
    return this.database
      .rows<AttributesRow>(`SELECT ${columns} FROM attributes WHERE user = ?`, user)
      .map(attributesRecord);
  }

  usersOf(song: string): string[] {
    return this.database
      .rows<{ user: string }>("SELECT user FROM attributes WHERE song = ?", song)
      .map(({ user }) => user);
  }

  countWithPreset(user: string, presetId: string): number {
    // An aggregate without GROUP BY gives one row even when nothing matches, so the result is 0
    // there and the `!` holds.
    return this.database.row<{ songs: number }>(
      "SELECT count(*) AS songs FROM attributes WHERE user = ? AND preset = ?",
      user,
      presetId,
    )!.songs;
  }

  /** Takes over the members given; null clears one. */
  merge(user: string, song: string, changes: SongUserAttributes): void {
    const stored = this.row(user, song);
    const before = stored && attributesOf(stored);
    // The changes are spread last, so they win over what is stored, and members that end up null
    // or undefined drop out. Stored `{ presetId: "a" }` merged with `{ presetId: null, band }`
    // leaves just `band`, and the preset column becomes NULL.
    const { presetId, ...rest } = Object.fromEntries(
      Object.entries({ ...before, ...changes }).filter(([, value]) => value !== null && value !== undefined),
    ) as SongUserAttributes;
    this.database.run(
      `INSERT INTO attributes (user, song, preset, updated, doc) VALUES (?, ?, ?, ?, ?)
       ON CONFLICT DO UPDATE SET preset = excluded.preset, updated = excluded.updated, doc = excluded.doc`,
      user,
      song,
      presetId ?? null,
      this.database.clock.now(),
      toDatedJson(rest),
    );
    this.database.touch("songUserAttributes", song);
  }

  /** Gives the user's songs that play with the preset its settings instead. */
  replacePreset(user: string, presetId: string, band: SerializedBandSettings | undefined): void {
    const songs = this.database.rows<{ song: string }>(
      "SELECT song FROM attributes WHERE user = ? AND preset = ?",
      user,
      presetId,
    );
    // Without `band` the spread adds nothing, so the preset goes and any `band` already stored
    // stays.
    for (const { song } of songs) this.merge(user, song, { presetId: null, ...(band && { band }) });
  }

  /** Removes what a user who leaves has chosen. */
  forgetUser(user: string): void {
    this.database.run("DELETE FROM attributes WHERE user = ?", user);
  }

  private row(user: string, song: string): AttributesRow | undefined {
    return this.database.row(`SELECT ${columns} FROM attributes WHERE user = ? AND song = ?`, user, song);
  }
}

function attributesOf({ preset, doc }: AttributesRow): SongUserAttributes {
  return { ...(fromDatedJson(doc) as SongUserAttributes), ...(preset !== null && { presetId: preset }) };
}

function attributesRecord(row: AttributesRow): SongUserAttributesRecord {
  return { _id: row.song, songId: row.song, ...attributesOf(row), updatedAt: new Date(row.updated) };
}
