import type { DataRecord } from "../../types/DataMessages";
import type { StoredUser } from "../store/StoredUser";
import type { Store } from "../store/Store";

/** Records that pages subscribe to by name and hold live copies of. */
export interface Publication {
  name: string;
  /** The collection the records go to, also the kind that `store.touch` names. */
  collection: string;
  /** `user` is null for signed-out pages. Who may see nothing gets an empty list. */
  all(store: Store, user: StoredUser | null): DataRecord[];
  /** The record as `all` would give it, or nothing when it is not among them. */
  one(store: Store, user: StoredUser | null, id: string): DataRecord | undefined;
  /**
   * The users who may see the record now; without it everybody is asked after each change.
   * Those who hold a copy are always asked.
   */
  readers?(store: Store, id: string): string[];
  /** Everybody gets the same records: `user` is always null. */
  shared?: true;
  /** What is shown depends on the time, so it is compared afresh every minute. */
  timed?: true;
}
