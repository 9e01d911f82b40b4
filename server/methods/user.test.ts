/*
 * Drives the account methods as a browser page would and checks what comes back: the page's own
 * copy of the user's record, the mails the test server kept, or the error a call is refused with.
 * One server is started for all the tests here, so they share its store and its mails. Each test
 * therefore adds its own users, and reads the last mail straight after the call that sent it.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { songRecord } from "../testing/songRecord";
import { startTestServer, type TestServer } from "../testing/startTestServer";

let server: TestServer;
beforeAll(async () => (server = await startTestServer()));
afterAll(() => server.stop());

test("what a user sets comes back in their record", async () => {
  const id = server.addUser();
  const page = await server.page(id);
  // "p" is sent twice, yet the record must list it once, in the place where it first came.
  for (const code of ["p", "k", "p"]) await page.call("user.milestones.record", code);
  await page.call("user.hiddenMessages.add", "hello");
  await page.call("user.announcements.read", "news");
  // Null is a value like the others here: it must be stored under the key, not taken as a wish to
  // remove it.
  await page.call("user.preferences.set", { key: "recorder", value: null });
  await page.call("user.preferences.set", { key: "clickFreqStd", value: "2o" });
  await page.call("user.setName", { firstName: " Ada ", lastName: null });
  // The 500 has no effect. One call counts as one minute, whatever a page claims, so 1 is expected
  // below.
  await page.call("updatePlayedMinutes", { inc: 500 });
  await page.call("touchLastVersion", { version: "409.0" });
  expect(page.copyOf(0).get(id)).toMatchObject({
    milestones: ["p", "k"],
    playedMinutes: 1,
    profile: {
      firstName: "Ada",
      lastName: "",
      lastSeenVersion: "409.0",
      hiddenMessages: ["hello"],
      announcementsRead: ["news"],
      preferences: { recorder: null, clickFreqStd: "2o" },
    },
  });
  await page.call("user.milestones.resetAll");
  expect(page.copyOf(0).get(id)).toMatchObject({ milestones: [] });
});

// "constructor" is found on plain objects by inheritance, so it shows that only own keys count as
// settings. The list of 900 letters takes 3601 characters as JSON: 2700 for the quoted letters,
// 899 commas and 2 brackets. That is over the limit of 2000.
test.each([
  [
    "user.preferences.set",
    { key: "constructor", value: 1 },
    "This setting is not known to the server. Please reload.",
  ],
  [
    "user.preferences.set",
    { key: "recorder", value: Array(900).fill("a") },
    "This setting is too long to be saved",
  ],
  ["user.setName", { firstName: " ", lastName: "Lark" }, "First name is required"],
  ["user.addEmail", { email: "a@b@c" }, "Email address is not valid"],
])("%s refuses what it cannot store, with a sentence", async (name, argument, reason) => {
  const page = await server.page(server.addUser());
  await expect(page.call(name, argument)).rejects.toMatchObject({ error: "bad-request", reason });
});

test("messages to support say who wrote them, from what", async () => {
  const page = await server.page(server.addUser({ email: "ann@example.org" }));
  await page.call("sendMessageToSupport", {
    subject: "",
    body: "It squeaks",
    diagnosticInfo: { os: "Linux", cordova: false },
  });
  expect(server.mails.at(-1)).toMatchObject({ to: "support@example.org", replyTo: "ann@example.org" });
  // `[^]` also matches line breaks, which the dot does not, so the address and the system may
  // stand on later lines in this order.
  expect(server.mails.at(-1)!.text).toMatch(/^It squeaks\n[^]*address: ann@example.org\n[^]*os: Linux/);
  const visitor = await server.page();
  // The line break in this address could begin a header of its own in a mail. The message must
  // still go out, but without a reply address.
  await visitor.call("sendPartingFeedback", { name: "Bob", email: "no address\r\nBcc: x@y", message: "Bye" });
  expect(server.mails.at(-1)!.replyTo).toBeUndefined();
});

test("an administrator gets all users without their secrets, and all songs", async () => {
  const id = server.addUser({ roles: ["admin"] });
  const owner = server.addUser({ firstName: "Eve" });
  const song = songRecord();
  await (await server.page(owner)).call("songs.insert", song);
  const page = await server.page(id);
  // The last check counts on this being the one visit reported in these tests. The owner's page
  // inserts a song but reports no visit, so one active user is expected.
  await page.call("touchLastVisit", { cordova: true });
  const { users, songs } = await page.call<{ users: object[]; songs: object[] }>("godModeData");
  // Joining the keys pins down both the members and their order, so a member newly added to what
  // administrators receive makes this fail.
  expect(users.map((user) => Object.keys(user).join())).toContain("_id,emails,createdAt,roles,profile");
  expect(songs).toContainEqual(expect.objectContaining({ _id: song._id, userId: owner, userFirst: "Eve" }));
  const now = new Date();
  expect(await page.call("getMonthlyActiveUsers")).toEqual([
    { year: now.getUTCFullYear(), month: now.getUTCMonth() + 1, activeUsers: 1 },
  ]);
});
