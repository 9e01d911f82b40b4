/*
 * Runs the band preset methods against one server that the whole file shares. Each test adds its
 * own users, so presets of an earlier test are not in the way. A preset is written by a call and
 * read back from the user's own document in the page's first copy, without waiting, so the checks
 * also rely on the change having arrived by the time the call answers.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { newRecordId } from "../../types/newRecordId";
import type { SerializedMedley } from "../../types/SerializedMedley";
import type { UserDocument } from "../../types/UserDocument";
import { songRecord } from "../testing/songRecord";
import { startTestServer, type TestServer } from "../testing/startTestServer";

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

/**
 * `presets` is a function because the document in the copy changes with each call; a value taken
 * here would stay as it was before the first preset.
 */
async function pageOf(user: string) {
  const page = await server.page(user);
  const presets = () => (page.copyOf(0).get(user) as unknown as UserDocument).bandPresets;
  const change = (preset: object) => page.call("user.bandPresets.upsert", preset);
  return { page, presets, change };
}

test("a preset takes over the members sent, its band as a whole", async () => {
  const [ann, bob] = await Promise.all([pageOf(server.addUser()), pageOf(server.addUser())]);
  await ann.change({ _id: "d:4/4", timeSignature: "4/4", band: { g_c: "a", b_c: "b", later: [1] } });
  await bob.change({ _id: "d:4/4", band: { g_c: "c" } });
  // The name is cut from 90 characters to 80, and `userId` is not stored. The time signature,
  // which is not sent, stays "4/4".
  await ann.change({ _id: "d:4/4", name: "x".repeat(90), userId: "bob" });
  // `band` is replaced rather than merged: `b_c` from the first call is gone afterwards, while the
  // member `later`, of whatever shape, is kept as sent.
  await ann.change({ _id: "d:4/4", band: { g_c: "d", later: [2] } });
  expect(ann.presets()).toEqual([
    { _id: "d:4/4", name: "x".repeat(80), timeSignature: "4/4", band: { g_c: "d", later: [2] } },
  ]);
  expect(bob.presets()).toEqual([{ _id: "d:4/4", band: { g_c: "c" } }]);
  await expect(ann.change({ name: "No id" })).rejects.toMatchObject({ error: "bad-request" });
});

test("what played with a deleted preset keeps its sound", async () => {
  const { page, presets, change } = await pageOf(server.addUser());
  const band = { g_c: "swing" };
  await change({ _id: "mine", name: "Mine", timeSignature: "4/4", band });
  const song = songRecord();
  await page.call("songs.insert", song);
  await page.call("songUserAttributes.set", { songId: song._id, attributes: { presetId: "mine", key: "G" } });
  const entry = { _id: song._id, name: song.name };
  const medley: SerializedMedley = {
    _id: newRecordId(),
    name: "Set",
    medleySongs: [
      { ...entry, presetId: "mine" },
      { ...entry, presetId: "other" },
    ],
  };
  await page.call("medleys.insert", medley);
  // A second user refers to a preset by the same id, to show that counting and deleting stop at
  // the caller's own records.
  const other = await pageOf(server.addUser());
  await other.page.call("songUserAttributes.set", { songId: song._id, attributes: { presetId: "mine" } });

  expect(await page.call("user.bandPresets.countSongsWithPreset", { presetId: "mine" })).toBe(1);
  await page.call("user.bandPresets.delete", { presetId: "mine" });
  // Deleting again must pass without an error, since a preset that is already gone is the state
  // asked for.
  await page.call("user.bandPresets.delete", { presetId: "mine" });

  expect(presets()).toEqual([]);
  const attributes = await page.call("songs.fetchSUA", { songId: song._id });
  // The preset's band takes the place of its id, and the key chosen beside it is untouched.
  expect(attributes).toMatchObject({ key: "G", band });
  expect(attributes).not.toHaveProperty("presetId");
  const { medleys } = await page.call<{ medleys: SerializedMedley[] }>("medleys.fetchMultiple", [medley._id]);
  expect(medleys[0]!.medleySongs).toMatchObject([{ band }, { presetId: "other" }]);
  expect(medleys[0]!.medleySongs[0]).not.toHaveProperty("presetId");
  expect(await other.page.call("songs.fetchSUA", { songId: song._id })).toMatchObject({ presetId: "mine" });
});
