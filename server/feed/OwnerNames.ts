/*
 * Looks up the first and last names of a record's owner and lays them over the record's own
 * fields. Each instance remembers what it found, so it should live for one read only: a later
 * renaming would not show.
 */
import type { Store } from "../store/Store";

/** Adds the present names of owners to records on their way out. */
export class OwnerNames {
  private readonly known = new Map<string, { userFirst?: string; userLast?: string }>();

  constructor(private readonly store: Store) {}

  addTo<Record extends { userId?: string }>(
    record: Record,
  ): Record & { userFirst?: string; userLast?: string } {
    return record.userId === undefined ? record : { ...record, ...this.of(record.userId) };
  }

  private of(user: string): { userFirst?: string; userLast?: string } {
    let names = this.known.get(user);
    if (!names) {
      const stored = this.store.users.names(user);
      // An owner without stored names gives an empty object, which is remembered too.
      names = stored ? { userFirst: stored.first, ...(stored.last && { userLast: stored.last }) } : {};
      this.known.set(user, names);
    }
    return names;
  }
}
