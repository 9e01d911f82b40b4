/*
 * Runs a Feed over made-up number records and checks the messages its pages get. The counts object
 * stands in for stored data: a test alters a count, then calls follow or refresh to let the feed
 * notice. First records and the differences of a user change come back as return values, while
 * later changes reach the reader's list.
 */
import { expect, test } from "vitest";
import type { Publication } from "./Publication";
import { Feed, type Reader } from "./Feed";
import type { Store } from "../store/Store";

/** A feed over plain lists of numbers: each user sees the numbers under their name. */
function makeFeed(shared: boolean, counts: Record<string, number>) {
  let reads = 0;
  const numbersOf = (user: string) =>
    Array.from({ length: counts[user] ?? 0 }, (_, index) => ({ _id: `n${index}` }));
  const publication: Publication = {
    name: "numbers",
    collection: "numbers",
    ...(shared && { shared: true }),
    // Counts full reads only; looking up one record leaves the count alone. A shared publication
    // is asked with a null user, so its records stand under the empty name.
    all: (_store, user) => (reads++, numbersOf(user?._id ?? "")),
    one: (_store, user, id) => numbersOf(user?._id ?? "").find(({ _id }) => _id === id),
  };
  const store = { users: { find: (_id: string) => ({ _id }) } } as unknown as Store;
  return { feed: new Feed(store, [publication]), counts, reads: () => reads };
}

function makeReader(): Reader & { got: unknown[] } {
  const got: unknown[] = [];
  return { got, changed: (changes) => void got.push(...changes.map((change) => JSON.parse(change))) };
}

test("first records come a thousand at a time; shared ones are read once until one changes", () => {
  const { feed, counts, reads } = makeFeed(true, { "": 2500 });
  const readers = [makeReader(), makeReader()];
  const firsts = readers.map((reader, index) => feed.subscribe(reader, index + 1, "numbers", "ann")!.first);
  expect(firsts[1]!.map((text) => JSON.parse(text).put.length)).toEqual([1000, 1000, 500]);
  expect(reads()).toBe(1);

  counts[""] = 2501;
  // Both ids are looked up again, but n3 reads the same as before, so only n2500 is sent.
  feed.follow(new Map([["numbers", new Set(["n2500", "n3"])]]));
  expect(readers.map(({ got }) => got)).toEqual(
    [1, 2].map((s) => [{ s, c: "numbers", put: [{ _id: "n2500" }] }]),
  );
  expect(feed.subscribe(makeReader(), 3, "numbers", null)!.first.at(-1)).toContain("n2500");
  expect(feed.subscribe(makeReader(), 4, "letters", null)).toBeUndefined();
});

test("a page that changes its user is told the difference, and follows the new one", async () => {
  const { feed, counts } = makeFeed(false, { ann: 3, bob: 2 });
  const reader = makeReader();
  const { subscription } = feed.subscribe(reader, 1, "numbers", "ann")!;
  // Ann holds n0 to n2 and bob n0 and n1, so only n2 has to go.
  expect(feed.changeUser([subscription], "bob")).toEqual(['{"s":1,"c":"numbers","del":["n2"]}']);

  // Ann's copy was dropped with its last subscription, so her new count must reach nobody.
  counts.ann = 9;
  counts.bob = 3;
  await feed.refresh();
  expect(reader.got).toEqual([{ s: 1, c: "numbers", put: [{ _id: "n2" }] }]);
  feed.close(subscription);
  counts.bob = 4;
  await feed.refresh();
  expect(reader.got).toHaveLength(1);
});
