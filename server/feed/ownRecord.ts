import type { Publication } from "./Publication";

/** The signed-in user's own record, open on every page without being asked for. */
export const ownRecord: Publication = {
  name: "user",
  collection: "users",
  all: (_store, user) => (user ? [{ ...user }] : []),
  one: (_store, user, id) => (user?._id === id ? { ...user } : undefined),
  readers: (_store, id) => [id],
};
