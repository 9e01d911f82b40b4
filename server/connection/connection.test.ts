/*
 * Drives a started test server through test pages and checks what passes over the connection: the
 * order of messages, repeated calls, the exchange of records at a sign-in, and the refusal of
 * foreign or malformed input. The methods registered here count their runs in `runs`, and two of
 * them stay unanswered until a test calls `finish`. The tests share one server and these two
 * variables, so those that count set `runs` back to 0 first.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { z } from "zod";
import { method, noArgument, writingMethod } from "../methods/method";
import { songRecord } from "../testing/songRecord";
import { startTestServer, type TestServer } from "../testing/startTestServer";
import { TestPage } from "../testing/TestPage";

let runs = 0;
let finish: (answer: string) => void;
/**
 * The count goes up before the promise is returned, so `untilRun` tells that a method has started,
 * not that it has ended. `finish` belongs to the latest waiting call only.
 */
const waitToFinish = () => {
  runs++;
  return new Promise<string>((resolve) => (finish = resolve));
};
writingMethod("test.write", noArgument, () => ++runs);
method("test.wait", z.string(), waitToFinish);
method("test.waitOutside", noArgument, waitToFinish, { outside: true });

/**
 * Gives the event loop a turn at each step so that messages can arrive. It has no limit of its
 * own; a run that never comes ends with the test's time limit.
 */
async function untilRun(count: number): Promise<void> {
  while (runs < count) await new Promise(setImmediate);
}

let server: TestServer;
beforeAll(async () => (server = await startTestServer()));
afterAll(() => server.stop());

test("a change reaches the caller before the answer, the user's other pages too, and nobody else", async () => {
  const id = server.addUser();
  const page = await server.page(id);
  const other = await server.page(id);
  const stranger = await server.page(server.addUser());
  for (const each of [page, other, stranger]) await each.subscribe(1, "songs.private");
  // With this first song the counts below are 2 after the second insert and 1 after the deletion.
  await page.call("songs.insert", songRecord());

  const song = songRecord();
  await page.call("songs.insert", song);
  expect(page.messages.slice(-2)).toMatchObject([{ t: "docs" }, { t: "done", r: song._id }]);
  // The other page gets no `done` to wait for, so the size of its copy shows that the change has
  // come.
  await other.until(() => other.copyOf(1).size === 2);
  const { _id } = song;
  expect(other.messages.at(-1)).toMatchObject({ t: "docs", d: [{ s: 1, c: "songs", put: [{ _id }] }] });

  await page.call("songs.delete", _id);
  await other.until(() => other.copyOf(1).size === 1);
  expect(other.messages.at(-1)).toEqual({ t: "docs", d: [{ s: 1, c: "songs", del: [_id] }] });
  expect(stranger.copyOf(1).size).toBe(0);
});

test("a call cut off and sent again is done once, also when the server was started anew", async () => {
  runs = 0;
  const page = await server.page(server.addUser());
  // Sent by hand, because the answer is lost with the connection. The repeated call below must
  // give 1, the result of the first run; running again would give 2.
  page.send({ t: "call", id: 1, m: "test.write" });
  await untilRun(1);
  page.drop();
  await page.connect();
  expect(await page.call("test.write", undefined, 1)).toBe(1);

  page.send({ t: "call", id: 2, m: "test.wait", a: "" });
  await untilRun(2);
  page.drop();
  await page.connect();
  // The first run is still waiting here, and the repeated call has to join it. A second start
  // would raise `runs` to 3 and replace `finish`.
  const answer = page.call("test.wait", "", 2);
  // Gives the repeated call time to arrive while the first run is still open.
  await new Promise((resolve) => setTimeout(resolve, 50));
  finish("late");
  expect(await answer).toBe("late");

  await server.restart();
  await page.connect();
  // The answer to call 1 has to outlast the restart. `runs` stays at 2, one for the write and one
  // for the wait.
  expect(await page.call("test.write", undefined, 1)).toBe(1);
  expect(runs).toBe(2);
});

test("a sign-in cut off before its answer is repeated by the answer", async () => {
  const id = server.addUser();
  const magicCode = await (await server.page(id)).call("getMagicLoginToken");
  const page = await server.page();
  const { token } = await page.call<{ token: string }>("accounts.signIn", { magicCode }, 1);
  page.drop();
  // The new connection starts signed out. Repeating call 1 has to give the same token and also
  // sign this connection in.
  expect((await page.connect()).user).toBe(null);
  expect(await page.call("accounts.signIn", { magicCode }, 1)).toEqual({ userId: id, token });
  expect(page.user).toBe(id);
});

test("calls of a page run in order; those that wait for the outside hold nothing up", async () => {
  runs = 0;
  const page = await server.page();
  const outside = page.call("test.waitOutside");
  await untilRun(1);
  // The next waiting call overwrites `finish`, so the resolver of the outside call is put aside.
  const finishOutside = finish;
  const first = page.call("test.wait", "");
  await untilRun(2);
  const second = page.call("test.write");
  await new Promise((resolve) => setTimeout(resolve, 50));
  // The outside call made it 1 and `first` made it 2. The write is held back behind `first`, and
  // gives 3 once that has ended.
  expect(runs).toBe(2);
  finish("first");
  expect([await first, await second]).toEqual(["first", 3]);
  finishOutside("outside");
  expect(await outside).toBe("outside");
});

test("a change of the user exchanges all records in one message", async () => {
  const id = server.addUser();
  const owner = await server.page(id);
  await owner.call("songs.insert", songRecord());
  const page = await server.page();
  await page.subscribe(1, "songs.public");
  expect((await page.subscribe(2, "songs.private")).size).toBe(0);

  const before = page.messages.length;
  await page.call("accounts.signIn", { magicCode: await owner.call("getMagicLoginToken") });
  // Arrays must match in length here, so this also says that just two messages came and that
  // subscription 1, the public songs, was not sent again.
  expect(page.messages.slice(before)).toMatchObject([
    {
      t: "docs",
      user: id,
      d: [
        { s: 0, c: "users" },
        { s: 2, c: "songs" },
      ],
    },
    { t: "done" },
  ]);
  expect(page.copyOf(2).size).toBe(1);
  await page.call("accounts.signOut");
  expect(page.messages.at(-2)).toMatchObject({ t: "docs", user: null });
  expect([page.copyOf(0).size, page.copyOf(2).size]).toEqual([0, 0]);
});

test("nobody gets at what is not theirs", async () => {
  const victim = server.addUser();
  const song = songRecord();
  await (await server.page(victim)).call("songs.insert", song);
  const thief = server.addUser();
  const page = await server.page(thief);
  const before = page.copyOf(0).get(thief);

  const unauthorized = { error: "unauthorized" };
  await expect(page.call("songs.update", { ...song, name: "Mine" })).rejects.toMatchObject(unauthorized);
  await expect(page.call("songs.delete", song._id)).rejects.toMatchObject(unauthorized);
  await expect(page.call("impersonateUser", victim)).rejects.toMatchObject(unauthorized);
  await expect(page.call("godModeData")).rejects.toMatchObject(unauthorized);
  await expect(page.call("user.preferences.set", { key: "roles", value: ["admin"] })).rejects.toMatchObject({
    error: "bad-request",
  });
  await expect(page.call("users.update", { roles: ["admin"] })).rejects.toMatchObject({
    error: "method-not-found",
  });
  // The call succeeds, but the foreign `_id` and the `roles` in it must have no effect, which the
  // comparison with `before` shows for the caller's own record.
  await page.call("user.setName", { firstName: "Ada", lastName: "Lark", roles: ["admin"], _id: victim });
  expect(await page.subscribe(1, "users")).toEqual(new Map());
  expect([...(await page.subscribe(2, "user")).keys()]).toEqual([thief]);
  expect(page.copyOf(0).get(thief)).toEqual(before);
  expect(server.services.store.songs.find(song._id)).toMatchObject({ name: song.name, userId: victim });

  const signedOut = await server.page();
  await expect(signedOut.call("songs.insert", songRecord())).rejects.toMatchObject(unauthorized);
  expect(signedOut.copyOf(0).size).toBe(0);
});

// The row with bytes holds a valid `pong`, so it is refused for being binary and not for its
// content. 1009 is the WebSocket code for a message that is too big.
test.each<[string, string | Buffer, number]>([
  ["no JSON", "{", 4000],
  ["no message", '{"t":"drop"}', 4000],
  ["a second greeting", '{"t":"hello","v":1,"client":"somebody else there"}', 4000],
  ["bytes", Buffer.from('{"t":"pong"}'), 4000],
  ["10 MB", "x".repeat(10_000_000), 1009],
])("a page that sends %s is cut off, and only that page", async (_what, data, code) => {
  const [page, other] = [await server.page(), await server.page()];
  page.socket.send(data);
  expect((await page.closed).code).toBe(code);
  expect(await other.call("songs.fetchMultiple", [])).toEqual({ songs: [] });
});

test("a page must greet before it calls", async () => {
  // Built by hand and only opened, so no greeting has gone out before the call.
  const page = new TestPage(server.address);
  await page.open();
  page.send({ t: "call", id: 1, m: "test.write" });
  expect(await page.closed).toEqual({ code: 4000, reason: "A page says hello once, and first" });
});
