/*
 * Typed stubs for the server's song list methods, with the shapes they send and receive. Most
 * arguments build on one small type that holds the list's id, so a call differs just in what it
 * adds to that.
 */
import type { SongList, SongListItem } from "../../types/SongList";
import { makeStub } from "./makeStub";

interface ListId {
  listId: string;
}

/** One song or medley, and one of the three changes. */
export interface ListsForMusic {
  songId?: string | null;
  medleyId?: string | null;
  addTo?: string[];
  removeFrom?: string[];
  /** The ids are made here. */
  newLists?: { _id: string; name: string; hasSong: true; newList: true }[];
}

/**
 * The union ties the ids to the method: "m" can't be sent without `orderedSongIds`, and "a" needs
 * nothing more.
 */
export type ListOrder = ListId & ({ sortMethod: "a" } | { sortMethod: "m"; orderedSongIds: string[] });

export interface SongListPageData {
  /**
   * The type leaves `users` out, so code that shows the page can't read it.
   */
  list: Omit<SongList, "users">;
  /** In the order they are shown. */
  songs: SongListItem[];
  owner: { profile: { firstName?: string; lastName?: string } };
}

export const rpcAddListToAccount = makeStub<ListId>("lists.add");
export const rpcDeleteList = makeStub<ListId>("lists.delete");
export const rpcRemoveListFromAccount = makeStub<ListId>("lists.remove");
export const rpcRenameList = makeStub<ListId & { name: string }>("lists.rename");
export const rpcSetListCollapsedFlag = makeStub<ListId & { collapsed: boolean }>("lists.setCollapsed");
/**
 * Unlike the other setters here, this one answers with a value, which the caller can show instead
 * of the one it asked for.
 */
export const rpcSetListPermissions = makeStub<ListId & { editable: boolean }, { newValue: boolean }>(
  "lists.setPublicPermissions",
);
export const rpcSetListsForSongOrMedley = makeStub<ListsForMusic>("lists.setForSong");
export const rpcSortList = makeStub<ListOrder>("lists.sort");
export const rpcUpdateListPreviews = makeStub("lists.updatePreviews");
/** Takes the list's id itself. */
export const rpcFetchSongListPageData = makeStub<string, SongListPageData>("fetchSongListPageData");
