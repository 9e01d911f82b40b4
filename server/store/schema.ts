/*
 * Creates the tables of the database file and brings older files up to date. SQLite's
 * `user_version` counts the steps a file has been through, so the step at index 0 leads from
 * version 0 to 1, and new steps go at the end of the list. `updateSchema` compares that number
 * with the length of the list, has an existing file copied, then runs the steps that are left. The
 * tables declare no foreign keys, so keeping references between them in order is up to the code
 * that writes.
 */
import type Sqlite from "better-sqlite3";
import { existsSync, mkdirSync, renameSync, rmSync } from "node:fs";
import path from "node:path";

/**
 * Each step brings the file from one version to the next and is never edited once released.
 * Times are milliseconds; `doc` columns hold JSON in the wire's form.
 */
const steps = [
  `
  CREATE TABLE users (
    id TEXT PRIMARY KEY,
    email TEXT NOT NULL UNIQUE,
    verified INTEGER NOT NULL DEFAULT 0,
    password TEXT,
    created INTEGER NOT NULL,
    doc TEXT NOT NULL,
    private TEXT NOT NULL DEFAULT '{}'
  ) STRICT;

  CREATE TABLE signins (
    hash TEXT PRIMARY KEY,
    user TEXT NOT NULL,
    actor TEXT,
    used INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX signins_user ON signins (user);

  CREATE TABLE codes (
    email TEXT PRIMARY KEY,
    hash TEXT,
    expires INTEGER NOT NULL DEFAULT 0,
    accepted INTEGER NOT NULL DEFAULT 0,
    wrong INTEGER NOT NULL DEFAULT 0,
    mails TEXT NOT NULL DEFAULT '[]'
  ) STRICT;

  CREATE TABLE tokens (
    hash TEXT PRIMARY KEY,
    kind TEXT NOT NULL,
    user TEXT NOT NULL,
    email TEXT,
    expires INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX tokens_user ON tokens (user);

  CREATE TABLE songs (
    id TEXT PRIMARY KEY,
    owner TEXT,
    former_owner TEXT,
    name TEXT NOT NULL,
    created INTEGER NOT NULL,
    updated INTEGER NOT NULL,
    doc TEXT NOT NULL
  ) STRICT;
  CREATE INDEX songs_owner ON songs (owner);

  CREATE TABLE medleys (
    id TEXT PRIMARY KEY,
    owner TEXT NOT NULL,
    former_owner TEXT,
    name TEXT NOT NULL,
    created INTEGER NOT NULL,
    updated INTEGER NOT NULL,
    doc TEXT NOT NULL
  ) STRICT;
  CREATE INDEX medleys_owner ON medleys (owner);

  CREATE TABLE medley_songs (
    medley TEXT NOT NULL,
    position INTEGER NOT NULL,
    song TEXT NOT NULL,
    doc TEXT NOT NULL,
    PRIMARY KEY (medley, position)
  ) STRICT;
  CREATE INDEX medley_songs_song ON medley_songs (song);

  CREATE TABLE lists (
    id TEXT PRIMARY KEY,
    owner TEXT NOT NULL,
    name TEXT NOT NULL,
    sort_method TEXT NOT NULL DEFAULT 'a',
    editable INTEGER NOT NULL DEFAULT 0,
    created INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX lists_owner ON lists (owner);

  CREATE TABLE list_items (
    list TEXT NOT NULL,
    item TEXT NOT NULL,
    position INTEGER NOT NULL,
    PRIMARY KEY (list, item)
  ) STRICT, WITHOUT ROWID;
  CREATE INDEX list_items_item ON list_items (item);

  CREATE TABLE list_members (
    list TEXT NOT NULL,
    user TEXT NOT NULL,
    collapsed INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (list, user)
  ) STRICT, WITHOUT ROWID;
  CREATE INDEX list_members_user ON list_members (user);

  CREATE TABLE attributes (
    user TEXT NOT NULL,
    song TEXT NOT NULL,
    preset TEXT,
    updated INTEGER NOT NULL,
    doc TEXT NOT NULL,
    PRIMARY KEY (user, song)
  ) STRICT;
  CREATE INDEX attributes_preset ON attributes (user, preset);
  CREATE INDEX attributes_song ON attributes (song);

  CREATE TABLE refs (
    id TEXT PRIMARY KEY,
    song TEXT NOT NULL,
    owner TEXT,
    former_owner TEXT,
    doc TEXT NOT NULL
  ) STRICT;
  CREATE INDEX refs_song ON refs (song);

  CREATE TABLE hidden_refs (
    user TEXT NOT NULL,
    ref TEXT NOT NULL,
    song TEXT NOT NULL,
    PRIMARY KEY (user, ref)
  ) STRICT, WITHOUT ROWID;

  CREATE TABLE nominations (song TEXT PRIMARY KEY, doc TEXT NOT NULL) STRICT;

  CREATE TABLE announcements (id TEXT PRIMARY KEY, doc TEXT NOT NULL) STRICT;

  CREATE TABLE visits (
    month TEXT NOT NULL,
    user TEXT NOT NULL,
    PRIMARY KEY (month, user)
  ) STRICT, WITHOUT ROWID;

  CREATE TABLE calls (
    client TEXT NOT NULL,
    call INTEGER NOT NULL,
    answered INTEGER NOT NULL,
    answer TEXT,
    PRIMARY KEY (client, call)
  ) STRICT;
  CREATE INDEX calls_answered ON calls (answered);

  CREATE TABLE song_files (song TEXT PRIMARY KEY, hash TEXT NOT NULL, loaded INTEGER NOT NULL) STRICT;
  `,
];

/** Brings the file up to date, after a copy of what it was. */
export function updateSchema(sqlite: Sqlite.Database, file: string): void {
  // A file that SQLite has just created has version 0, and so goes through all steps.
  const version = sqlite.pragma("user_version", { simple: true }) as number;
  if (version === steps.length) return;
  // The steps can't be undone, so a file from a newer program is refused before anything is
  // written to it.
  if (version > steps.length)
    throw new Error(`${file} was written by a newer version of this program. Please update the program.`);
  // Version 0 has no tables yet, so there is nothing to copy.
  if (version > 0) copyBeforeUpdate(sqlite, file, version);
  for (let next = version; next < steps.length; next++) {
    // Each step has a transaction of its own: if one fails, the earlier ones stand and the next
    // start goes on from there. `immediate` takes the write lock at the beginning instead of at
    // the first write.
    sqlite
      .transaction(() => {
        sqlite.exec(steps[next]);
        sqlite.pragma(`user_version = ${next + 1}`);
      })
      .immediate();
  }
}

/**
 * For a file `data/app.db` at version 1 the copy is `data/backups/before-schema-2.db`. It must run
 * outside a transaction, where SQLite does not allow VACUUM.
 */
function copyBeforeUpdate(sqlite: Sqlite.Database, file: string, version: number): void {
  const folder = path.join(path.dirname(file), "backups");
  const target = path.join(folder, `before-schema-${version + 1}.db`);
  // A copy from an earlier attempt stays as it is. The final name is given only to finished
  // copies, so its existence is proof enough.
  if (existsSync(target)) return;
  mkdirSync(folder, { recursive: true });
  const unfinished = `${target}.unfinished`;
  // A run that was cut short may have left this file, and `VACUUM INTO` refuses a target that
  // already has content.
  rmSync(unfinished, { force: true });
  sqlite.prepare("VACUUM INTO ?").run(unfinished);
  // Renaming within one folder happens in one go, so no half-written copy ever bears the final
  // name.
  renameSync(unfinished, target);
}
