/*
 * Typed stubs that fetch a song, fetch the user's attributes for it, or make it public; all three
 * take the same argument, the song's id.
 */
import type { SerializedSong } from "../../types/SerializedSong";
import type { SongUserAttributesRecord } from "../../types/SongUserAttributes";
import { makeStub } from "./makeStub";

interface SongId {
  songId: string;
}

export interface FetchedSong {
  song: SerializedSong;
  /** Absent when the user has none for the song. */
  songUserAttributes?: SongUserAttributesRecord;
}

export const rpcFetchSong = makeStub<SongId, FetchedSong>("songs.fetchOne");
/**
 * Answers undefined where `rpcFetchSong` leaves the member out.
 */
export const rpcFetchSUA = makeStub<SongId, SongUserAttributesRecord | undefined>("songs.fetchSUA");
export const rpcMakeSongPublic = makeStub<SongId>("songs.makePublic");
