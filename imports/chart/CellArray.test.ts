/*
 * Checks what a section's cells derive from their order: bars, lines, time signatures, endings and
 * repeated chords, and also how cells are stored. A chart written as text goes through buildSong,
 * and the tests read the fields that updateMeta leaves on the cells. Bars and lines are compared
 * as text with a stroke wherever the number changes.
 */
import { expect, test } from "vitest";
import { buildSong } from "../testing/buildSong";
import type { Cell } from "./Cell";

const cellsOf = (chart: string, data = {}) => buildSong(chart, { data, editMode: true }).sections[0]!.cells;

/** The chords of each run of cells with the same value. */
function grouped(cells: readonly Cell[], value: (cell: Cell) => unknown): string {
  // Index 0 never counts as a start, so the text has no leading stroke.
  const starts = cells.map((cell, index) => index > 0 && value(cell) !== value(cells[index - 1]!));
  return cells.map(({ chord }, index) => (starts[index] ? `| ${chord}` : `${chord}`)).join(" ");
}

test.each([
  ["C D E F G", {}, "C D | E F | G"],
  ["C D:half E F", {}, "C | D | E F"],
  ["C D E 3/4 F G", {}, "C D | E | F G"],
  ["C D E F G", { timeSignature: "9/8" }, "C D E | F G"],
])("%s %o makes the bars %s", (chart, data, bars) => {
  expect(grouped(cellsOf(chart, data), ({ layout }) => layout.barIndex)).toBe(bars);
});

test("a bar that isn't full ends neither its bar nor its line", () => {
  const { layout } = cellsOf("C D E F G").at(-1)!;
  // G opens a third bar without filling it. A barEnd or lineEnd set to true would fail toEqual
  // here.
  expect(layout).toEqual({
    ...{ sectionIndex: 0, cellIndex: 4, barIndex: 2, barPos: 0, barStart: true },
    ...{ lineNumber: 0, column: 4 },
  });
});

test("lines hold four bars, and another length moves the cells behind it at once", () => {
  const chart = "C . . . . . . . . . . . . . . . . .";
  const lines = (cells: readonly Cell[]) =>
    grouped(cells, ({ layout }) => layout.lineNumber)
      .split(" | ")
      .map((line) => line.split(" ").length);
  // Two cells to a bar give lines of ceil(8 / 2) = 4 bars, or 8 cells. In 9/8 it is ceil(8 / 3) =
  // 3 bars of three cells, so 9.
  expect(lines(cellsOf(chart))).toEqual([8, 8, 2]);
  expect(lines(cellsOf(chart, { timeSignature: "9/8" }))).toEqual([9, 9]);
  for (const focused of [0, 7]) {
    const song = buildSong(chart, { editMode: true });
    const { cells, lineLengths } = song.sections[0]!;
    expect(lineLengths).toEqual([4, 4, 4]);
    song.focus.setToSingleCell(cells[focused]);
    song.withFocused().setLineLength(2);
    expect(lines(cells)).toEqual([4, 8, 6]);
    // Placing bars assigns a new lineLengths array, so the one taken above is stale.
    expect(song.sections[0]!.lineLengths).toEqual([2, 4, 4]);
    expect(cells.filter(({ layout }) => layout.lineEnd).map(({ index }) => index)).toEqual([3, 11, 17]);
  }
});

test("a time signature holds until the next one; marks that change nothing go", () => {
  const cells = cellsOf("4/4 C D 3/4 E 3/4 F 4/4 G");
  expect(cells.map(({ timeSig }) => timeSig)).toEqual([undefined, undefined, "3/4", undefined, "4/4"]);
  expect(cells.map(({ beatCount }) => beatCount)).toEqual([2, 2, 3, 3, 2]);
});

test("endings govern the cells up to the next one, each number once", () => {
  const [section] = buildSong("C [1] D E [2] F G [1,3] A || x2").sections;
  const reps = () => section!.cells.map(({ repConstraint }) => repConstraint?.join() ?? "");
  // With two repetitions [1,3] keeps nothing: 1 is used up at D and 3 is too high, so A stays
  // under [2].
  expect(reps()).toEqual(["", "1", "1", "2", "2", "2"]);
  section!.setReps(1);
  expect(reps()).toEqual(["", "", "", "", "", ""]);
});

test("a chord is repeated unless a rest or a split cell stands between", () => {
  const cells = cellsOf("C C C:rest C (C D) C C Am");
  // The rest itself counts as repeated; the C behind it does not.
  expect(cells.map(({ repeated }) => repeated)).toEqual([
    ...[false, true, true, false],
    ...[false, false, true, false],
  ]);
});

test("a stored cell without a chord goes on with the one before, the first with the key", () => {
  const sections = [{ measures: [{}, { chord: "F" }, { chord: "" }] }];
  expect(cellsOf("", { key: "G", sections }).map(({ chord }) => `${chord}`)).toEqual(["G", "F", "F"]);
});

test("splitting, joining and writing a cell", () => {
  const [cell] = cellsOf("C:stop");
  cell!.split = true;
  // Three beats are kept although a 4/4 cell plays two.
  expect([cell!.effect, cell!.subdividedBeats?.length]).toEqual([undefined, 3]);
  cell!.subdividedBeats![1].chord = cell!.chord;
  expect(cell!.serialize()).toEqual({ chord: "C", split: true, beat2: { chord: "C" } });
  // Writing the whole cell's chord joins it again, so split and beat2 go.
  cell!.chord = cell!.chord.withNewType("m");
  expect(cell!.serialize()).toEqual({ chord: "Cm" });
});
