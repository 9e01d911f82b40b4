/*
 * Checks the small helpers of this folder, mostly by tables of inputs and results at their edges.
 * The tests are independent, apart from the random source they share.
 */
import { afterEach, expect, it } from "vitest";
import { cloneJSON } from "./cloneJSON";
import { LazyMap } from "./LazyMap";
import { checkForDuplicateIds, shuffleArray } from "./lists";
import {
  bounded,
  convertNumberToFractionString,
  interpolateAcrossGradient,
  range,
  rounded,
  threeWayLerp,
  toNumberOr,
} from "./numbers";
import { ObjectPropertyKeyTransformer } from "./ObjectPropertyKeyTransformer";
import { seedRandom } from "./random";
import { stringToLowercaseAlpha } from "./text";

// A seed would otherwise outlast the test that set it.
afterEach(() => seedRandom(null));

it("numbers keep to their bounds and halves go upwards", () => {
  // In the last case the limits cross: the upper one leaves 1, then the lower one lifts it to 4.
  expect([bounded(5, 0, 3), bounded(-1, 0, 3), bounded(1, 4, 2)]).toEqual([3, 0, 4]);
  // Halves go up, not away from zero: -12.5 rounds to -12, hence -1.2.
  expect([rounded(1.25, 1), rounded(-1.25, 1), rounded(2.5, 0)]).toEqual([1.3, -1.2, 3]);
  // With the middle at 0.5, a t of 0.25 is halfway through the first stretch and 0.75 halfway
  // through the second.
  expect([0.25, 0.5, 0.75].map((t) => threeWayLerp(0, 10, 20, t, 0.5))).toEqual([5, 10, 15]);
  expect([...range(0, 1, 0.5)]).toEqual([0, 0.5, 1]);
  const gradient = [
    [0.5, 1],
    [1, 4.5],
  ] as const;
  // 0.75 lies halfway between the points, so it gives 1 + 3.5 / 2; the outer two take the end
  // values.
  expect([0, 0.75, 2].map((value) => interpolateAcrossGradient(value, gradient))).toEqual([1, 2.75, 4.5]);
  expect(["7", "x", "", null].map((value) => toNumberOr(value, 3))).toEqual([7, 3, 3, 3]);
});

// A zero before the point goes only when it starts the text, so 10.5 keeps its own. A third needs
// more than four digits of 3, which leaves a typed 0.3333 alone. For -0.5 the fraction is put in
// first, and then "-0" shrinks to "-".
it.each([
  [0.5, "½"],
  [1.75, "1¾"],
  [10.5, "10½"],
  [1 / 3, "⅓"],
  [0.3333, "0.3333"],
  [1.2, "1.2"],
  [-0.5, "-½"],
])("%d is written %s", (value, text) => expect(convertNumberToFractionString(value)).toBe(text));

it("search texts are plain letters", () => {
  // The hyphen parts two words, while the apostrophe below vanishes and joins them.
  expect(stringToLowercaseAlpha("Café Olé-Rag")).toBe("cafe ole rag");
  expect(stringToLowercaseAlpha("Rock'n'Roll  No. 1")).toBe("rocknroll no 1");
});

it("a seed makes chance repeatable", () => {
  const draw = () => {
    // Seeded inside the draw, so that both calls start from the same point.
    seedRandom(7);
    return shuffleArray([1, 2, 3, 4, 5, 6, 7, 8]);
  };
  expect(draw()).toEqual(draw());
  // Equal draws could also be equally broken; this shows that no item is lost or doubled.
  expect(draw().toSorted()).toEqual([1, 2, 3, 4, 5, 6, 7, 8]);
});

it("a lazy map answers reads that came before the write, in order; a stored 0 doesn't count", async () => {
  // The key exists, but its 0 is falsy, so both reads wait for the next write.
  const map = new LazyMap<string, number>([["zero", 0]]);
  const order: string[] = [];
  const first = map.getLazy("zero").then((value) => order.push(`first ${value}`));
  const second = map.getLazy("zero").then((value) => order.push(`second ${value}`));
  map.set("zero", 5);
  await Promise.all([first, second]);
  expect(order).toEqual(["first 5", "second 5"]);
});

it("short keys of device copies go both ways, unknown ones unchanged", () => {
  const keys = new ObjectPropertyKeyTransformer([
    ["n", "name"],
    ["c", "createdAt", { date: true }],
  ]);
  // `extra` has no entry and must survive both ways under its own name.
  const record = { name: "Reel", createdAt: new Date(5), extra: 1 };
  expect(keys.abbreviate(record)).toEqual({ n: "Reel", c: 5, extra: 1 });
  expect(keys.unabbreviate(keys.abbreviate(record))).toEqual(record);
});

it("copies plain data without absent members, and names duplicate ids", () => {
  const source = { a: 1, b: undefined, c: [1, { d: 2 }] };
  const copy = cloneJSON(source);
  expect(Object.keys(copy)).toEqual(["a", "c"]);
  // The object inside the array must be a new one too, which a shallow copy would fail.
  expect(copy.c[1]).not.toBe(source.c[1]);
  expect(() => checkForDuplicateIds([{ id: "x" }, { id: "y" }, { id: "x" }])).toThrow("Duplicate id: x");
});
