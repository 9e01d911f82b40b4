/*
 * Checks the two loaders of content against a running test server: song files from a temporary
 * folder, and the demo people with their music. The first test takes three songs through several
 * file versions while one is edited and one deleted by hand. The folder is removed after the
 * server has stopped.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { SerializedMedley } from "../../types/SerializedMedley";
import { songRecord } from "../testing/songRecord";
import { startTestServer, type TestServer } from "../testing/startTestServer";
import { loadDemoData } from "./loadDemoData";
import { loadSongFiles } from "./loadSongFiles";

let server: TestServer;
const folder = mkdtempSync(path.join(tmpdir(), "quaver-mill-songs-"));
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(async () => {
  await server.stop();
  rmSync(folder, { recursive: true });
});

/**
 * The file is named by the song's id, so writing a song again makes a new version of the same
 * file.
 */
function write(song: { _id: string }, name: string) {
  writeFileSync(path.join(folder, `${song._id}.json`), JSON.stringify({ ...song, name }));
}

test("each version of a song file is loaded once, never over an edit or after a deletion", async () => {
  const admin = await server.page(server.addUser({ roles: ["admin"] }));
  const songs = await admin.subscribe(1, "songs.public");
  const names = () => [...songs.values()].map(({ name }) => name).sort();
  const load = () => {
    server.clock.advance(1000);
    return loadSongFiles(server.services, folder);
  };
  const [kept, edited, deleted] = [songRecord(), songRecord(), songRecord()];
  write(kept, "Kept 1");
  write(edited, "Edited 1");
  write(deleted, "Deleted 1");
  writeFileSync(path.join(folder, "broken.json"), "{");
  writeFileSync(path.join(folder, "noname.json"), JSON.stringify({ ...songRecord(), name: "" }));
  expect(load()).toBe(3);
  expect(load()).toBe(0);
  // A refused file leaves no hash behind and is tried at every load: two bad files in two loads
  // make four lines.
  expect(server.logged.filter((line) => line.includes("song file refused"))).toHaveLength(4);

  write(kept, "Kept 2");
  write(edited, "Edited 2");
  expect(load()).toBe(2);
  await admin.call("songs.update", { ...edited, name: "By hand" });
  await admin.call("songs.delete", deleted._id);
  write(kept, "Kept 3");
  write(edited, "Edited 3");
  write(deleted, "Deleted 3");
  // Only the kept song counts. The edited one has a newer time than its last load, and the deleted
  // one is known but gone.
  expect(load()).toBe(1);
  write(edited, "Edited 4");
  write(deleted, "Deleted 4");
  // Version 3 was noted without being loaded, and that must not open the way for version 4.
  expect(load()).toBe(0);
  await admin.until(() => names().includes("Kept 3"));
  expect(names()).toEqual(["By hand", "Kept 3"]);
});

test("demo people come once, with music to share", async () => {
  const { store } = server.services;
  loadDemoData(store);
  loadDemoData(store);
  const ann = await server.page(store.users.findByEmail("ann@example.org")!._id);
  const ben = await server.page(store.users.findByEmail("ben@example.org")!._id);
  // Ben sees his own list and the one shared with him; Ann sees the two she owns.
  expect((await ben.subscribe(1, "songLists")).size).toBe(2);
  expect((await ann.subscribe(1, "songLists")).size).toBe(2);
  const [medley] = (await ann.subscribe(2, "medleys")).values();
  expect((medley as unknown as SerializedMedley).medleySongs.length).toBeGreaterThan(0);
});
