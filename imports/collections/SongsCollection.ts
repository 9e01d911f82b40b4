/*
 * Makes the one shared handle through which song index records are read.
 */
import { connection } from "../../platform/connection";
import type { SongIndexRecord } from "../../types/SongIndexRecord";

export const SongsCollection = connection.collection<SongIndexRecord>("songs");
