/*
 * Builds the form of a list that pages get, filling in owner names and the songs of its medleys.
 * The members are left to the caller, who decides which of them a reader may see.
 */
import type { SongList } from "../../types/SongList";
import type { StoredList } from "../store/Lists";
import type { Store } from "../store/Store";
import { OwnerNames } from "./OwnerNames";
import { sentMedleyIndex } from "./sentMusic";

/** A list as pages get it, but for its members. */
export function sentList(store: Store, list: StoredList): Omit<SongList, "users"> {
  // Shared by all entries, so an owner of many songs is looked up once.
  const names = new OwnerNames(store);
  const owner = store.users.names(list.ownerId);
  return {
    _id: list._id,
    name: list.name,
    ownerId: list.ownerId,
    ownerName: owner ? { first: owner.first, ...(owner.last && { last: owner.last }) } : { first: "Someone" },
    songs: store.lists
      .entries(list._id)
      .map(({ isMedley, ...entry }) =>
        isMedley ? sentMedleyIndex(store, entry, names) : names.addTo(entry),
      ),
    createdAt: list.createdAt,
    publiclyEditable: list.publiclyEditable,
    sortMethod: list.sortMethod,
  };
}
