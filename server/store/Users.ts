/*
 * Keeps user accounts in the `users` table, split into columns, a `doc` with what the user may
 * read and a `private` JSON that stays on the server. Reads of whole users go through `read`,
 * which turns a row into a `StoredUser`. Writes that alter such a record call `touch("users", …)`,
 * and a new name or a removal also touches `ownerNames`, for those who see the user only by name.
 */
import { fromDatedJson, toDatedJson } from "../../types/datedJson";
import type { StoredUser } from "./StoredUser";
import type { Database } from "./Database";

/**
 * SQLite has no booleans, so `verified` and `passwordless` are 0 or 1 until `read` converts them.
 */
interface UserRow {
  id: string;
  email: string;
  verified: number;
  passwordless: number;
  created: number;
  doc: string;
}

/** What the `doc` column holds: all that has no column of its own. */
type UserDoc = Omit<StoredUser, "_id" | "createdAt" | "emails" | "passwordless" | "listPreviews">;

/** What the server alone knows of a user. */
export interface PrivateUserData {
  utcOffset?: number;
  timeZone?: string;
  utm?: Record<string, string>;
  lastVisit?: number;
  lastForumSignOn?: number;
  phoneApp?: boolean;
}

export interface NewUser {
  _id: string;
  email: string;
  firstName: string;
  lastName: string;
  lastSeenVersion?: string;
  roles?: string[];
  private?: PrivateUserData;
}

// The hash itself is read by `passwordHash` alone, so that no record can carry it away.
const columns = "id, email, verified, password IS NULL AS passwordless, created, doc";

export class Users {
  constructor(private readonly database: Database) {}

  find(id: string): StoredUser | undefined {
    return read(this.database.row<UserRow>(`SELECT ${columns} FROM users WHERE id = ?`, id));
  }

  /** `email` trimmed and in lower case. */
  findByEmail(email: string): StoredUser | undefined {
    // The column compares exactly and nothing is normalised here, so an address with a capital
    // letter would find nobody.
    return read(this.database.row<UserRow>(`SELECT ${columns} FROM users WHERE email = ?`, email));
  }

  /** What others see of the user. */
  names(id: string): { first: string; last: string } | undefined {
    return this.database.row(
      `SELECT json_extract(doc, '$.profile.firstName') AS first, json_extract(doc, '$.profile.lastName') AS last
       FROM users WHERE id = ?`,
      id,
    );
  }

  all(): StoredUser[] {
    return this.database
      .rows<UserRow>(`SELECT ${columns} FROM users ORDER BY created`)
      .map((row) => read(row)!);
  }

  /**
   * The address is stored as given, so it must already have the form that `findByEmail` expects.
   * The user starts as verified and, with the password column left NULL, as passwordless. An id or
   * address already in use makes the insert throw.
   */
  insert(user: NewUser): void {
    const doc: UserDoc = {
      playedMinutes: 0,
      roles: user.roles ?? [],
      milestones: [],
      bandPresets: [],
      profile: {
        firstName: user.firstName,
        lastName: user.lastName,
        lastSeenVersion: user.lastSeenVersion,
        preferences: {},
        hiddenMessages: [],
        announcementsRead: [],
      },
    };
    this.database.run(
      "INSERT INTO users (id, email, verified, created, doc, private) VALUES (?, ?, 1, ?, ?, ?)",
      user._id,
      user.email,
      this.database.clock.now(),
      toDatedJson(doc),
      toDatedJson(user.private ?? {}),
    );
    this.database.touch("users", user._id);
  }

  /** Changes what the `doc` column holds: `edit` works on the record in place. */
  update(id: string, edit: (doc: UserDoc) => void): void {
    const row = this.database.row<{ doc: string }>("SELECT doc FROM users WHERE id = ?", id);
    // For an unknown user `edit` is not called at all.
    if (!row) return;
    const doc = fromDatedJson(row.doc) as UserDoc;
    // Taken before `edit` runs, since that changes `doc.profile` in place and the old names would
    // be lost for the comparison below.
    const { firstName, lastName } = doc.profile;
    edit(doc);
    const text = toDatedJson(doc);
    // An edit that leaves the text as it was causes neither a write nor a touch.
    if (text === row.doc) return;
    this.database.run("UPDATE users SET doc = ? WHERE id = ?", text, id);
    this.database.touch("users", id);
    if (doc.profile.firstName !== firstName || doc.profile.lastName !== lastName)
      this.database.touch("ownerNames", id);
  }

  privateData(id: string): PrivateUserData {
    const row = this.database.row<{ private: string }>("SELECT private FROM users WHERE id = ?", id);
    return row ? (fromDatedJson(row.private) as PrivateUserData) : {};
  }

  updatePrivate(id: string, fields: PrivateUserData): void {
    // The merge is shallow: given fields replace the old ones and others stay, but a new `utm`
    // replaces the old one whole. There is no touch, since nothing that `read` returns has
    // changed.
    const next = { ...this.privateData(id), ...fields };
    this.database.run("UPDATE users SET private = ? WHERE id = ?", toDatedJson(next), id);
  }

  /**
   * Null means either no password or no such user; the caller can't tell which.
   */
  passwordHash(id: string): string | null {
    return (
      this.database.row<{ password: string | null }>("SELECT password FROM users WHERE id = ?", id)
        ?.password ?? null
    );
  }

  setPassword(id: string, hash: string): void {
    this.database.run("UPDATE users SET password = ? WHERE id = ?", hash, id);
    // The hash isn't part of the record, but `passwordless` may have just turned false.
    this.database.touch("users", id);
  }

  /**
   * Marks the new address as verified in the same step. An address that another user has breaks
   * the UNIQUE rule and throws.
   */
  setEmail(id: string, email: string): void {
    this.database.run("UPDATE users SET email = ?, verified = 1 WHERE id = ?", email, id);
    this.database.touch("users", id);
  }

  setVerified(id: string): void {
    // With `verified = 0` in the condition, a repeated call changes no row.
    if (this.database.run("UPDATE users SET verified = 1 WHERE id = ? AND verified = 0", id))
      this.database.touch("users", id);
  }

  /**
   * Removes this row alone. The schema declares no foreign keys, so what other tables hold of the
   * user has to be removed or made anonymous by their own classes.
   */
  remove(id: string): void {
    this.database.run("DELETE FROM users WHERE id = ?", id);
    this.database.touch("users", id);
    this.database.touch("ownerNames", id);
  }
}

/**
 * Names each member instead of spreading `doc`, so that anything else stored in the JSON stays
 * behind.
 */
function read(row: UserRow | undefined): StoredUser | undefined {
  if (!row) return undefined;
  const doc = fromDatedJson(row.doc) as UserDoc;
  return {
    _id: row.id,
    createdAt: new Date(row.created),
    emails: [{ address: row.email, verified: row.verified === 1 }],
    passwordless: row.passwordless === 1,
    playedMinutes: doc.playedMinutes,
    roles: doc.roles,
    milestones: doc.milestones,
    bandPresets: doc.bandPresets,
    profile: doc.profile,
  };
}
