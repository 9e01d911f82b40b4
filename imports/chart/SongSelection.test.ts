/*
 * Runs song selections against small charts written as text and checks which cells, beats and
 * directions come out. Each test builds a song with buildSong, sets one of its three selections
 * (focus, dragSelection or loop) and reads it back through cells, bounds or chords. The first two
 * groups are tables, so a new case is one more row. Edit mode matters where a drag meets the edge
 * of a section.
 */
import { describe, expect, test } from "vitest";
import { buildSong } from "../testing/buildSong";
import type { Song } from "./Song";
import type { SongSelection } from "./SongSelection";

/**
 * Counted from zero. The beat is given only when the cell at that place is split.
 */
type Place = [section: number, cell: number, beat?: number];

/**
 * Looks the cell up with at, so a cell of -1 means the last one of its section.
 */
const cellAt = (song: Song, [section, cell]: Place) => song.sections[section]!.cells.at(cell)!;

/**
 * Three sections of ten, three and three cells. A line holds eight, so the first section fills one
 * line and puts its last two cells, 8 and 9, on a second. The brackets make split cells of three
 * and two beats.
 */
const chart = "C D E F G A B C D E || C (D E F) G || F G (A B)";

describe("moving the focus", () => {
  test.each<[string, Place, (focus: SongSelection) => void, Place]>([
    ["to the next cell", [0, 0], (focus) => focus.move(1), [0, 1]],
    ["into the next section", [0, 9], (focus) => focus.move(1), [1, 0]],
    ["through the beats of a split cell", [1, 0], (focus) => focus.move(2), [1, 1, 1]],
    ["out of a split cell", [1, 1, 1], (focus) => focus.move(1), [1, 2]],
    ["back to its last beat", [1, 2], (focus) => focus.move(-1), [1, 1, 1]],
    ["nowhere before the song", [0, 0], (focus) => focus.move(-3), [0, 0]],
    ["a line down", [0, 1], (focus) => focus.moveLines(1), [0, 9]],
    ["a line down, to the nearest cell on the left", [0, 5], (focus) => focus.moveLines(1), [0, 9]],
    ["up into the section before", [1, 0], (focus) => focus.moveLines(-1), [0, 8]],
    ["to the last cell below the song", [2, 0], (focus) => focus.moveLines(1), [2, 2, 0]],
    ["to the end of the line", [0, 2], (focus) => focus.moveToEndOfLine(1), [0, 7]],
    ["to the start of the line", [0, 9], (focus) => focus.moveToEndOfLine(-1), [0, 8]],
  ])("%s", (_name, [section, cell, beat], move, [toSection, toCell, toBeat]) => {
    // The cells are read from the built song, because selections compare cells by identity.
    const { focus, sections } = buildSong(chart, { editMode: true });
    focus.setToSingleCell(sections[section]!.cells[cell], beat);
    move(focus);
    const { start } = focus.bounds()!;
    // An unsplit cell has bounds of two numbers, and toEqual tells [0, 1] from [0, 1, undefined],
    // so a missing beat must be left out.
    expect(start).toEqual(toBeat === undefined ? [toSection, toCell] : [toSection, toCell, toBeat]);
    expect(focus.cells()).toEqual([sections[toSection]!.cells[toCell]]);
  });
});

describe("extending", () => {
  test.each<[string, Place, (focus: SongSelection) => void, string]>([
    ["by cells, within the section", [1, 0], (focus) => focus.extendBy(9), "C D G"],
    ["backwards", [1, 2], (focus) => focus.extendBy(-1), "D G"],
    ["by lines, within the section", [0, 7], (focus) => focus.extendByLines(2), "C D E"],
    ["to the end of the line", [0, 5], (focus) => focus.extendToEndOfLine(1), "A B C"],
    ["to the section", [1, 1], (focus) => focus.selectAll(), "C D G"],
    [
      "to the song",
      [1, 1],
      (focus) => (focus.selectAll(), focus.selectAll()),
      "C D E F G A B C D E C D G F G A",
    ],
  ])("%s", (_name, start, extend, chords) => {
    const song = buildSong(chart, { editMode: true });
    song.focus.setToSingleCell(cellAt(song, start));
    extend(song.focus);
    // A split cell adds one chord here, its own: (D E F) counts as D.
    expect(
      song.focus
        .cells()
        .map(({ chord }) => chord)
        .join(" "),
    ).toBe(chords);
  });
});

test("a drag stays in its section while editing, and crosses sections otherwise", () => {
  // The drag starts on the middle cell of the second section. While editing, its end is held at
  // the last or first cell there, two cells either way. Otherwise it runs on through two cells of
  // each section, which makes four.
  for (const [editMode, to, cells] of [
    [true, [2, 1], 2],
    [true, [0, 1], 2],
    [false, [2, 1], 4],
  ] as const) {
    const song = buildSong(chart, { editMode });
    song.dragSelection.setCells({ start: cellAt(song, [1, 1]), end: cellAt(song, [...to]) });
    expect(song.dragSelection.cells()).toHaveLength(cells);
  }
});

test("a selection made backwards keeps its direction", () => {
  const song = buildSong(chart);
  song.loop.setCells({ start: cellAt(song, [1, 0]), end: cellAt(song, [0, 8]) });
  expect(song.loop.bounds()).toEqual({ start: [1, 0], end: [0, 8] });
  expect(song.loop.normalizedBounds()).toEqual({ start: [0, 8], end: [1, 0] });
  expect([song.loop.firstCell(), song.loop.lastCell()]).toEqual([song.loop.endCell(), song.loop.startCell()]);
  // The cells come in chart order whatever the direction, and an index starts again at 0 in every
  // section.
  expect(song.loop.cells().map(({ index }) => index)).toEqual([8, 9, 0]);
});

test("stored places that are gone give the nearest cell", () => {
  const song = buildSong(chart);
  // Pairs of a stored place and the place expected for it. A cell before its section gives the end
  // of the section before, as [1, -1] does, and a cell past it gives the start of the next, as [0,
  // 99] does.
  for (const [stored, found] of [
    [
      [5, 0],
      [2, -1],
    ],
    [
      [1, -1],
      [0, -1],
    ],
    [
      [0, 99],
      [1, 0],
    ],
    [
      [-1, 4],
      [0, 0],
    ],
    [
      [2, 99],
      [2, -1],
    ],
  ] as [Place, Place][]) {
    song.focus.setToBounds({ start: stored, end: stored });
    expect(song.focus.startCell()).toBe(cellAt(song, found));
  }
});

test("setting the same selection again tells nobody", () => {
  const song = buildSong(chart);
  let told = 0;
  song.dragSelection.on("set", () => told++);
  const range = { start: cellAt(song, [0, 0]), end: cellAt(song, [0, 1]) };
  song.dragSelection.setCells(range);
  song.dragSelection.setCells(range);
  expect(told).toBe(1);
  // Revalidating tells even though start and end are the same, and so does the first reset. The
  // second reset finds nothing selected and stays silent, which makes three.
  song.dragSelection.revalidate();
  song.dragSelection.reset();
  song.dragSelection.reset();
  expect(told).toBe(3);
});

test("the selected chords are listed once each; an empty beat shows the chord before it", () => {
  const song = buildSong("C (D . .) C Am", { editMode: true, data: { timeSignature: "3/4" } });
  const { cells } = song.sections[0]!;
  song.focus.setCells({ start: cells[0], end: cells[3] });
  expect(song.focus.selectedChords().join()).toBe("C,D,Am");
  expect(song.focus.homogenousChordSelection()).toBe(false);
  // The cell has three beats, so beat 5 is held at 2. That beat and the one before it are empty,
  // so the chord of the cell itself is given.
  song.focus.setToSingleCell(cells[1], 5);
  expect(song.focus.focusedBeat()).toBe(2);
  expect(song.focus.selectedChords().join()).toBe("D");
});
