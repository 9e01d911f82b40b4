/*
 * Registers the methods by which users make, join, change and read song lists. The changing ones
 * run in a transaction, so a refusal halfway through several lists undoes the earlier steps too.
 * Most changes to an existing list pass through `permittedList`, which finds the list and checks
 * the caller's permission before anything is written. Reading the page of a list asks for no
 * permission, only for an id that exists.
 */
import { z } from "zod";
import { sortList } from "../../imports/lib/names";
import type { PermissionName } from "../../imports/roles/permissionNames";
import { Roles } from "../../imports/roles/Roles";
import { MethodError } from "../../types/MethodError";
import { isRecordId, newRecordId } from "../../types/newRecordId";
import { listNameField } from "../../types/schemas/SongListSchema";
import { sentList } from "../feed/sentList";
import type { StoredList } from "../store/Lists";
import type { MethodContext } from "./MethodContext";
import { noArgument, writingMethod } from "./method";
import { notFound } from "./notFound";
import { readingById } from "./readingById";

const mostLists = 1000;
const mostEntries = 5000;

const Id = z.string().max(50);

writingMethod("lists.add", z.object({ listId: Id }), ({ user, store }, { listId }) => {
  if (!store.lists.find(listId)) throw notFound("list");
  checkListCount({ user, store });
  store.lists.addMember(listId, user._id);
});

writingMethod("lists.remove", z.object({ listId: Id }), ({ user, store }, { listId }) => {
  // The owner's request is passed over in silence, so an owner cannot leave a list this way, only
  // delete it.
  if (store.lists.find(listId)?.ownerId !== user._id) store.lists.removeMember(listId, user._id);
});

writingMethod("lists.delete", z.object({ listId: Id }), ({ user, store }, { listId }) => {
  const list = store.lists.find(listId);
  // A list that is already gone counts as deleted, so asking twice is no error.
  if (!list) return;
  Roles.checkPermission(user, "lists.remove", list);
  store.lists.remove(listId);
});

writingMethod("lists.rename", z.object({ listId: Id, name: listNameField }), (context, { listId, name }) => {
  permittedList(context, listId, "lists.rename");
  context.store.lists.update(listId, { name });
});

writingMethod(
  "lists.setCollapsed",
  z.object({ listId: Id, collapsed: z.boolean() }),
  ({ user, store }, { listId, collapsed }) => store.lists.setCollapsed(listId, user._id, collapsed),
);

writingMethod(
  "lists.setPublicPermissions",
  z.object({ listId: Id, editable: z.boolean() }),
  (context, { listId, editable }) => {
    // Asks for the permission to rename, not the one to update: users who may change the songs of
    // an open list must not be able to open or close it.
    permittedList(context, listId, "lists.rename");
    context.store.lists.update(listId, { publiclyEditable: editable });
    return { newValue: editable };
  },
);

writingMethod(
  "lists.sort",
  z.discriminatedUnion("sortMethod", [
    z.object({ listId: Id, sortMethod: z.literal("a") }),
    z.object({ listId: Id, sortMethod: z.literal("m"), orderedSongIds: z.array(Id) }),
  ]),
  (context, argument) => {
    const { listId, sortMethod } = argument;
    const { lists } = context.store;
    permittedList(context, listId, "lists.update");
    if (argument.sortMethod === "m") {
      const items = new Set(lists.itemIds(listId));
      // With entries A, B, C and the ids C, X, A sent, X is dropped and C, A remain. The stored
      // entries are appended next, and the set keeps the first of each, giving C, A, B. An entry
      // the page did not know of is thus never lost.
      const ordered = argument.orderedSongIds.filter((id) => items.has(id));
      lists.setOrder(listId, [...new Set([...ordered, ...items])]);
    }
    lists.update(listId, { sortMethod });
  },
);

writingMethod(
  "lists.setForSong",
  z.object({
    songId: Id.nullish(),
    medleyId: Id.nullish(),
    addTo: z.array(Id).nullish(),
    removeFrom: z.array(Id).nullish(),
    newLists: z.array(z.object({ _id: Id.nullish(), name: listNameField })).nullish(),
  }),
  (context, { songId, medleyId, addTo, removeFrom, newLists }) => {
    // A `songId` wins when both are sent.
    const item = songId ?? medleyId;
    if (!item) throw notFound("song");
    const { lists } = context.store;
    for (const listId of removeFrom ?? []) {
      // A list that no longer exists cannot hold the item, so it is skipped, whereas an unknown id
      // in `addTo` is refused.
      if (!lists.find(listId)) continue;
      permittedList(context, listId, "lists.update");
      lists.removeItem(listId, item);
    }
    // Uses the ids returned, since a new list may get another id than the one the page proposed.
    const made = (newLists ?? []).map((list) => findOrMakeList(context, list));
    for (const listId of [...(addTo ?? []), ...made]) {
      permittedList(context, listId, "lists.update");
      if (lists.itemIds(listId).length >= mostEntries)
        throw new MethodError("bad-request", "A list can have 5,000 songs at most");
      lists.addItem(listId, item);
    }
  },
);

writingMethod("lists.updatePreviews", noArgument, ({ user, store }) => {
  store.touch("users", user._id);
  for (const { _id } of store.lists.ofMember(user._id)) store.touch("songLists", _id);
});

readingById("fetchSongListPageData", Id, ({ store }, listId) => {
  const stored = store.lists.find(listId);
  if (!stored) throw notFound("list");
  const list = sentList(store, stored);
  // Sorts in place, so it has to come before `list.songs` is read for the answer.
  sortList(list);
  const { first, last } = list.ownerName;
  return { list, songs: list.songs, owner: { profile: { firstName: first, lastName: last } } };
});

function permittedList(
  { user, store }: MethodContext,
  listId: string,
  permission: PermissionName,
): StoredList {
  const list = store.lists.find(listId);
  if (!list) throw notFound("list");
  Roles.checkPermission(user, permission, list);
  return list;
}

/** A list sent again is the one made before; an id that others hold is replaced. */
function findOrMakeList(
  { user, store }: MethodContext,
  { _id, name }: { _id?: string | null; name: string },
): string {
  Roles.checkPermission(user, "lists.insert");
  const present = _id ? store.lists.find(_id) : undefined;
  // Returns ahead of the count, so a user who has reached the limit can still send an existing
  // list again.
  if (present?.ownerId === user._id) return present._id;
  checkListCount({ user, store });
  const id = isRecordId(_id) && !present ? _id : newRecordId();
  store.lists.insert({ _id: id, ownerId: user._id, name });
  return id;
}

/**
 * Call it before adding: at 999 lists one more is allowed, at 1,000 it is refused. Joining a list
 * is held to the same limit as making one.
 */
function checkListCount({ user, store }: Pick<MethodContext, "user" | "store">): void {
  if (store.lists.ofMember(user._id).length >= mostLists)
    throw new MethodError("bad-request", "You can have 1,000 lists at most");
}
