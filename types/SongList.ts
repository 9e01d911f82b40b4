import type { SongIndexRecord } from "./SongIndexRecord";

/** A song in a list, or a medley, which has `medleySongs`. */
export interface SongListItem extends SongIndexRecord {
  medleySongs?: SongIndexRecord[];
}

export interface SongListUser {
  userId: string;
  collapsed?: boolean;
}

/** Alphabetical when absent; "m" keeps the user's own order. */
export type SongListSortMethod = "a" | "z" | "m";

export interface SongList {
  _id: string;
  name: string;
  ownerId: string;
  ownerName: { first: string; last?: string };
  songs: SongListItem[];
  /** Of the members, each reader sees only their own entry. */
  users: SongListUser[];
  createdAt: Date;
  /** Every signed-in user may change the songs. */
  publiclyEditable?: boolean;
  sortMethod?: SongListSortMethod;
}
