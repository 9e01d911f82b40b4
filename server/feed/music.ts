/*
 * Defines what pages get of songs, medleys, song lists and a user's song attributes. In each
 * publication `all` gives the full set for a user and `one` must reach the same verdict for a
 * single id, since a feed starts from the first and follows changes with the second. Where
 * `readers` is given, it narrows who is asked after a change. Records are spread into fresh
 * objects, with owner names and medley songs filled in on the way out.
 */
import type { DataRecord } from "../../types/DataMessages";
import type { Store } from "../store/Store";
import { OwnerNames } from "./OwnerNames";
import type { Publication } from "./Publication";
import { sentList } from "./sentList";
import { sentMedleyIndex } from "./sentMusic";

export const publicSongs: Publication = {
  name: "songs.public",
  collection: "songs",
  shared: true,
  all: (store) => store.songs.indexOf(null).map((song) => ({ ...song })),
  one: (store, _user, id) => {
    const song = store.songs.index(id);
    // A song that has an owner counts as absent here, just like one that is gone, so it leaves the
    // public copies once it gets an owner.
    return song && song.userId === undefined ? { ...song } : undefined;
  },
};

export const privateSongs: Publication = {
  name: "songs.private",
  collection: "songs",
  all: (store, user) => {
    // One instance serves the whole read, so the owner's names are looked up once and not for each
    // song.
    const names = new OwnerNames(store);
    return user ? store.songs.indexOf(user._id).map((song) => ({ ...names.addTo(song) })) : [];
  },
  one: (store, user, id) => {
    const song = store.songs.index(id);
    return user && song?.userId === user._id ? { ...new OwnerNames(store).addTo(song) } : undefined;
  },
  // Names only the present owner. A former one is still asked because they hold a copy, and `one`
  // then gives them nothing.
  readers: (store, id) => ownerOf(store.songs.index(id)),
};

export const medleys: Publication = {
  name: "medleys",
  collection: "medleys",
  all: (store, user) => {
    const names = new OwnerNames(store);
    return user
      ? store.medleys.indexOf(user._id).map((medley) => ({ ...sentMedleyIndex(store, medley, names) }))
      : [];
  },
  one: (store, user, id) => {
    const medley = store.medleys.index(id);
    return user && medley?.userId === user._id
      ? { ...sentMedleyIndex(store, medley, new OwnerNames(store)) }
      : undefined;
  },
  readers: (store, id) => ownerOf(store.medleys.index(id)),
};

export const songLists: Publication = {
  name: "songLists",
  collection: "songLists",
  all: (store, user) =>
    user ? store.lists.ofMember(user._id).map((list) => listFor(store, list._id, user._id)!) : [],
  one: (store, user, id) => (user ? listFor(store, id, user._id) : undefined),
  readers: (store, id) => store.lists.members(id),
};

export const songUserAttributes: Publication = {
  name: "songUserAttributes",
  collection: "songUserAttributes",
  all: (store, user) => (user ? store.attributes.of(user._id).map((record) => ({ ...record })) : []),
  one: (store, user, id) => {
    // Looked up by user and id together, as several users can have attributes under the same id.
    const record = user && store.attributes.find(user._id, id);
    return record ? { ...record } : undefined;
  },
  readers: (store, id) => store.attributes.usersOf(id),
};

function ownerOf(record: { userId?: string } | undefined): string[] {
  // Gone and ownerless records name nobody, which leaves only the holders of a copy to be asked.
  return record?.userId === undefined ? [] : [record.userId];
}

/** Of the members, a reader is told only of their own entry. */
function listFor(store: Store, id: string, user: string): DataRecord | undefined {
  const list = store.lists.find(id);
  const membership = list && store.lists.membership(id, user);
  // Without a membership there is no record at all, so a member who is removed loses the list.
  return membership && { ...sentList(store, list), users: [{ userId: user, ...membership }] };
}
