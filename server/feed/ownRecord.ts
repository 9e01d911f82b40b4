/*
 * Gives each user their own record with list previews worked out at sending time. The record's id
 * is the user's id, so a change to it concerns that one reader. Changes to a list touch its
 * members' records too, which keeps the previews current.
 */
import type { DataRecord } from "../../types/DataMessages";
import type { UserDocument } from "../../types/UserDocument";
import type { Store } from "../store/Store";
import type { StoredUser } from "../store/StoredUser";
import { listPreviews } from "./listPreviews";
import type { Publication } from "./Publication";

/** The signed-in user's own record, open on every page without being asked for. */
export const ownRecord: Publication = {
  name: "user",
  collection: "users",
  all: (store, user) => (user ? [withPreviews(store, user)] : []),
  one: (store, user, id) => (user?._id === id ? withPreviews(store, user) : undefined),
  readers: (_store, id) => [id],
};

function withPreviews(store: Store, user: StoredUser): DataRecord & UserDocument {
  return { ...user, listPreviews: listPreviews(store, user._id) };
}
