/*
 * Exercises the methods for references, link descriptions and nominations through a test server,
 * as the pages of several users would call them. One server serves the whole run, while three new
 * users and a song of Ann's are made before each test, so no test meets the references of another.
 * Requests to outside addresses are answered from a shared map that tests fill before asking for a
 * description. The map is not emptied in between, so tests need addresses of their own.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from "vitest";
import type { LinkDescription } from "../../types/LinkDescription";
import { checkRecord } from "../../types/schemas/checkRecord";
import { NominationSchema } from "../../types/schemas/NominationSchema";
import { SongReferenceSchema } from "../../types/schemas/SongReferenceSchema";
import type { SongReference } from "../../types/SongReference";
import { RefusedAddress, type OutsidePage } from "../http/guardedFetch";
import { songRecord } from "../testing/songRecord";
import { startTestServer, type TestServer } from "../testing/startTestServer";
import type { TestPage } from "../testing/TestPage";

/**
 * Keyed by the exact address. An entry gives only what differs from an empty HTML page with status
 * 200.
 */
const outside = new Map<string, Partial<OutsidePage>>();
let server: TestServer;
let ann: TestPage;
let bob: TestPage;
let admin: TestPage;
let songId: string;

beforeAll(async () => {
  // Lookups of music links go to this address, so a test must register their answers under it,
  // query included.
  server = await startTestServer(
    { MUSIC_LINKS_URL: "https://links.example/find" },
    {
      fetchOutside: async (url) => {
        // The two errors lead to different results: this one makes the method refuse the link,
        // while an unknown page only leaves the address as its own title.
        if (url.includes("10.0.0.1")) throw new RefusedAddress();
        const page = outside.get(url);
        if (!page) throw new Error("No such page");
        return { url, status: 200, type: "text/html", text: "", ...page };
      },
    },
  );
});
afterAll(() => server.stop());

beforeEach(async () => {
  const ids = [server.addUser(), server.addUser(), server.addUser({ roles: ["admin"] })];
  // Promise.all keeps the order of the ids, so the third page is the administrator's.
  [ann, bob, admin] = (await Promise.all(ids.map((id) => server.page(id)))) as [TestPage, TestPage, TestPage];
  songId = await ann.call<string>("songs.insert", songRecord());
});

/**
 * The userId must not be stored, as references.add names the caller instead. Were it kept, Ann's
 * link would be missing from her own list.
 */
const link = (url: string) => ({ songId, url, type: "r", title: "Live", userId: "somebody" });
const add = (page: TestPage, url: string, makePublic?: boolean) =>
  page.call<string>("references.add", { reference: link(url), makePublic });
/**
 * Also holds each fetched reference against the schema. Urls are cut to their last part for short
 * expectations; one from elsewhere, such as a spotify: link, stays whole.
 */
const seen = async (page: TestPage) => {
  const { references } = await page.call<{ references: SongReference[] }>("references.fetch", { songId });
  expect(references.filter((each) => checkRecord(SongReferenceSchema, each).refusal)).toEqual([]);
  return references.map(({ url }) => url.replace("https://example.org/", ""));
};

describe("references", () => {
  test("are seen by their user, all of the song's makers' by everybody, all by administrators", async () => {
    await add(ann, "https://example.org/ann");
    // Bob asks for a public link without having the right. The call succeeds, but the link stays
    // his own, which is why Carol doesn't see it below.
    const ofBob = await add(bob, "https://example.org/bob", true);
    await add(admin, "https://example.org/public", true);
    const carol = await server.page(server.addUser());
    // Ann's link is visible to everybody because she made the song, the administrator's because it
    // was saved without a userId.
    expect(await seen(ann)).toEqual(["ann", "public"]);
    expect(await seen(bob)).toEqual(["ann", "bob", "public"]);
    expect(await seen(carol)).toEqual(["ann", "public"]);
    expect(await seen(admin)).toEqual(["ann", "bob", "public"]);

    await admin.call("songs.makePublic", { songId });
    expect(await seen(carol), "a former owner's links stay").toEqual(["ann", "public"]);
    await admin.call("references.makePublic", ofBob);
    expect(await seen(carol)).toEqual(["ann", "bob", "public"]);
    // Once public, the link no longer belongs to Bob, so even he who added it can't delete it.
    await expect(bob.call("references.delete", ofBob)).rejects.toMatchObject({ error: "unauthorized" });
  });

  test("are deleted by their user and hidden by others", async () => {
    const id = await add(ann, "https://example.org/ann");
    await expect(bob.call("references.delete", id)).rejects.toMatchObject({ error: "unauthorized" });
    // Hidden twice to show that the id is still listed once.
    await bob.call("references.hide", { songId, refId: id });
    await bob.call("references.hide", { songId, refId: id });
    const fetched = await bob.call<{ hiddenReferenceIds: string[] }>("references.fetch", { songId });
    expect(fetched.hiddenReferenceIds).toEqual([id]);
    await ann.call("references.delete", id);
    // The second deletion finds nothing and must succeed all the same.
    await ann.call("references.delete", id);
    expect(await seen(ann)).toEqual([]);
  });

  test("cannot run a script", async () => {
    await expect(add(ann, "javascript:alert(1)")).rejects.toMatchObject({ reason: "Link is not valid" });
    // The check can't simply demand a web address: spotify: links have to stay valid.
    await add(ann, "spotify:track:abc");
    expect(await seen(ann)).toEqual(["spotify:track:abc"]);
  });
});

describe("an address to link to", () => {
  const describeLink = (url: string) => ann.call<LinkDescription>("references.processURL", { url });

  test("is named by its page, else by itself", async () => {
    // Tries several things at once: og:title wins over the title element, attributes may come in
    // either order with double, single or no quotes, entities are decoded, and a line break with
    // its indentation becomes one space.
    outside.set("https://example.org/tune", {
      text: `<head><title>Tune</title><meta content="Tom &amp; Jerry&#8217;s
        Reel" property='og:title'><meta name=author content=Ann></head>`,
    });
    outside.set("https://example.org/plain", { text: "<title>\n Plain </title>" });
    // An error page has a title too, but it must not become the name of the link.
    outside.set("https://example.org/gone", { status: 404, text: "<title>Not found</title>" });
    // The address is sent with spaces around it and must be trimmed before the fetch, since the
    // map knows it only without them.
    expect(await describeLink(" https://example.org/tune ")).toEqual({
      url: "https://example.org/tune",
      title: "Tom & Jerry’s Reel",
      artist: "Ann",
    });
    expect(await describeLink("https://example.org/plain")).toMatchObject({ title: "Plain" });
    for (const url of ["https://example.org/gone", "https://nobody.example/"])
      expect(await describeLink(url)).toEqual({ url, title: url });
    await expect(describeLink("http://10.0.0.1/")).rejects.toMatchObject({
      error: "bad-request",
      reason: "That link can’t be used. Please check it.",
    });
  });

  test("comes with the same music on other platforms", async () => {
    // No page is registered under this address itself, so the title falls back to the address
    // while the providers still come from the lookup.
    const url = "https://open.spotify.com/track/abc";
    // The name doubles as entity id. "other" gets a link but no entity below, and so must be
    // missing from the providers.
    const platform = (name: string) => ({ url: `https://${name}.example/1`, entityUniqueId: name });
    outside.set(`https://links.example/find?url=${encodeURIComponent(url)}`, {
      type: "application/json",
      text: JSON.stringify({
        entityUniqueId: "spotify",
        linksByPlatform: Object.fromEntries(["spotify", "youtube", "other"].map((n) => [n, platform(n)])),
        entitiesByUniqueId: {
          spotify: { title: "Song", artistName: "Band", thumbnailUrl: "https://a.example/1.png" },
          youtube: { title: "Song (Live)", artistName: "Channel" },
        },
      }),
    });
    // The spotify: form has to become the web address first, because the lookup is registered
    // under that one.
    expect(await describeLink("spotify:track:abc")).toEqual({
      url,
      title: url,
      originalProvider: "spotify",
      providers: {
        spotify: {
          url: "https://spotify.example/1",
          title: "Song",
          artistName: "Band",
          thumbnailUrl: "https://a.example/1.png",
        },
        youtube: {
          url: "https://youtube.example/1",
          title: "Song (Live)",
          artistName: "Channel",
          channelName: "Channel",
        },
      },
    });
  });
});

test("nominations are made once by contributors and read by administrators", async () => {
  // The empty last name must leave no value behind in the nomination expected below.
  const carolId = server.addUser({ firstName: "Carol", lastName: "", roles: ["contributor"] });
  const carol = await server.page(carolId);
  // Both subscriptions are open before the first nomination, so the entry arrives as a live
  // change. Carol's stays empty although she may nominate.
  const [all, none] = await Promise.all([
    admin.subscribe(1, "nominations"),
    carol.subscribe(1, "nominations"),
  ]);
  await expect(ann.call("nominations.insert", { songId })).rejects.toMatchObject({ error: "unauthorized" });
  expect(await carol.call("nominations.fetchForSong", { songId })).toBeUndefined();
  await carol.call("nominations.insert", { songId });
  // Accepted without an error but without effect: the userId expected next is still Carol's.
  await admin.call("nominations.insert", { songId });
  expect(all.get(songId)).toEqual({
    _id: songId,
    songId,
    userId: carolId,
    userFirst: "Carol",
    createdAt: expect.any(Date),
    song: { _id: songId, name: "Cluck Old Hen" },
  });
  expect(checkRecord(NominationSchema, all.get(songId)).refusal).toBeUndefined();
  expect(none.size).toBe(0);
  expect(await carol.call("nominations.fetchForSong", { songId })).toMatchObject({ userId: carolId });
  // Deleting the song must take its nomination along. The wait allows for the change reaching the
  // subscription after the call has returned.
  await ann.call("songs.delete", songId);
  await admin.until(() => all.size === 0);
});
