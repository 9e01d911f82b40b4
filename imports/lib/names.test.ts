/*
 * Pins down how names are split, turned round and ordered. The tables hold pairs that differ in
 * one detail, so a changed pattern shows which rule it broke.
 */
import { expect, test } from "vitest";
import {
  fullName,
  makeListNameForSorting,
  makeSongNameForSorting,
  putArticleAtEnd,
  sortList,
  splitSongLabel,
} from "./names";

// A label needs a space before it, a title before that, and the end of the name after it. With two
// brackets the title stops at the first and the label runs to the last.
test.each([
  ["The Old Road [Key of G]", "The Old Road", "Key of G"],
  ["Soldier's Joy  [in D]", "Soldier's Joy", "in D"],
  ["Joy [a] [b]", "Joy", "a] [b"],
  ["Joy[a]", "Joy[a]", undefined],
  ["Joy [a] again", "Joy [a] again", undefined],
  [" [a]", " [a]", undefined],
])("%j is the title %j with the label %j", (name, title, label) =>
  expect(splitSongLabel(name)).toEqual({ title, label }),
);

// "Minor" keeps its A, but "minority" doesn't: the listed words count only as whole words. A also
// stays before an i, a single letter or a number.
test.each([
  ["A Cold Morning", "Cold Morning, A"],
  ["A Minor Waltz", "A Minor Waltz"],
  ["a minority report", "minority report, a"],
  ["A 7 Step Reel", "A 7 Step Reel"],
  ["A Toast", "Toast, A"],
  ["A to D", "A to D"],
  ["A Irish Tune", "A Irish Tune"],
  ["A B Song", "A B Song"],
  ["A Écossaise", "Écossaise, A"],
  ["An Evening Air", "Evening Air, An"],
  ["An Brave Day", "An Brave Day"],
  ["The Long Road", "Long Road, The"],
  ["Theodore", "Theodore"],
])("the article of %j goes: %j", (name, expected) => expect(putArticleAtEnd(name)).toBe(expected));

test("names sort by their first real word, and numbers by their size", () => {
  // The article moves first, then the two digits put "#" (33 + 2) in front.
  expect(makeSongNameForSorting("The 10 Commandments")).toBe("# 10 commandments, the");
  expect(makeListNameForSorting("The A List")).toBe("a list, the");
  expect(makeListNameForSorting("A List")).toBe("a list");
  const songs = ["The Zebra", "An Ape", "10 Steps", "9 Steps", "Éire"].map((name) => ({ _id: name, name }));
  const inOrder = (sortMethod?: "a" | "m") => {
    // A copy, since the sorting works in place and `songs` must keep its order for the later call.
    const list = { songs: [...songs], sortMethod };
    sortList(list);
    return list.songs.map((song) => song.name);
  };
  // A missing method means alphabetical; 9 gets a quotation mark (33 + 1), which sorts before the
  // "#" of 10.
  expect(inOrder()).toEqual(["9 Steps", "10 Steps", "An Ape", "Éire", "The Zebra"]);
  expect(inOrder("m")).toEqual(songs.map((song) => song.name));
  expect(() => sortList(undefined)).not.toThrow();
});

test("a person may have one name", () => {
  expect(fullName("Ann", "Lee")).toBe("Ann Lee");
  // Trimming removes the space that the missing name leaves behind.
  expect(fullName("Ann")).toBe("Ann");
  expect(fullName()).toBe("");
});
