/*
 * Runs the collections against a real test server over a web socket. One signed-in user subscribes
 * to six sets of records, then changes songs, attributes, medleys, nominations and lists by server
 * calls. Each change is looked up right after its call returns, with no further wait, so a call
 * that returned before its records arrived would fail here. The steps build on each other: the
 * later ones use the song inserted first.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { WebSocket } from "ws";
import { callServerMethodWithoutRetry, connection } from "../../platform/connection";
import { waitUntilReactive } from "../../platform/reactive";
import { songRecord } from "../../server/testing/songRecord";
import { startTestServer, type TestServer } from "../../server/testing/startTestServer";
import { newRecordId } from "../../types/newRecordId";
import { rpcSetListsForSongOrMedley } from "../methods/lists";
import { rpcNominateSong } from "../methods/nominations";
import { rpcFetchSong } from "../methods/songs";
import { AnnouncementsCollection } from "./AnnouncementsCollection";
import { MedleysCollection } from "./MedleysCollection";
import { NominationsCollection } from "./NominationsCollection";
import { SongListsCollection } from "./SongListsCollection";
import { SongsCollection } from "./SongsCollection";
import { SUACollection } from "./SUACollection";

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(async () => {
  // The client lets go first, so that the server doesn't stop under an open connection.
  connection.disconnect();
  await server.stop();
});

test("the collections hold what a call has changed when it returns", async () => {
  const { store } = server.services;
  const user = server.addUser({ roles: ["admin"] });
  const token = store.change(() => store.signIns.add(user));
  // Written straight to the store before the client connects, so this record can only arrive
  // through the subscription.
  store.change(() => store.announcements.write({ _id: "hello", message: "Hello" }));
  // Set before the start, so that the token is there as soon as the connection asks for it.
  connection.token = () => token;
  // Replacing "http" by "ws" keeps the host and port, and the cast is needed because the type of
  // the ws package differs from the browser's.
  connection.start({
    address: `${server.address.replace("http", "ws")}/data`,
    WebSocket: WebSocket as unknown as typeof globalThis.WebSocket,
  });
  const subscriptions = [
    "songs.private",
    "medleys",
    "songLists",
    "songUserAttributes",
    "nominations",
    "announcements",
  ].map((name) => connection.subscribe(name));
  // Without this wait the first lookup could run before the stored records have come in.
  await waitUntilReactive(() => subscriptions.every((each) => each.ready()));
  expect(AnnouncementsCollection.findOne("hello")).toMatchObject({ message: "Hello" });

  const song = songRecord();
  await callServerMethodWithoutRetry("songs.insert", song);
  expect(SongsCollection.findOne(song._id)).toMatchObject({ name: song.name, userId: user });
  await callServerMethodWithoutRetry("songUserAttributes.set", {
    songId: song._id,
    attributes: { key: "G" },
  });
  // The attributes are found under the song's own id.
  expect(SUACollection.findOne(song._id)).toMatchObject({ key: "G" });
  await callServerMethodWithoutRetry("medleys.insert", { name: "Set", medleySongs: [song] });
  expect(MedleysCollection.findOne({ name: "Set" })?.medleySongs).toMatchObject([{ _id: song._id }]);
  await rpcNominateSong({ songId: song._id });
  // Compared exactly, unlike the others: the nomination carries the id and name of the song and no
  // more of it.
  expect(NominationsCollection.findOne({ songId: song._id })?.song).toEqual({
    _id: song._id,
    name: song.name,
  });
  // The id of the new list is made here and not by the server; `as const` keeps the type at the
  // literal true.
  const newLists = [{ _id: newRecordId(), name: "Jam", hasSong: true as const, newList: true as const }];
  await rpcSetListsForSongOrMedley({ songId: song._id, newLists });
  expect(SongListsCollection.findOne({ name: "Jam" })?.songs).toMatchObject([{ _id: song._id }]);
  expect(await rpcFetchSong({ songId: song._id })).toMatchObject({ song, songUserAttributes: { key: "G" } });
});
