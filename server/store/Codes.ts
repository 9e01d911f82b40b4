import type { Database } from "./Database";

const minute = 60_000;
const hour = 60 * minute;
const life = 15 * minute;
const lifeOnceAccepted = 30 * minute;
const wrongTries = 3;
const mostMails = { anHour: 4, aDay: 10 };

interface CodeRow {
  hash: string | null;
  expires: number;
  accepted: number;
  wrong: number;
  mails: string;
}

/** The sign-in code last mailed to each address, and how often one was mailed there. */
export class Codes {
  constructor(private readonly database: Database) {}

  /** Says whether another code may be mailed to the address. */
  mayMail(email: string): boolean {
    const mails = this.mails(email);
    const lastHour = mails.filter((time) => time > this.database.clock.now() - hour);
    return lastHour.length < mostMails.anHour && mails.length < mostMails.aDay;
  }

  /** Replaces the address's code and counts the mail. */
  set(email: string, hash: string): void {
    const now = this.database.clock.now();
    this.database.run(
      `INSERT INTO codes (email, hash, expires, mails) VALUES (?, ?, ?, ?)
       ON CONFLICT (email) DO UPDATE
       SET hash = excluded.hash, expires = excluded.expires, accepted = 0, wrong = 0, mails = excluded.mails`,
      email,
      hash,
      now + life,
      JSON.stringify([...this.mails(email), now]),
    );
  }

  /** The hash to compare a try with; none when there is no code, or it is spent. */
  current(email: string): { hash: string; accepted: boolean } | undefined {
    const row = this.find(email);
    if (!row?.hash || row.expires < this.database.clock.now()) return undefined;
    return { hash: row.hash, accepted: row.accepted === 1 };
  }

  countWrong(email: string): void {
    this.database.run("UPDATE codes SET wrong = wrong + 1 WHERE email = ?", email);
    this.database.run("UPDATE codes SET hash = NULL WHERE email = ? AND wrong >= ?", email, wrongTries);
  }

  /** Leaves time to fill in the name before an account is made with the code. */
  accept(email: string): void {
    const expires = this.database.clock.now() + lifeOnceAccepted;
    this.database.run(
      "UPDATE codes SET accepted = 1, expires = ? WHERE email = ? AND accepted = 0",
      expires,
      email,
    );
  }

  spend(email: string): void {
    this.database.run("UPDATE codes SET hash = NULL WHERE email = ?", email);
  }

  forgetOld(): void {
    this.database.run("DELETE FROM codes WHERE expires < ?", this.database.clock.now() - 24 * hour);
  }

  private mails(email: string): number[] {
    const times = JSON.parse(this.find(email)?.mails ?? "[]") as number[];
    return times.filter((time) => time > this.database.clock.now() - 24 * hour);
  }

  private find(email: string): CodeRow | undefined {
    return this.database.row<CodeRow>(
      "SELECT hash, expires, accepted, wrong, mails FROM codes WHERE email = ?",
      email,
    );
  }
}
