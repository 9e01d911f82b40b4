/*
 * Checks the methods for songs, medleys and a user's choices for a song, as seen by an owner,
 * another user, an admin and a visitor who is not signed in. Users and pages are new for each
 * test, but the server and its store are shared, so public songs of earlier tests are still there
 * and are looked up by id instead of counted. Times are taken from the server's clock, which tests
 * may move forward. Changes are checked on the caller's page at once and on other pages after
 * waiting.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from "vitest";
import { newRecordId } from "../../types/newRecordId";
import type { SerializedMedley } from "../../types/SerializedMedley";
import type { SerializedSong } from "../../types/SerializedSong";
import { songRecord } from "../testing/songRecord";
import { startTestServer, type TestServer } from "../testing/startTestServer";
import type { TestPage } from "../testing/TestPage";

let server: TestServer;
let annId: string;
let bobId: string;
let adminId: string;
let ann: TestPage;
let bob: TestPage;
let admin: TestPage;
let visitor: TestPage;

beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

beforeEach(async () => {
  annId = server.addUser({ firstName: "Ann", lastName: "Lee" });
  bobId = server.addUser({ firstName: "Bob", lastName: "" });
  adminId = server.addUser({ roles: ["admin"] });
  [ann, bob, admin, visitor] = await Promise.all([
    server.page(annId),
    server.page(bobId),
    server.page(adminId),
    server.page(),
  ]);
});

/**
 * Reads as the visitor, so it also shows that a song can be fetched by its id without signing in.
 * It rejects when the song does not exist.
 */
const fetched = async (id: string) =>
  (await visitor.call<{ song: SerializedSong }>("songs.fetchOne", { songId: id })).song;

/**
 * Writes to the store directly, which gives a song without an owner and skips the insert method
 * with its rules. The time lies a second in the past, so it is not ahead of the server's clock.
 */
function addPublicSong(name = "Old Joe Clark"): string {
  const { store } = server.services;
  const { _id, ...content } = songRecord({ name });
  const time = new Date(server.clock.now() - 1000);
  store.change(() => store.songs.insert({ _id, createdAt: time, updatedAt: time }, content));
  return _id;
}

describe("songs", () => {
  test("come back as the editor made them, under the caller's name", async () => {
    const song = songRecord({ notes: "Crooked", band: { g_c: "x" }, presetId: "p" });
    // None of these members may be taken from the page: the owner and the owner's names come from
    // the caller, and the others are not stored.
    const foreign = {
      userId: bobId,
      userFirst: "Eve",
      originalUserId: adminId,
      unsynced: "new",
      role: "admin",
    };
    const id = await ann.call<string>("songs.insert", { ...song, ...foreign });
    expect(id).toBe(song._id);
    const { createdAt, updatedAt, ...stored } = await fetched(id);
    expect(stored).toEqual({ ...song, userId: annId, userFirst: "Ann", userLast: "Lee" });
    // No times were sent, so both are set by the server and are the same.
    expect(createdAt).toEqual(updatedAt);
  });

  test("are published by owner, and a change reaches every page before the caller's answer", async () => {
    const publicId = addPublicSong();
    const song = songRecord();
    // Subscribed before the song is inserted, so that it has to arrive as a change and not with
    // the first set of records.
    const [mine, others, everybodys] = await Promise.all([
      ann.subscribe(1, "songs.private"),
      bob.subscribe(1, "songs.private"),
      visitor.subscribe(1, "songs.public"),
    ]);
    await ann.call("songs.insert", song);
    const updatedAt = expect.any(Date);
    const owner = { userId: annId, userFirst: "Ann", userLast: "Lee" };
    // There is no waiting here, because the caller's copy must be up to date once the call has
    // answered. The list carries name, time and owner, but not the song's content.
    expect([...mine.values()]).toEqual([{ _id: song._id, name: song.name, updatedAt, ...owner }]);
    expect(others.size).toBe(0);
    expect(everybodys.get(publicId)).toEqual({ _id: publicId, name: "Old Joe Clark", updatedAt });
    expect(everybodys.has(song._id)).toBe(false);
    // Without a user the private songs are an empty set, not an error.
    expect((await visitor.subscribe(2, "songs.private")).size).toBe(0);

    await ann.call("songs.delete", song._id);
    expect(mine.size).toBe(0);
  });

  test("sent again are the same song, unless the id is another user's", async () => {
    const song = songRecord();
    const at = (ms: number) => new Date(server.clock.now() + ms);
    await ann.call("songs.insert", { ...song, updatedAt: at(-5000) });
    // The stored time is 5 seconds old and the one sent 9 seconds old, so the stored song stays.
    // The call still answers with its id, as if it had been saved.
    expect(await ann.call("songs.insert", { ...song, name: "Older", updatedAt: at(-9000) })).toBe(song._id);
    expect((await fetched(song._id)).name).toBe(song.name);
    // One second old is later than the stored 5 seconds, so this version replaces the stored one.
    expect(await ann.call("songs.insert", { ...song, name: "Newer", updatedAt: at(-1000) })).toBe(song._id);
    expect((await fetched(song._id)).name).toBe("Newer");

    // The id is taken by Ann's song, so Bob's is saved under a new one and hers is not touched.
    const other = await bob.call<string>("songs.insert", song);
    expect(other).toMatch(/^[A-Za-z0-9]{17}$/);
    expect(other).not.toBe(song._id);
    expect((await fetched(song._id)).userId).toBe(annId);
    // "temp" is not a valid record id, so a new one is made here as well.
    expect(await bob.call("songs.insert", { ...song, _id: "temp" })).toMatch(/^[A-Za-z0-9]{17}$/);
  });

  // The offsets are counted from the start, with the song stored at -5000. Thus -1000 lies between
  // the stored time and now and is kept, 60,000 is ahead of the clock, and -60,000 is older than
  // what is stored.
  test.each([
    ["an honest time is kept", -1000, "sent"],
    ["a time in the future becomes now", 60_000, "now"],
    ["a time before the stored one becomes now", -60_000, "now"],
  ])("%s", async (_name, ms, expected) => {
    const song = songRecord();
    const start = server.clock.now();
    await ann.call("songs.insert", { ...song, updatedAt: new Date(start - 5000) });
    const sent = new Date(start + ms);
    const stored = await ann.call<Date>("songs.update", { ...song, name: "New name", updatedAt: sent });
    // The server's "now" is not known exactly, so a difference of less than two seconds is
    // accepted.
    if (expected === "sent") expect(stored).toEqual(sent);
    else expect(Math.abs(stored.getTime() - server.clock.now())).toBeLessThan(2000);
    expect((await fetched(song._id)).updatedAt).toEqual(stored);

    server.clock.advance(10_000);
    // Ten seconds later the same content is sent with a new time. Since nothing else differs, the
    // earlier time is returned and stays stored.
    const again = { ...song, name: "New name", updatedAt: new Date(server.clock.now()) };
    expect(await ann.call("songs.update", again), "nothing has changed").toEqual(stored);
  });

  test("belong to their owner, whoever changes them", async () => {
    const song = songRecord({ notes: "Old" });
    const createdAt = new Date(server.clock.now() - 90_000);
    await ann.call("songs.insert", { ...song, createdAt });
    const refused = expect.objectContaining({ error: "unauthorized" });
    await expect(bob.call("songs.update", { ...song, name: "Mine" })).rejects.toEqual(refused);
    await expect(bob.call("songs.delete", song._id)).rejects.toEqual(refused);
    await expect(visitor.call("songs.insert", songRecord())).rejects.toEqual(refused);
    await expect(ann.call("songs.makePublic", { songId: song._id })).rejects.toEqual(refused);
    // Ann may not delete a public song either, because it has no owner.
    await expect(ann.call("songs.delete", addPublicSong())).rejects.toEqual(refused);

    const { notes, ...shorter } = song;
    // An update replaces the whole content, so the notes left out here disappear. The creation
    // time and the owner sent along are ignored.
    await ann.call("songs.update", { ...shorter, createdAt: new Date(0), userId: bobId });
    const stored = await fetched(song._id);
    expect(stored).toMatchObject({ userId: annId, createdAt });
    expect(stored, `"${notes}" was left out`).not.toHaveProperty("notes");
    // An admin can set the creation time, but the song still belongs to Ann.
    await admin.call("songs.update", { ...song, createdAt: new Date(0) });
    expect(await fetched(song._id)).toMatchObject({ userId: annId, createdAt: new Date(0) });
  });

  test("edited offline outlive a deletion made elsewhere", async () => {
    const song = songRecord();
    await ann.call("songs.insert", song);
    await ann.call("songs.delete", song._id);
    // The second deletion finds nothing and is accepted all the same.
    await ann.call("songs.delete", song._id);
    await expect(fetched(song._id)).rejects.toEqual(
      expect.objectContaining({ error: "document-not-found", reason: "Sorry, that song couldn't be found." }),
    );
    // Updating a song that is gone stores it again under its old id, with the caller as owner, so
    // work done offline is not lost.
    await ann.call("songs.update", { ...song, name: "Back" });
    expect(await fetched(song._id)).toMatchObject({ name: "Back", userId: annId });
  });

  test("are refused whole, with a sentence", async () => {
    const refusal = (reason: string) => expect.objectContaining({ error: "bad-request", reason });
    await expect(ann.call("songs.insert", songRecord({ name: "" }))).rejects.toEqual(
      refusal("Song name is required"),
    );
    // Each measure is valid on its own; it is their number that makes the song too long. The
    // refusal quotes the song's name, so that the user knows which one is meant.
    const measures = Array.from({ length: 20_000 }, () => ({ chord: "Am/G", half: true }));
    const endless = songRecord({ name: "Endless", sections: [{ measures }] });
    await expect(ann.call("songs.insert", endless)).rejects.toEqual(
      refusal("“Endless” is too long to be saved"),
    );
    expect((await ann.subscribe(1, "songs.private")).size).toBe(0);
  });

  test("made public lose their owner for good", async () => {
    const song = songRecord();
    await ann.call("songs.insert", song);
    await admin.call("nominations.insert", { songId: song._id });
    const [mine, everybodys, nominations] = await Promise.all([
      ann.subscribe(1, "songs.private"),
      visitor.subscribe(1, "songs.public"),
      admin.subscribe(1, "nominations"),
    ]);
    await admin.call("songs.makePublic", { songId: song._id });
    // The call was the admin's, so Ann's and the visitor's pages may hear of it only after it has
    // answered.
    await ann.until(() => mine.size === 0);
    await visitor.until(() => everybodys.has(song._id));
    // Searching the whole text finds the former owner's id in whatever member it might remain,
    // both in the fetched song and in the public list.
    expect(JSON.stringify([await fetched(song._id), ...everybodys.values()])).not.toContain(annId);
    expect(nominations.get(song._id)).toMatchObject({ status: "public", finalizedAt: expect.any(Date) });
    await expect(ann.call("songs.update", song)).rejects.toMatchObject({ error: "unauthorized" });
  });
});

describe("medleys", () => {
  // The repetitions count up from 2, so two entries of the same song differ: in a medley of three
  // they are 2, 3 and 4.
  const medleyOf = (...songs: { _id: string; name: string }[]): SerializedMedley & { _id: string } => ({
    _id: newRecordId(),
    name: songs.map(({ name }) => name).join(" / "),
    bpm: 92.5,
    medleySongs: songs.map(({ _id, name }, index) => ({ _id, name, key: "G", reps: index + 2 })),
  });

  test("show their songs as they are now and leave out those that are gone", async () => {
    const [first, second] = [songRecord({ name: "One" }), songRecord({ name: "Two" })];
    await ann.call("songs.insert", first);
    await ann.call("songs.insert", second);
    const medley = medleyOf(first, second, first);
    await ann.call("medleys.insert", medley);
    const copies = await ann.subscribe(1, "medleys");
    // Bob's subscription does not hold Ann's medley, yet below he fetches it by its id.
    expect((await bob.subscribe(1, "medleys")).size).toBe(0);

    const fetch = () =>
      bob.call<{ medley: SerializedMedley; songs: SerializedSong[] }>("medleys.fetchOneWithSongs", {
        medleyId: medley._id,
      });
    const full = await fetch();
    expect(full.medley).toMatchObject({ ...medley, userId: annId, userFirst: "Ann" });
    // There is one song for each entry, in the medley's order, so a song that is played twice is
    // sent twice.
    expect(full.songs.map(({ name }) => name)).toEqual(["One", "Two", "One"]);

    // Only the song is changed. The medley shows the new name without having been saved again.
    await ann.call("songs.update", { ...second, name: "Deux" });
    const names = () =>
      (copies.get(medley._id) as unknown as SerializedMedley).medleySongs.map((s) => s.name);
    expect(names()).toEqual(["One", "Deux", "One"]);

    // Has to be read before the deletion, which gives the medley a new time.
    const before = copies.get(medley._id)!.updatedAt as Date;
    await ann.call("songs.delete", first._id);
    // Deleting the first song takes out both of its entries.
    expect(names()).toEqual(["Deux"]);
    expect(copies.get(medley._id)!.updatedAt, "pages fetch it again").not.toEqual(before);
    expect((await fetch()).medley.medleySongs).toHaveLength(1);
  });

  test("are saved once, changed by their owner, and stamped only by a change", async () => {
    const song = songRecord();
    await ann.call("songs.insert", song);
    const medley = medleyOf(song);
    expect(await ann.call("medleys.insert", medley)).toBe(medley._id);
    expect(await ann.call("medleys.insert", medley)).toBe(medley._id);
    await expect(bob.call("medleys.update", medley)).rejects.toMatchObject({ error: "unauthorized" });
    await expect(bob.call("medleys.delete", medley._id)).rejects.toMatchObject({ error: "unauthorized" });
    // The clock moves on before each update, so a new stamp could not be mistaken for the old one.
    server.clock.advance(1000);
    const stored = await ann.call("medleys.update", { ...medley, bpm: 100 });
    server.clock.advance(1000);
    // The content is equal to what is stored, so the earlier time comes back although a second has
    // passed.
    expect(await ann.call("medleys.update", { ...medley, bpm: 100 })).toEqual(stored);
    // A difference inside one entry counts as a change too, and gives a new time.
    const entries = [{ ...medley.medleySongs[0]!, skipIntros: true }];
    expect(await ann.call("medleys.update", { ...medley, medleySongs: entries })).not.toEqual(stored);
    await ann.call("medleys.delete", medley._id);
    expect(await ann.call("medleys.fetchMultiple", [medley._id])).toEqual({ medleys: [] });
  });
});

test("owners' names are those of today", async () => {
  const song = songRecord();
  await ann.call("songs.insert", song);
  const mine = await ann.subscribe(1, "songs.private");
  const { store } = server.services;
  // Changes the user alone and leaves the song as it is, so the new name on the page cannot come
  // from a saved copy in the song.
  store.change(() => store.users.update(annId, ({ profile }) => (profile.firstName = "Anna")));
  await ann.until(() => mine.get(song._id)?.userFirst === "Anna");
  expect(await fetched(song._id)).toMatchObject({ userFirst: "Anna" });
});

test("a user's choices for a song are merged, and seen by nobody else", async () => {
  const songId = addPublicSong();
  const [mine, others] = await Promise.all([
    ann.subscribe(1, "songUserAttributes"),
    bob.subscribe(1, "songUserAttributes"),
  ]);
  // The `userId` sent along names Bob, but the choices are stored for the caller: Bob's own
  // subscription stays empty.
  const set = (attributes: object) =>
    ann.call("songUserAttributes.set", { songId, userId: bobId, attributes });
  await set({ key: "G", tpm: 180, notes: "Slowly", asOn: true, unknown: 1 });
  // Null removes the tempo, a new member is added, and those not mentioned keep their values.
  // `unknown` from the call before was never stored.
  await set({ tpm: null, capoFret: 2 });
  const record = { _id: songId, songId, key: "G", capoFret: 2, notes: "Slowly", asOn: true };
  expect([...mine.values()]).toEqual([{ ...record, updatedAt: expect.any(Date) }]);
  expect(await ann.call("songs.fetchSUA", { songId })).toMatchObject(record);
  expect(await ann.call("songs.fetchOne", { songId })).toMatchObject({ songUserAttributes: record });
  expect(await bob.call("songs.fetchSUA", { songId })).toBeUndefined();
  expect(others.size).toBe(0);

  await expect(set({ tpm: "fast" })).rejects.toMatchObject({ reason: "Tempo is not valid" });
  const unknown = { songId: newRecordId(), attributes: { key: "G" } };
  // Choices for a song that does not exist are dropped without an error, so the page still has
  // just the one record.
  await ann.call("songUserAttributes.set", unknown);
  expect(mine.size).toBe(1);
});

test("signed out, one cannot try ids without end", async () => {
  const songId = newRecordId();
  const answers = await Promise.all(
    Array.from({ length: 310 }, () =>
      visitor.call("songs.fetchOne", { songId }).catch((error: { error: string }) => error.error),
    ),
  );
  expect(answers.at(0)).toBe("document-not-found");
  expect(answers.at(-1)).toBe("too-many-requests");
  server.clock.advance(61_000);
});
