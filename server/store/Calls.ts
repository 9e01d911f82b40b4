/*
 * Stores an answer under its client and call number, for `find` to give again until `forgetOld`
 * deletes it, seven days after it was written at the earliest.
 */
import { fromDatedJson, toDatedJson } from "../../types/datedJson";
import type { Database } from "./Database";

const keepMs = 7 * 24 * 3600_000;

/** Answers of writing methods, for pages that lost the connection before the answer came. */
export class Calls {
  constructor(private readonly database: Database) {}

  find(client: string, call: number): { answer: unknown } | undefined {
    const row = this.database.row<{ answer: string | null }>(
      "SELECT answer FROM calls WHERE client = ? AND call = ?",
      client,
      call,
    );
    // The wrapping object tells a call answered with undefined, stored as NULL, from an unknown
    // call, for which the whole result is undefined.
    return row && { answer: row.answer === null ? undefined : fromDatedJson(row.answer) };
  }

  keep(client: string, call: number, answer: unknown): void {
    this.database.run(
      "INSERT INTO calls (client, call, answered, answer) VALUES (?, ?, ?, ?)",
      client,
      call,
      this.database.clock.now(),
      answer === undefined ? null : toDatedJson(answer),
    );
  }

  forgetOld(): void {
    this.database.run("DELETE FROM calls WHERE answered < ?", this.database.clock.now() - keepMs);
  }
}
