/*
 * Runs collections and their stored kind against an in-memory IndexedDB, which this import puts in
 * place. Two fixed tunes go through finds, a reactive computation and observers while writes
 * change them. The later cases shut a stored collection down and look at what reached the device,
 * through a second collection or the store itself. They use different database names, because a
 * database outlives a single test.
 */
import "fake-indexeddb/auto";
import { expect, test, vi } from "vitest";
import { openStore } from "../device";
import { autorun, flush } from "../reactive";
import { Collection, GroundedCollection, merge, not } from ".";

interface Tune {
  _id: string;
  name: string;
  tags?: string[];
  by?: { first: string } | null;
  at?: Date;
}

const reel: Tune = { _id: "r", name: "Reel", tags: ["a", "b"], by: { first: "Ada" } };
const waltz: Tune = { _id: "w", name: "Waltz", by: null, at: new Date(5) };

function tunes(): Collection<Tune> {
  const collection = new Collection<Tune>();
  collection.apply([reel, waltz]);
  return collection;
}

// Both tunes are searched in the order they were added. w has no tags, so null finds it and so
// does `not(["a"])`; r passes the latter because its list is ["a", "b"]. The last row shows that
// an id does not excuse the other fields.
test.each([
  ["an id", "r", ["r"]],
  ["lists and records deeply", { tags: ["a", "b"], by: { first: "Ada" } }, ["r"]],
  ["a dotted name", { "by.first": "Ada" }, ["r"]],
  ["an absent field equals null", { tags: null }, ["w"]],
  ["any other value, also none", { tags: not(["a"]) }, ["r", "w"]],
  ["dates by their time", { at: new Date(5) }, ["w"]],
  ["an id with a field that differs", { _id: "r", name: "Waltz" }, []],
])("finds by %s", (_by, selector, ids) => {
  expect(
    tunes()
      .find(selector)
      .map(({ _id }) => _id),
  ).toEqual(ids);
});

test("results are copies; a merge keeps the other fields and stores null for nothing", () => {
  const collection = tunes();
  collection.find().forEach((tune) => void (tune.name += "!"));
  expect(collection.update("r", merge<Tune>({ name: "Jig", tags: undefined }))).toBe(1);
  expect(collection.findOne("r")).toEqual({ _id: "r", name: "Jig", tags: null, by: { first: "Ada" } });
  // A dotted field comes back nested in its parent, and the id is added though not asked for.
  expect(collection.findOne("r", { fields: ["by.first"] })).toEqual({ _id: "r", by: { first: "Ada" } });
  expect(collection.findOne("w")).toEqual(waltz);
});

test("readers wake only when their result differs, and observers hear each difference once", () => {
  const collection = tunes();
  const names: string[][] = [];
  const computation = autorun(
    () => void names.push(collection.find({}, { fields: ["name"] }).map((t) => t.name)),
  );
  const heard: string[] = [];
  const handle = collection.find({ name: not("Waltz") }).observe({
    added: ({ _id }) => void heard.push("+" + _id),
    changed: (now, old) => void heard.push(`${old.name}>${now.name}`),
    removed: ({ _id }) => void heard.push("-" + _id),
  });
  // Only the observer hears this: the computation's find names just `name`, whereas the observed
  // find names no fields, hence "Reel>Reel".
  collection.update("r", merge<Tune>({ tags: [] }));
  flush();
  collection.update("r", merge<Tune>({ name: "Jig" }));
  // This write and the one before share a flush, so the computation runs once for both and gets
  // ["Jig", "Polka"].
  collection.apply([{ _id: "p", name: "Polka" }], ["w"]);
  flush();
  // Renamed to Waltz, r no longer matches `not("Waltz")` and is reported as removed. The observer
  // hears it during the write, before any flush, so stopping it next loses only the removal of p.
  collection.update("r", merge<Tune>({ name: "Waltz" }));
  handle.stop();
  collection.remove("p");
  flush();
  computation.stop();
  expect(names).toEqual([["Reel", "Waltz"], ["Jig", "Polka"], ["Waltz"]]);
  expect(heard).toEqual(["+r", "Reel>Reel", "Reel>Jig", "+p", "-r"]);
  expect(collection.queries.size).toBe(0);
});

test("a faulty observer keeps the change from nobody", () => {
  // Silences the console and records what is reported there: the thrown error itself, once.
  const report = vi.spyOn(console, "error").mockImplementation(() => {});
  const collection = new Collection<Tune>();
  const fault = new Error("faulty");
  const heard = vi.fn();
  collection.find().observe({
    added: () => {
      throw fault;
    },
  });
  collection.find({}).observe({ added: heard });
  collection.insert(reel);
  expect(heard.mock.calls).toEqual([[reel]]);
  expect(report.mock.calls).toEqual([[fault]]);
  report.mockRestore();
});

test("a mirror keeps what it followed, and reads it at the next start", async () => {
  const source = tunes();
  const mirror = new GroundedCollection<Tune>("qm-test-mirror");
  await mirror.waitUntilLoaded();
  mirror.observeSource(source);
  source.update("r", merge<Tune>({ name: "Jig" }));
  source.remove("w");
  source.insert({ _id: "p", name: "Polka", at: new Date(7) });
  await mirror.shutdown();
  mirror.stopObserver();

  const next = new GroundedCollection<Tune>("qm-test-mirror");
  await next.waitUntilLoaded();
  expect(next.find().fetch()).toEqual([
    { _id: "p", name: "Polka", at: new Date(7) },
    { ...reel, name: "Jig" },
  ]);
  // Only p is listed, so r is gone from the keys at the end.
  next.keep([{ _id: "p", name: "" }]);
  next.upsert("n", { name: "New" });
  expect(next.update({ name: "missing" }, merge<Tune>({ name: "x" }))).toBe(0);
  // Saves share a turn, but never one with a removal between them.
  for (const name of ["first", "second"]) {
    // The device has to see save, remove, save: were both saves joined ahead of the removal, t
    // would be missing at the end.
    next.insert({ _id: "t", name });
    if (name === "first") next.remove("t");
  }
  next.insert({ _id: "gone", name: "" });
  next.remove("gone");
  await next.shutdown();
  expect(await openStore("qm-test-mirror").keys()).toEqual(["n", "p", "t"]);
  // The record is stored without its id, which is the key.
  expect(await openStore("qm-test-mirror").get("t")).toEqual({ name: "second" });
});

test("a failed device step ends the waiting, and a missing name is refused", async () => {
  const collection = new GroundedCollection<Tune>("qm-test-broken");
  await collection.waitUntilLoaded();
  // IndexedDB cannot clone a function, so this save fails.
  await expect(
    collection.saveDocumentToStorage({ _id: "x", name: (() => {}) as unknown as string }),
  ).rejects.toThrow();
  // Has to settle in spite of the failed save, and the later insert must still be stored.
  await collection.shutdown();
  collection.insert({ _id: "y", name: "Y" });
  await collection.shutdown();
  expect(await openStore("qm-test-broken").get("y")).toEqual({ name: "Y" });
  expect(() => new GroundedCollection("")).toThrow("GroundedCollection requires a collection name");
});
