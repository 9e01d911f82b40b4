/*
 * Counts active users by month with one row for each pair of month and user, so that counting rows
 * is counting people.
 */
import { newRecordId } from "../../types/newRecordId";
import type { Database } from "./Database";

/** Who was active in which month ("2026-03"). */
export class Visits {
  constructor(private readonly database: Database) {}

  mark(user: string): void {
    // The month is that of UTC: "2026-03-15T08:00:00.000Z" is cut to "2026-03".
    const month = new Date(this.database.clock.now()).toISOString().slice(0, 7);
    // The primary key is month and user, so later visits in the same month are ignored.
    this.database.run("INSERT OR IGNORE INTO visits (month, user) VALUES (?, ?)", month, user);
  }

  perMonth(): { year: number; month: number; activeUsers: number }[] {
    return this.database
      .rows<{ month: string; users: number }>(
        "SELECT month, count(*) AS users FROM visits GROUP BY month ORDER BY month",
      )
      .map(({ month, users }) => {
        // "2026-03" becomes 2026 and 3, so months count from 1, unlike those of `Date`. Months
        // without visits are absent.
        const [year, number] = month.split("-").map(Number);
        return { year: year!, month: number!, activeUsers: users };
      });
  }

  /** Keeps the monthly figures of a user who leaves. */
  makeAnonymous(user: string): void {
    // One new id serves all rows of the user, who thus still counts once in each month.
    this.database.run("UPDATE visits SET user = ? WHERE user = ?", newRecordId(), user);
  }
}
