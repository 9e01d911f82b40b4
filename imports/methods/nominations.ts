/*
 * Typed stubs to nominate a song and to fetch its nomination, which may be undefined.
 */
import type { Nomination } from "../../types/Nomination";
import { makeStub } from "./makeStub";

export const rpcFetchNominationForSong = makeStub<{ songId: string }, Nomination | undefined>(
  "nominations.fetchForSong",
);
export const rpcNominateSong = makeStub<{ songId: string }>("nominations.insert");
