/*
 * Typed stub that fetches a medley together with its songs in one call, so that entries and songs
 * can be matched by position.
 */
import type { SerializedMedley } from "../../types/SerializedMedley";
import type { SerializedSong } from "../../types/SerializedSong";
import { makeStub } from "./makeStub";

export interface FetchedMedley {
  medley: SerializedMedley;
  /** One for each entry, in its order. */
  songs: SerializedSong[];
}

export const rpcFetchMedleyWithSongs = makeStub<{ medleyId: string }, FetchedMedley>(
  "medleys.fetchOneWithSongs",
);
