/*
 * Drives the song list methods through the pages of two users, Ann who owns a list and Bob who
 * does not, and checks what reaches each page's subscription. Every test begins with new users,
 * new songs and a new list, while the server stays the same. The maps `listsOfAnn` and
 * `listsOfBob` are live copies, so they are read again after each call. The caller's own copy is
 * read at once; another user's page has to be waited for with `until`.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { newRecordId } from "../../types/newRecordId";
import { checkRecord } from "../../types/schemas/checkRecord";
import { SongListSchema } from "../../types/schemas/SongListSchema";
import type { SerializedMedley } from "../../types/SerializedMedley";
import type { SongList } from "../../types/SongList";
import type { UserDocument } from "../../types/UserDocument";
import { songRecord } from "../testing/songRecord";
import { startTestServer, type TestServer } from "../testing/startTestServer";
import type { TestPage } from "../testing/TestPage";

let server: TestServer;
let annId: string;
let bobId: string;
let ann: TestPage;
let bob: TestPage;
let listsOfAnn: Map<string, unknown>;
let listsOfBob: Map<string, unknown>;
let listId: string;
let songs: { _id: string; name: string }[];

beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

beforeEach(async () => {
  annId = server.addUser({ firstName: "Ann", lastName: "Lee" });
  bobId = server.addUser({ firstName: "Bob", lastName: "" });
  [ann, bob] = await Promise.all([server.page(annId), server.page(bobId)]);
  songs = ["The Zebra", "Ape", "10 Steps"].map((name) => songRecord({ name }));
  // Inserted one after the other, before the list refers to them. The list then holds them in the
  // order Zebra, Ape, 10 Steps, which is not the order of their names, so sorting can be told from
  // storing.
  for (const song of songs) await ann.call("songs.insert", song);
  listId = newRecordId();
  // `hasSong` and `newList` are not in the method's schema, which drops them instead of refusing
  // the call.
  await put(0, { newLists: [{ _id: listId, name: "Jam", hasSong: true, newList: true }] });
  await put(1, { addTo: [listId] });
  await put(2, { addTo: [listId] });
  listsOfAnn = await ann.subscribe(1, "songLists");
  listsOfBob = await bob.subscribe(1, "songLists");
});

const put = (song: number, where: object, page = ann) =>
  page.call("lists.setForSong", { songId: songs[song]!._id, medleyId: null, ...where });
/**
 * The default is evaluated at each call, so it follows the map that `beforeEach` assigns anew. The
 * result is undefined once the list has left the copy.
 */
const names = (lists = listsOfAnn) =>
  (lists.get(listId) as SongList | undefined)?.songs.map(({ name }) => name);
const refused = { error: "unauthorized" };

test("a list shows its songs as they are now, and each member only themselves", async () => {
  const medley: SerializedMedley = { _id: newRecordId(), name: "Set", medleySongs: [songs[1]!] };
  await ann.call("medleys.insert", medley);
  // Without a `songId` the medley itself becomes the entry, and it ends up last in the list.
  await ann.call("lists.setForSong", { medleyId: medley._id, addTo: [listId] });
  await bob.call("lists.add", { listId });
  await bob.call("lists.setCollapsed", { listId, collapsed: true });

  const song = (index: number) => ({ ...sentFields(songs[index]!), userFirst: "Ann", userLast: "Lee" });
  const shared = {
    _id: listId,
    name: "Jam",
    ownerId: annId,
    ownerName: { first: "Ann", last: "Lee" },
    songs: [song(0), song(1), song(2), { ...song(1), ...sentFields(medley), medleySongs: [song(1)] }],
    createdAt: expect.any(Date),
    publiclyEditable: false,
    sortMethod: "a",
  };
  // Both are members, yet each copy names only the user it was sent to, with that user's own
  // collapsed state.
  expect(listsOfBob.get(listId)).toEqual({ ...shared, users: [{ userId: bobId, collapsed: true }] });
  expect(listsOfAnn.get(listId)).toEqual({ ...shared, users: [{ userId: annId, collapsed: false }] });
  expect(checkRecord(SongListSchema, listsOfAnn.get(listId)).refusal).toBeUndefined();

  await ann.call("songs.update", { ...songs[1], ...songRecord({ _id: songs[1]!._id, name: "Monkey" }) });
  await ann.call("songs.delete", songs[0]!._id);
  // Four entries become three when the Zebra is deleted. The calls were Ann's, so Bob's copy may
  // lag behind her answers.
  await bob.until(() => names(listsOfBob)?.length === 3);
  expect(names(listsOfBob)).toEqual(["Monkey", "10 Steps", "Set"]);

  function sentFields({ _id, name }: { _id?: string; name: string }) {
    return { _id, name, userId: annId, updatedAt: expect.any(Date) };
  }
});

test("only its owner renames, opens and deletes it; others change the songs once it is open", async () => {
  await expect(put(0, { removeFrom: [listId] }, bob)).rejects.toMatchObject(refused);
  for (const [method, argument] of [
    ["lists.rename", { listId, name: "Mine" }],
    ["lists.setPublicPermissions", { listId, editable: true }],
    ["lists.delete", { listId }],
    ["lists.sort", { listId, sortMethod: "m", orderedSongIds: [] }],
  ] as const)
    await expect(bob.call(method, argument), method).rejects.toMatchObject(refused);

  const opened = await ann.call("lists.setPublicPermissions", { listId, editable: true });
  expect(opened).toEqual({ newValue: true });
  // Opening the list lets Bob change its songs. Taking the Zebra out and adding it again moves it
  // from first to last, which is how the wait below knows that both changes have arrived.
  await put(0, { removeFrom: [listId] }, bob);
  await put(0, { addTo: [listId] }, bob);
  await ann.until(() => names()?.at(-1) === "The Zebra");
  await expect(bob.call("lists.rename", { listId, name: "Mine" })).rejects.toMatchObject(refused);

  await expect(ann.call("lists.rename", { listId, name: "" })).rejects.toMatchObject({
    error: "bad-request",
    reason: "Name of song list is required",
  });
  await ann.call("lists.rename", { listId, name: "Sunday" });
  expect(listsOfAnn.get(listId)).toMatchObject({ name: "Sunday", songs: { length: 3 } });
});

test("a refused change of several lists changes none", async () => {
  const otherId = newRecordId();
  await put(0, { newLists: [{ _id: otherId, name: "Bob’s" }] }, bob);
  // Ann's own list comes first, so the song is already taken out of it when Bob's list is refused.
  // Only undoing the whole transaction brings the count back to three.
  await expect(put(0, { removeFrom: [listId, otherId] })).rejects.toMatchObject(refused);
  expect(names()).toHaveLength(3);
});

test("songs are added once, a new list is made once", async () => {
  await put(1, { addTo: [listId] });
  // The id is that of a list Ann owns, so it is used again, and the song that is already in it is
  // not added twice.
  await put(1, { newLists: [{ _id: listId, name: "Jam" }] });
  expect(names()).toHaveLength(3);
  expect(listsOfAnn.size).toBe(1);
  // Bob sends the id of Ann's list. He gets a list of his own under another id, and hers does not
  // appear among his.
  await put(1, { newLists: [{ _id: listId, name: "Taken" }] }, bob);
  expect([...listsOfBob.values()]).toMatchObject([
    { name: "Taken", ownerId: bobId, songs: [{ name: "Ape" }] },
  ]);
  expect(listsOfBob.has(listId)).toBe(false);
});

test("the user's own order keeps what the page did not know of", async () => {
  // The id in the middle belongs to no entry and is dropped. Ape is not mentioned, so it follows
  // the two that are: 10 Steps, The Zebra, Ape.
  const orderedSongIds = [songs[2]!._id, newRecordId(), songs[0]!._id];
  await ann.call("lists.sort", { listId, sortMethod: "m", orderedSongIds });
  expect(listsOfAnn.get(listId)).toMatchObject({ sortMethod: "m" });
  expect(names()).toEqual(["10 Steps", "The Zebra", "Ape"]);
  await ann.call("lists.sort", { listId, sortMethod: "a" });
  expect(listsOfAnn.get(listId)).toMatchObject({ sortMethod: "a" });
});

test("the user's record counts the lists that pages wait for", async () => {
  const previews = (page: TestPage, id: string) =>
    (page.copyOf(0).get(id) as UserDocument | undefined)?.listPreviews;
  // The numbers are lengths of names: "Jam" has 3 characters, "The Zebra" 9, "Ape" 3 and "10
  // Steps" 8.
  const preview = { name: 3, songs: [9, 3, 8], collapsed: false };
  expect(previews(ann, annId)).toEqual({ own: [preview], shared: [] });
  await bob.call("lists.add", { listId });
  expect(previews(bob, bobId)).toEqual({ own: [], shared: [preview] });
  await bob.call("lists.remove", { listId });
  expect(previews(bob, bobId)).toEqual({ own: [], shared: [] });
  expect(listsOfBob.size).toBe(0);

  await bob.call("lists.add", { listId });
  // For the owner this call does nothing and reports no error.
  await ann.call("lists.remove", { listId });
  expect(listsOfAnn.size, "owners stay").toBe(1);
  await ann.call("lists.delete", { listId });
  await ann.call("lists.delete", { listId });
  await bob.until(() => listsOfBob.size === 0);
  expect(previews(bob, bobId)).toEqual({ own: [], shared: [] });
});

test("everybody with its address can read a list, in the order it is shown", async () => {
  await bob.call("lists.add", { listId });
  const visitor = await server.page();
  const page = await visitor.call<{ list: object; songs: { name: string }[] }>(
    "fetchSongListPageData",
    listId,
  );
  expect(page).toMatchObject({
    list: { name: "Jam", publiclyEditable: false },
    owner: { profile: { firstName: "Ann", lastName: "Lee" } },
  });
  expect(page.songs.map(({ name }) => name)).toEqual(["10 Steps", "Ape", "The Zebra"]);
  // Bob joined above so that his id would show up here if the page were sent the list's members.
  expect(JSON.stringify(page)).not.toContain(bobId);
  await expect(visitor.call("fetchSongListPageData", newRecordId())).rejects.toMatchObject({
    error: "document-not-found",
    reason: "Sorry, that list couldn't be found.",
  });
});
