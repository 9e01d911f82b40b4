/*
 * Gives nominations to users who may approve them, each with its owner's names and the song's id
 * and name. The permission is checked on every read, so losing it empties the result. A nomination
 * goes by its song's id, the same id under which changes to that song touch it.
 */
import { Roles } from "../../imports/roles/Roles";
import type { Nomination } from "../../types/Nomination";
import type { StoredNomination } from "../store/Nominations";
import type { Store } from "../store/Store";
import { OwnerNames } from "./OwnerNames";
import type { Publication } from "./Publication";

export const nominations: Publication = {
  name: "nominations",
  collection: "nominations",
  all: (store, user) =>
    Roles.userHasPermission(user, "nominations.approve")
      ? store.nominations.all().flatMap((nomination) => sentNomination(store, nomination) ?? [])
      : [],
  one: (store, user, id) =>
    Roles.userHasPermission(user, "nominations.approve")
      ? sentNomination(store, store.nominations.find(id))
      : undefined,
};

/** Nothing when the song is gone. */
export function sentNomination(store: Store, nomination: StoredNomination | undefined) {
  // The name is read from the song at sending time, so a renamed song shows its new name here.
  const song = nomination && store.songs.index(nomination.songId);
  if (!song) return undefined;
  const record: Nomination = {
    _id: nomination.songId,
    ...new OwnerNames(store).addTo(nomination),
    song: { _id: song._id, name: song.name },
  };
  return { ...record };
}
