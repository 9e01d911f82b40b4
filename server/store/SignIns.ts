/*
 * Keeps sign-ins under the hash of their token, each alive for a set time after its last noted
 * use. `alive` checks that time at each lookup, so an expired row counts for nothing even before
 * `forgetExpired` deletes it.
 */
import { hashToken, newToken } from "../accounts/tokens";
import type { Database } from "./Database";

const day = 24 * 3600_000;
const lifeAfterLastUse = 180 * day;
/**
 * A third of a day is eight hours.
 */
const actingLife = day / 3;

export interface SignIn {
  hash: string;
  user: string;
  /** The administrator who acts as the user. */
  actor: string | null;
}

interface SignInRow extends SignIn {
  used: number;
}

export class SignIns {
  constructor(private readonly database: Database) {}

  /** Gives the token, which is stored nowhere. */
  add(user: string, actor: string | null = null): string {
    const token = newToken();
    this.database.run(
      "INSERT INTO signins (hash, user, actor, used) VALUES (?, ?, ?, ?)",
      hashToken(token),
      user,
      actor,
      this.database.clock.now(),
    );
    return token;
  }

  find(token: string): SignIn | undefined {
    return this.alive(hashToken(token));
  }

  alive(hash: string): SignIn | undefined {
    const row = this.database.row<SignInRow>(
      "SELECT hash, user, actor, used FROM signins WHERE hash = ?",
      hash,
    );
    if (!row || this.database.clock.now() > row.used + lifeOf(row)) return undefined;
    return { hash: row.hash, user: row.user, actor: row.actor };
  }

  /** Notes that the sign-in is used; written down once a day at most. */
  prolong(signIn: SignIn): void {
    // A sign-in with an actor is never prolonged, so it ends eight hours after `add`.
    if (signIn.actor) return;
    const now = this.database.clock.now();
    // The row changes only if its noted use is over a day old, which spares a write on most
    // requests and shortens the 180 days by a day at most.
    this.database.run("UPDATE signins SET used = ? WHERE hash = ? AND used < ?", now, signIn.hash, now - day);
  }

  end(hash: string): void {
    // Touches the sign-in only when a row was really deleted, so ending it twice is reported once.
    if (this.database.run("DELETE FROM signins WHERE hash = ?", hash)) this.database.touch("signIns", hash);
  }

  endAllOf(user: string, except?: string): void {
    const signIns = this.database.rows<SignIn>("SELECT hash FROM signins WHERE user = ?", user);
    // `except` is a hash, not a token, and spares that one sign-in.
    for (const { hash } of signIns) if (hash !== except) this.end(hash);
  }

  forgetExpired(): void {
    const now = this.database.clock.now();
    this.database.run(
      "DELETE FROM signins WHERE used < ? OR (actor IS NOT NULL AND used < ?)",
      now - lifeAfterLastUse,
      now - actingLife,
    );
  }
}

function lifeOf(signIn: SignIn): number {
  return signIn.actor ? actingLife : lifeAfterLastUse;
}
