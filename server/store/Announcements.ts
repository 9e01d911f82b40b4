/*
 * Keeps announcements as one JSON text per row, in a form that preserves dates. The id lives in
 * its own column and not in the text, so reading puts it back and writing takes it out.
 */
import type { Announcement } from "../../types/Announcement";
import { fromDatedJson, toDatedJson } from "../../types/datedJson";
import type { Database } from "./Database";

export class Announcements {
  constructor(private readonly database: Database) {}

  find(id: string): Announcement | undefined {
    const row = this.database.row<{ doc: string }>("SELECT doc FROM announcements WHERE id = ?", id);
    return row && { _id: id, ...(fromDatedJson(row.doc) as Omit<Announcement, "_id">) };
  }

  all(): Announcement[] {
    return this.database
      .rows<{ id: string; doc: string }>("SELECT id, doc FROM announcements")
      .map(({ id, doc }) => ({ _id: id, ...(fromDatedJson(doc) as Omit<Announcement, "_id">) }));
  }

  /**
   * Replaces the whole record, so callers must pass all members and not just changed ones. `touch`
   * then names the changed record to the database.
   */
  write({ _id, ...doc }: Announcement): void {
    this.database.run("INSERT OR REPLACE INTO announcements (id, doc) VALUES (?, ?)", _id, toDatedJson(doc));
    this.database.touch("announcements", _id);
  }
}
