import type { Touched } from "../store/Database";
import type { Store } from "../store/Store";

type Touch = (kind: string, id: string) => void;

/**
 * Copies of a record's fields inside others are made when those are sent, so whatever shows a changed record
 * must be looked at with it. Each kind names those right above it; theirs are found in turn.
 */
const showing: Record<string, (store: Store, id: string, touch: Touch) => void> = {
  songs(store, id, touch) {
    for (const medley of store.medleys.withSong(id)) touch("medleys", medley);
    for (const list of store.lists.withItem(id)) touch("songLists", list);
    touch("nominations", id);
  },
  medleys(store, id, touch) {
    for (const list of store.lists.withItem(id)) touch("songLists", list);
  },
  songLists(store, id, touch) {
    for (const member of store.lists.members(id)) touch("users", member);
  },
  ownerNames(store, user, touch) {
    for (const { _id } of store.songs.indexOf(user)) touch("songs", _id);
    for (const { _id } of store.medleys.indexOf(user)) touch("medleys", _id);
    for (const list of store.lists.ownedBy(user)) touch("songLists", list);
    for (const { songId, userId } of store.nominations.all())
      if (userId === user) touch("nominations", songId);
  },
};

/** Adds the records that show those touched. */
export function withShowing(store: Store, touched: Touched): Touched {
  const all: Touched = new Map();
  const touch: Touch = (kind, id) => {
    let ids = all.get(kind);
    if (!ids) all.set(kind, (ids = new Set()));
    if (ids.has(id)) return;
    ids.add(id);
    showing[kind]?.(store, id, touch);
  };
  for (const [kind, ids] of touched) for (const id of ids) touch(kind, id);
  return all;
}
