/*
 * Makes the one shared handle through which song lists are read.
 */
import { connection } from "../../platform/connection";
import type { SongList } from "../../types/SongList";

export const SongListsCollection = connection.collection<SongList>("songLists");
