/*
 * These tests run real `DataConnection` and `UserAccount` objects against a test server, and in
 * the last test against a scripted socket. `openPage` stands for one browser page: it may store a
 * sign-in, builds both objects and connects them. The pages share one storage map and the list of
 * sockets, and both live on from test to test, so a test that depends on their contents empties
 * them first. Tests disconnect their pages at the end, and the server stops after the last one.
 */
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { WebSocket } from "ws";
import { songRecord } from "../../server/testing/songRecord";
import { startTestServer } from "../../server/testing/startTestServer";
import type { TestServer } from "../../server/testing/startTestServer";
import type { ServerMessage } from "../../types/DataMessages";
import { autorun, flush, waitUntilReactive } from "../reactive";
import { UserAccount } from "./Account";
import { DataConnection } from "./DataConnection";

interface Song {
  _id: string;
  name: string;
}

let server: TestServer;
let sockets: WebSocket[] = [];
const stored = new Map<string, string>();
vi.stubGlobal("localStorage", {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, text: string) => stored.set(key, text),
});

beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.stop());

/** Pages share the browser's storage. */
function openPage(signIn?: { userId: string; token: string }) {
  // Stored before the page is built, so that the page starts out signed in. A page opened without
  // a sign-in takes up whatever an earlier one left here.
  if (signIn) stored.set("qm-sign-in", JSON.stringify(signIn));
  const connection = new DataConnection();
  const account = new UserAccount(connection);
  class Socket extends WebSocket {
    constructor(address: string) {
      super(address);
      // Kept so that a test can reach the socket underneath a connection and cut it.
      sockets.push(this);
    }
  }
  connection.start({
    address: server.address.replace("http", "ws") + "/data",
    WebSocket: Socket as unknown as typeof globalThis.WebSocket,
  });
  return { connection, account };
}

function signInOf(userId: string) {
  const { store } = server.services;
  return { userId, token: store.change(() => store.signIns.add(userId)) };
}

test("a change made in one page is there before the call ends, and appears in the other", async () => {
  const user = server.addUser();
  const [here, there] = [openPage(signInOf(user)), openPage(signInOf(user))];
  const subscriptions = [here, there].map(({ connection }) => connection.subscribe("songs.private"));
  await waitUntilReactive(() => subscriptions.every((each) => each.ready()));
  const song = songRecord({ name: "Lark" });
  await here.connection.call("songs.insert", song);
  // There is no waiting here on purpose: the record has to be in the collection by the time the
  // call resolves. The other page hears of it from the server, so the next line does wait.
  expect(here.connection.collection<Song>("songs").findOne(song._id)?.name).toBe("Lark");
  await waitUntilReactive(() => there.connection.collection<Song>("songs").findOne(song._id));
  // Nobody holds it any more.
  subscriptions[0]!.stop();
  // Checked straight after `stop`, so the record has to leave the collection at once and not after
  // an answer from the server.
  expect(here.connection.collection<Song>("songs").findOne(song._id)).toBeUndefined();
  for (const { connection } of [here, there]) connection.disconnect();
});

test("cut off in the middle: calls run once, those without retry fail, only differences arrive", async () => {
  // Earlier tests left their sockets here. Emptied, the list has this page's first socket at index
  // 0, and the one made for the new connection comes after it.
  sockets = [];
  const user = server.addUser();
  const { connection, account } = openPage(signInOf(user));
  const subscription = connection.subscribe("songs.private");
  const kept = songRecord({ name: "Kept" });
  await connection.call("songs.insert", kept);
  await waitUntilReactive(() => subscription.ready());

  // The observer reports "+Kept" for the record that is already there. If the new connection
  // emptied and refilled the collection, "-Kept" and a second "+Kept" would follow.
  const events: string[] = [];
  connection
    .collection<Song>("songs")
    .find()
    .observe({
      added: ({ name }) => void events.push("+" + name),
      removed: ({ name }) => void events.push("-" + name),
    });
  const inserted = songRecord({ name: "Once" });
  const call = connection.call("lists.setForSong", {
    songId: kept._id,
    newLists: [{ _id: "aaaaaaaaaaaaaaaaa", name: "Tunes" }],
  });
  const insert = connection.call("songs.insert", inserted);
  const withoutRetry = connection.callWithoutRetry("user.milestones.record", "x");
  // The server receives them, but its answers are lost.
  sockets[0]!.removeAllListeners("message");
  // The delay leaves the server time to carry out the calls before the socket is cut without a
  // closing handshake.
  setTimeout(() => sockets[0]!.terminate(), 50);
  await expect(withoutRetry).rejects.toMatchObject({ error: "invocation-failed" });
  expect(connection.connected()).toBe(false);
  // Asked while there is no connection, this call fails at once and does not wait for the next
  // one.
  await expect(connection.callWithoutRetry("getMagicLoginToken")).rejects.toThrow(
    "connection to the server was lost",
  );
  // The subscription stays ready through the loss, since its records are still on screen.
  expect(subscription.ready()).toBe(true);
  // Both promises date from before the cut and settle over the new connection, although the first
  // answers never arrived.
  await call;
  expect(await insert).toBe(inserted._id);
  expect(events).toEqual(["+Kept", "+Once"]);
  expect(account.userId()).toBe(user);
  // The list was asked for before the cut and its call settled after it, yet the server has it a
  // single time.
  expect(server.services.store.lists.ownedBy(user)).toHaveLength(1);
  connection.disconnect();
});

test("signing in brings the record before the id; a refusal leaves the user; a dead sign-in is forgotten", async () => {
  const user = server.addUser({ firstName: "Bo" });
  // Without this the page would open with the sign-in that the test before left in the storage.
  stored.clear();
  const { connection, account } = openPage();
  const seen: unknown[] = [];
  const watching = autorun(
    () => void seen.push([account.userId(), account.user("profile.firstName")?.profile]),
  );
  const { store } = server.services;
  await account.signIn({ magicCode: store.change(() => store.tokens.add("handOff", user)) });
  // Runs the watcher's outstanding work now, so that `seen` is complete before the watching stops.
  flush();
  watching.stop();
  // Exactly two entries: had the id come before the record, an entry with the user and an
  // undefined profile would stand between them.
  expect(seen).toEqual([
    [null, undefined],
    [user, { firstName: "Bo" }],
  ]);
  await expect(account.signIn({ email: "nobody@example.org", password: "x" })).rejects.toMatchObject({
    reason: "User not found",
  });
  expect(account.userId()).toBe(user);

  const next = openPage();
  // The second page was given no sign-in, so it has the user from the shared storage, and has it
  // before any answer from the server.
  expect(next.account.userId()).toBe(user);
  await account.signOut();
  expect([account.userId(), stored.get("qm-sign-in")]).toEqual([null, ""]);
  // The second page makes no call itself; it has to lose its user because the first one signed
  // out.
  await waitUntilReactive(() => next.account.userId() === null);
  connection.disconnect();
  next.connection.disconnect();
});

test("who acts as another user is themselves again with the next page, also after signing out", async () => {
  const [admin, other] = [server.addUser({ roles: ["admin"] }), server.addUser()];
  const { connection, account } = openPage(signInOf(admin));
  expect(account.userId()).toBe(admin);
  await account.impersonate(other);
  expect([account.userId(), account.user()?._id]).toEqual([other, other]);
  // A new connection goes on as that user.
  connection.disconnect();
  connection.reconnect();
  // Called on the connection directly, not through `account.signOut`, while the page acts as the
  // other user.
  await connection.call("accounts.signOut");
  await waitUntilReactive(() => account.userId() === null);
  connection.disconnect();

  const next = openPage();
  // A token comes back, so the server still accepts the stored sign-in. The next line shows that
  // it belongs to the admin and that acting as the other user was not stored.
  expect(await next.connection.call("getMagicLoginToken")).toEqual(expect.any(String));
  expect(next.account.userId()).toBe(admin);
  next.connection.disconnect();
});

test("a page that catches up shows nothing half: records, then their subscriptions, then the connection", async () => {
  // The scripted server: a greeting is welcomed without a user, and each subscription gets one
  // record named after it, then its ready message. Other kinds of message get no answer.
  const answers: Record<string, (message: { id: number; name: string }) => ServerMessage[]> = {
    hello: () => [{ t: "welcome", user: null, build: "dev", d: [] }],
    sub: ({ id, name }) => [
      { t: "docs", d: [{ s: id, c: "tunes", put: [{ _id: name }] }] },
      { t: "ready", id },
    ],
  };
  // Everything the socket would report waits here as a function, so that the test can let the
  // events happen one at a time and look at the page after each.
  const waiting: (() => void)[] = [];
  class Socket {
    readyState = 1;
    onopen!: () => void;
    onmessage!: (event: { data: string }) => void;
    onclose!: (event: { code: number }) => void;
    constructor() {
      last = this;
      // Opening has to wait, because the handlers are assigned after the constructor returns.
      waiting.push(() => this.onopen());
    }
    send(text: string) {
      const message = JSON.parse(text) as { t: string; id: number; name: string };
      for (const answer of answers[message.t]?.(message) ?? [])
        waiting.push(() => this.onmessage({ data: JSON.stringify(answer) }));
    }
    close() {}
  }
  let last!: Socket;
  const connection = new DataConnection();
  connection.start({ address: "ws://nowhere", WebSocket: Socket as unknown as typeof globalThis.WebSocket });
  connection.subscribe("old");
  // Handlers may send messages that add further answers, so this runs until the queue is empty. By
  // then "old" has its record.
  while (waiting.length > 0) waiting.shift()!();

  // Code 1006 is what a socket reports when it closes without a closing handshake.
  last.onclose({ code: 1006 });
  const added = connection.subscribe("added");
  connection.subscribe("later");
  connection.reconnect();
  // A set keeps each distinct state once, in the order of its first appearance.
  const seen = new Set<string>();
  while (waiting.length > 0) {
    waiting.shift()!();
    const tunes = connection.collection("tunes").find().count();
    seen.add(`${tunes} ${added.ready()} ${connection.status()}`);
  }
  // The old record stays alone until all three subscriptions are filled, then everything changes
  // within one event. Showing records as they came would add states such as "2 false connecting".
  expect([...seen]).toEqual(["1 false connecting", "3 true connected"]);

  // In UTF-8 each "é" takes two bytes, so the name has 600,000 characters but 1,200,000 bytes. The
  // scripted server answers no calls, so the refusal comes from the connection itself.
  await expect(connection.call("songs.insert", { name: "é".repeat(600_000) })).rejects.toMatchObject({
    error: "bad-request",
  });
  connection.disconnect();
});
