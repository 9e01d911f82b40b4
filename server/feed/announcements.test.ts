/*
 * Starts a test server and follows announcements from the store to pages, moving the server's
 * clock instead of waiting. One page stays open to see a live removal. Later checks open a new
 * page each time, so they see what a fresh subscription gives at that moment.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Announcement } from "../../types/Announcement";
import { startTestServer, type TestServer } from "../testing/startTestServer";

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

test("announcements go to signed-in users until they end; full-screen ones not before their time", async () => {
  const { store } = server.services;
  const inMinutes = (minutes: number) => new Date(server.clock.now() + minutes * 60_000);
  const announcements: Announcement[] = [
    { _id: "open", message: "Hello", filters: ["only-ios"] },
    { _id: "over", message: "Past", hideAt: inMinutes(-1) },
    { _id: "soon", message: "The page waits for its time", showAt: inMinutes(10), hideAt: inMinutes(30) },
    { _id: "cover", message: "Stop", fullScreen: true, showAt: inMinutes(10) },
  ];
  store.change(() => announcements.forEach((each) => store.announcements.write(each)));
  const user = server.addUser();
  const shown = async () =>
    [...(await (await server.page(user)).subscribe(1, "announcements")).keys()].sort();

  const page = await server.page(user);
  const copies = await page.subscribe(1, "announcements");
  expect(copies.get("open")).toEqual(announcements[0]);
  // The one that ended a minute ago is missing, and so is the full-screen one, due in ten minutes.
  // The other early one is sent at once, as the page itself waits.
  expect([...copies.keys()].sort()).toEqual(["open", "soon"]);
  expect((await (await server.page()).subscribe(1, "announcements")).size).toBe(0);

  store.change(() => store.announcements.write({ ...announcements[0]!, hideAt: inMinutes(-1) }));
  await page.until(() => !copies.has("open"));
  server.clock.advance(15 * 60_000);
  // At 15 minutes the full-screen one is due; at 35 the one ending at 30 is gone.
  expect(await shown()).toEqual(["cover", "soon"]);
  server.clock.advance(20 * 60_000);
  expect(await shown()).toEqual(["cover"]);
});
