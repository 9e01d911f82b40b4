/*
 * Runs upload queues against an IndexedDB kept in memory, with the signed-in user and the
 * connection replaced by reactive values. Changes are mostly queued offline; a test then scripts
 * the server through `answer`, sets `online`, and compares the calls in `sent` with what is left
 * in memory and in the databases. Opening a second queue on the same databases stands for a reload
 * or for another open page. Sending is asynchronous, so tests wait for a reactive condition and
 * then for `settled`.
 */
import "fake-indexeddb/auto";
import { beforeEach, expect, test, vi } from "vitest";
import { MethodError } from "../../types/MethodError";
import { openStore } from "../device";
import { ToastAlert } from "../dialogs";
import { ReactiveValue, waitUntilReactive } from "../reactive";
import { UploadQueue } from "./UploadQueue";
import type { ChangeKind, UploadQueueOptions } from "./UploadQueue";

type Tune = Record<string, number>;

/**
 * Reactive, so that setting them makes a started queue look again for something to send.
 */
const user = new ReactiveValue<string | null>("ann");
const online = new ReactiveValue(false);
// Vitest lifts this call above the imports; the two values are read inside functions, when they
// already exist.
vi.mock("../connection", () => ({
  Account: { userId: () => user.get() },
  connection: { connected: () => online.get() },
}));
vi.stubGlobal("qmTest", { device: { isPhoneApp: true } });

let databases: Record<ChangeKind, string>;
let sent: unknown[] = [];
/**
 * A returned string becomes the record's new id, a promise is awaited, and a throw counts as a
 * failed call.
 */
let answer: (call: string) => unknown = () => undefined;
let run = 0;
let ann = "";

beforeEach(() => {
  run++;
  // New names for each test, so a queue finds nothing that an earlier test left on the device.
  databases = { insert: `qm-i${run}`, update: `qm-u${run}`, remove: `qm-r${run}` };
  sent = [];
  answer = () => undefined;
  // Queues never stop: those of former tests belong to others.
  ann = "ann" + run;
  user.set(ann);
  online.set(false);
});

function openQueue(options: Partial<UploadQueueOptions<Tune>> = {}): UploadQueue<Tune> {
  const send = (kind: string) => async (record: Tune, id: string) => {
    sent.push([kind, id, record]);
    return answer(`${kind} ${id}`);
  };
  const queue = new UploadQueue<Tune>({
    databases,
    send: {
      insert: send("insert"),
      update: send("update"),
      // The queue passes no record for a removal, so an empty one is noted.
      remove: (id) => send("remove")({}, id),
    },
    pause: [0, 0.03],
    ...options,
  });
  queue.start();
  return queue;
}

/**
 * Longer than the 30 ms pause after a failure, so a retry or an unwanted second call would show up
 * in `sent`.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 60));
/**
 * Counts in the order insert, update, remove.
 */
const stored = async () =>
  (await Promise.all(Object.values(databases).map((name) => openStore(name).keys()))).map(
    (keys) => keys.length,
  );

/**
 * An update keeps the kind of a waiting insertion, since the server does not have the record yet.
 * After a removal nothing is merged: `{ a: 1 }` is gone and `{ b: 2 }` stands alone.
 */
const joined: [ChangeKind, ChangeKind, unknown[]][] = [
  ["insert", "update", [["insert", "x", { a: 1, b: 2 }]]],
  ["insert", "remove", []],
  ["update", "update", [["update", "x", { a: 1, b: 2 }]]],
  ["update", "remove", [["remove", "x", {}]]],
  ["remove", "update", [["update", "x", { b: 2 }]]],
];

test.each(joined.flatMap((each) => [[...each, "in one go"] as const, [...each, "after a reload"] as const]))(
  "one entry a record: %s, then %s sends %j, %s",
  async (first, second, expected, when) => {
    const merge = (queued: Tune, next: Tune) => ({ ...queued, ...next });
    let queue = openQueue({ merge });
    await queue.add(first, "x", { a: 1 });
    // The second change comes before the new page has read what the device kept.
    if (when === "after a reload") queue = openQueue({ merge });
    // After a reload this entry waits in memory until the device is read, and is then joined to
    // the kept one.
    await queue.add(second, "x", { b: 2 });
    expect(queue.entries()).toHaveLength(expected.length);
    // Summed over the databases, since a change of kind moves the entry: update, then remove, must
    // leave one key, not two.
    expect((await stored()).reduce((sum, count) => sum + count)).toBe(expected.length);

    // A third queue knows only what the device holds, so equal entries show that memory and device
    // agree.
    const last = openQueue({ merge });
    await waitUntilReactive(() => last.loaded());
    expect(last.entries()).toEqual(queue.entries());
  },
);

test.each<[string, ChangeKind | null, unknown]>([
  ["nothing", null, undefined],
  ["a change", "update", ["update", "x", { a: 2 }]],
  ["a removal", "remove", ["remove", "x", {}]],
])("%s made while the insertion is on its way follows it", async (_what, kind, follows) => {
  const queue = openQueue();
  const record = { a: 1 };
  await queue.add("insert", "x", record);
  // Runs while the insertion is in flight. The add joins the entry being sent, which then differs
  // from what was sent, so the rest follows as an update or a removal.
  answer = (call) => {
    if (call !== "insert x" || !kind) return;
    // Models change in place.
    record.a = 2;
    return queue.add(kind, "x", record);
  };
  online.set(true);
  await waitUntilReactive(() => queue.count() === 0);
  // The count drops to zero before the deletions have reached the device.
  await settled();
  expect(sent).toEqual([["insert", "x", { a: 1 }], ...(follows ? [follows] : [])]);
  expect(await stored()).toEqual([0, 0, 0]);
});

test("inserts go first; the server may give another id, under which later changes follow", async () => {
  const onNewId = vi.fn();
  const queue = openQueue({ onNewId });
  // Queued before the insertion, yet expected after it.
  await queue.add("update", "u", { a: 0 });
  await queue.add("insert", "x", { a: 1 });
  // The update is queued under "x" before the answer "y" arrives, so it has to move to the new id.
  answer = (call) => (call === "insert x" ? queue.add("update", "x", { a: 2 }).then(() => "y") : undefined);
  online.set(true);
  await waitUntilReactive(() => onNewId.mock.calls.length > 0 || queue.holds("y"));
  await waitUntilReactive(() => queue.count() === 0);
  await settled();
  expect(sent).toEqual([
    ["insert", "x", { a: 1 }],
    ["update", "u", { a: 0 }],
    ["update", "y", { a: 2 }],
  ]);
  expect(onNewId.mock.calls).toEqual([["x", "y"]]);
  expect(await stored()).toEqual([0, 0, 0]);
});

test("a lost connection is tried again; a refusal is kept, holds nothing up and waits for a change", async () => {
  const toast = vi.spyOn(ToastAlert, "alert").mockImplementation(() => {});
  vi.spyOn(console, "error").mockImplementation(() => {});
  const queue = openQueue({ toast: "Later." });
  await queue.add("update", "bad", { a: 1 });
  await queue.add("update", "good", { a: 1 });
  // Counts calls for "good" alone, as "bad" throws first: the first is cut off, the second
  // succeeds.
  let tries = 0;
  answer = (call) => {
    if (call === "update bad") throw new MethodError("bad-request", "Song name is required");
    if (tries++ === 0) throw new MethodError("invocation-failed", "Cut off");
  };
  online.set(true);
  // Reached with "bad" still in the queue, because refused entries are not counted.
  await waitUntilReactive(() => queue.count() === 0);
  await settled();
  expect(sent.map((call) => (call as string[])[1])).toEqual(["bad", "good", "good"]);
  expect(toast.mock.calls).toEqual([["Song name is required"], ["Later."]]);
  expect(queue.holds("bad")).toBe(true);

  answer = () => undefined;
  // `{ a: 2 }` differs from the refused `{ a: 1 }`, so the entry is due again.
  await queue.add("update", "bad", { a: 2 });
  await waitUntilReactive(() => !queue.holds("bad"));
  expect(sent.at(-1)).toEqual(["update", "bad", { a: 2 }]);
  vi.restoreAllMocks();
});

test("changes are sent under their own user only, and not while held", async () => {
  const held = new ReactiveValue(true);
  const queue = openQueue({ hold: () => held.get() });
  await queue.add("update", "x", { a: 1 });
  online.set(true);
  await settled();
  expect(sent).toEqual([]);
  // Bob signs in before the hold is lifted, so from then on only the user keeps Ann's change back.
  user.set("bob");
  held.set(false);
  await settled();
  expect([sent, queue.entries(), queue.holds("x")]).toEqual([[], [], false]);
  // Bob signs in while Ann's change is on its way: the server's refusal is not about the change.
  answer = () => {
    user.set("bob");
    throw new MethodError("unauthorized", "The user has no permission to perform this action");
  };
  user.set(ann);
  await settled();
  expect(sent).toHaveLength(1);
  // The failed call left the entry unrefused, so Ann's return is enough to send it again.
  answer = () => undefined;
  user.set(ann);
  await waitUntilReactive(() => !queue.holds("x"));
  expect(sent).toHaveLength(2);
});

test("a page sends nothing that another page has sent or changed since", async () => {
  const held = new ReactiveValue(true);
  const first = openQueue();
  await first.add("update", "x", { a: 1 });
  await first.add("update", "y", { a: 1 });
  const second = openQueue({ hold: () => held.get() });
  // The second page must have read `{ a: 1 }` for "y" before the first one changes it, or it would
  // hold nothing outdated.
  await waitUntilReactive(() => second.loaded());
  await first.add("update", "y", { a: 2 });
  online.set(true);
  await waitUntilReactive(() => first.count() === 0);
  await settled();
  await first.add("update", "z", { a: 3 });
  // Before sending, the second page compares its entries with the device, finds "x" and "y" gone
  // and drops them.
  held.set(false);
  await waitUntilReactive(() => second.count() === 0);
  await settled();
  expect(sent).toEqual([
    ["update", "x", { a: 1 }],
    ["update", "y", { a: 2 }],
    ["update", "z", { a: 3 }],
  ]);
});
