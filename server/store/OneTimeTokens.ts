import { hashToken, newToken } from "../accounts/tokens";
import type { Database } from "./Database";

const minute = 60_000;
const day = 24 * 60 * minute;

const lives = {
  handOff: 5 * minute,
  deletion: day,
  newEmail: day,
  reset: day,
  verification: 3 * day,
};

export type TokenKind = keyof typeof lives;

export interface OneTimeToken {
  kind: TokenKind;
  user: string;
  email: string | null;
}

/** Tokens that travel in mails and addresses, each good for one use. */
export class OneTimeTokens {
  constructor(private readonly database: Database) {}

  add(kind: TokenKind, user: string, email: string | null = null): string {
    const token = newToken();
    this.database.run(
      "INSERT INTO tokens (hash, kind, user, email, expires) VALUES (?, ?, ?, ?, ?)",
      hashToken(token),
      kind,
      user,
      email,
      this.database.clock.now() + lives[kind],
    );
    return token;
  }

  /** Gives what the token stands for, when it is alive and of one of these kinds, without spending it. */
  find(token: string, ...kinds: TokenKind[]): OneTimeToken | undefined {
    const row = this.database.row<OneTimeToken>(
      "SELECT kind, user, email FROM tokens WHERE hash = ? AND expires >= ?",
      hashToken(token),
      this.database.clock.now(),
    );
    return row && kinds.includes(row.kind) ? row : undefined;
  }

  spend(token: string): void {
    this.database.run("DELETE FROM tokens WHERE hash = ?", hashToken(token));
  }

  removeAllOf(user: string): void {
    this.database.run("DELETE FROM tokens WHERE user = ?", user);
  }

  forgetExpired(): void {
    this.database.run("DELETE FROM tokens WHERE expires < ?", this.database.clock.now());
  }
}
