/*
 * Runs the selection's editor on small songs written as text and compares the chart, again as
 * text, with what is expected. `edit` builds a song, selects from one place to another, makes one
 * change and returns the song; `chartOf` and `focusOf` then turn chart and focus into short
 * strings. The tables give a name, the chart before, both ends of the selection, the change and
 * the results, in that order. What is copied in one song reaches the next through a stubbed
 * `localStorage`.
 */
import { beforeEach, describe, expect, test, vi } from "vitest";
import { buildSong } from "../testing/buildSong";
import type { SelectionEditor } from "./SelectionEditor";
import type { Song } from "./Song";

/**
 * Positions count from 0. The beat is read only from the first place, and only when both places
 * name the same cell.
 */
type Place = [section: number, cell: number, beat?: number];

// A new map for each test keeps one test's clipboard out of the next. Like the real storage, it
// gives `null` for a key that isn't there.
beforeEach(() => {
  const stored = new Map<string, string>();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
  });
});

/** "C (D .) | [1] F" and so on, as `buildSong` reads it. */
function chartOf(song: Song): string {
  return song.sections
    .map(({ cells, repetitions }) => {
      const texts = cells.map((cell) => {
        // An empty beat is written as a dot, so that (D . .) can be told from (D D D).
        const beats = cell.subdividedBeats?.map(
          ({ chord, effect }) => `${chord ?? "."}${effect ? `:${effect}` : ""}`,
        );
        const content = beats
          ? `(${beats.join(" ")})`
          : `${cell.chord}${cell.effect ? `:${cell.effect}` : ""}`;
        const marks = [cell.volta && `[${cell.volta}]`, cell.timeSig].filter(Boolean);
        return [...marks, content + (cell.half ? ":half" : "")].join(" ");
      });
      return texts.join(" ") + (repetitions > 1 ? ` || x${repetitions}` : "");
    })
    .join(" || ");
}

const focusOf = ({ focus }: Song) =>
  focus
    .cells()
    .map(({ section, index }) => `${section.index}.${index}`)
    .join(" ");

function edit(chart: string, from: Place, to: Place, change: (editor: SelectionEditor) => void): Song {
  const song = buildSong(chart, { editMode: true });
  const [start, end] = [from, to].map(([section, cell]) => song.sections[section]!.cells[cell]);
  if (start === end) song.focus.setToSingleCell(start, from[2]);
  else song.focus.setCells({ start, end });
  change(song.withFocused());
  return song;
}

describe("chords", () => {
  // The first selected chord decides for all. F# has a sharp, so the accidentals go and Bb becomes
  // a plain B; F has none, so F Bb becomes F# B#. C9 is in no pair for the six and falls back on
  // the first pair, giving C6. The empty beat after D takes the D that still sounds, hence Dm7.
  test.each<[string, string, Place, Place, (editor: SelectionEditor) => void, string]>([
    ["written over two cells", "C (D E F) G", [0, 0], [0, 1], (e) => e.setChord("Am"), "Am Am G"],
    ["written in a beat", "(D E F)", [0, 0, 1], [0, 0], (e) => e.setChord("Am"), "(D Am F)"],
    ["typed in an empty beat", "(D . .)", [0, 0, 1], [0, 0], (e) => e.setChordType("m7"), "(D Dm7 .)"],
    ["typed each by itself", "C D", [0, 0], [0, 1], (e) => e.setChordType("m7"), "Cm7 Dm7"],
    ["with a bass", "C", [0, 0], [0, 0], (e) => e.setBassNote("E"), "C/E"],
    ["losing the first one's accidental", "F# Bb", [0, 0], [0, 1], (e) => e.toggleSharp(), "F B"],
    ["getting an accidental", "F Bb", [0, 0], [0, 1], (e) => e.toggleSharp(), "F# B#"],
    ["toggled by the first", "C Am", [0, 0], [0, 1], (e) => e.toggleMinor(), "Cm Am"],
    ["toggled without a pair", "C9", [0, 0], [0, 0], (e) => e.toggleSix(), "C6"],
    ["toggled back", "Cm6", [0, 0], [0, 0], (e) => (e.toggleSeven(), e.toggleSeven()), "Cm"],
    ["shifted without the bass", "C/E D", [0, 0], [0, 1], (e) => e.shiftSemitones(1, "C"), "Db/E Eb"],
  ])("%s", (_name, chart, from, to, change, result) => {
    expect(chartOf(edit(chart, from, to, change))).toBe(result);
  });
});

describe("cells", () => {
  // Effects step from stop to diamond to none, by the first cell. Endings are looked for in the
  // whole section, so the 2 on D goes although C is selected. When D alone turns to 3/4, E is
  // given the 4/4 it had.
  test.each<[string, string, Place, Place, (editor: SelectionEditor) => void, string]>([
    ["take the next effect", "C:stop D", [0, 0], [0, 1], (e) => e.cycleEffect(), "C:diamond D:diamond"],
    ["lose the last effect", "C:diamond", [0, 0], [0, 0], (e) => e.cycleEffect(), "C"],
    ["become bars", "C D:half", [0, 0], [0, 1], (e) => e.toggleHalfMeasure(), "C:half D:half"],
    ["move an ending", "C [2] D E || x2", [0, 2], [0, 2], (e) => e.addVolta(2), "C D [2] E || x2"],
    ["lose an ending", "C [2] D E || x2", [0, 0], [0, 0], (e) => e.removeVolta(2), "C D E || x2"],
    ["change meter alone", "C D E", [0, 1], [0, 1], (e) => e.setTimeSignature("3/4"), "C 3/4 D 4/4 E"],
  ])("%s", (_name, chart, from, to, change, result) => {
    expect(chartOf(edit(chart, from, to, change))).toBe(result);
  });

  test("a line length is held within bounds, and text without a number changes nothing", () => {
    // 9 is cut to 6, the most in 4/4. The text `abc` returns before a snapshot is taken, so a
    // single undo empties the history.
    const song = edit("C D", [0, 0], [0, 0], (editor) => editor.setLineLength("9"));
    expect(song.withFocused().getLineLength()).toBe(6);
    song.withFocused().setLineLength("abc");
    expect(song.withFocused().getLineLength()).toBe(6);
    song.history.undo();
    expect(song.history.canUndo()).toBe(false);
  });
});

describe("structure", () => {
  const remove = (focusForward?: boolean) => (editor: SelectionEditor) => editor.delete({ focusForward });
  // A bar holds two cells here: with E of D E F G selected the break falls behind it, and with F
  // selected before it, so F begins the new section both times. A single copy loses its half mark,
  // and that of a split cell gets the key's chord, C. Deleting cells 1 and 2 puts the focus on 0,
  // or going forward on 1, which is now F.
  test.each<[string, string, Place, Place, (editor: SelectionEditor) => void, string, string]>([
    ["one copy", "C D:half E", [0, 1], [0, 1], (e) => e.duplicate(), "C D:half D E", "0.2"],
    ["copies", "C D E", [0, 0], [0, 1], (e) => e.duplicate(), "C D C D E", "0.2 0.3"],
    ["a copied split cell", "D (D E F)", [0, 1], [0, 1], (e) => e.duplicate(), "D (D E F) C", "0.2"],
    ["deletion", "C D E F", [0, 1], [0, 2], remove(), "C F", "0.0"],
    ["deletion forward", "C D E F", [0, 1], [0, 2], remove(true), "C F", "0.1"],
    ["a section deleted", "C D || E || F", [1, 0], [1, 0], remove(), "C D || F", "0.1"],
    ["a section deleted forward", "C D || E || F", [1, 0], [1, 0], remove(true), "C D || F", "1.0"],
    ["everything deleted", "D E || F", [0, 0], [1, 0], remove(), "C", "0.0"],
    ["the last section emptied", "D E || x2", [0, 0], [0, 1], remove(), "C || x2", "0.0"],
    ["a break behind a bar", "D E F G", [0, 1], [0, 1], (e) => e.insertSectionBreak(), "D E || F G", "1.0"],
    ["a break at a bar", "D E F G", [0, 2], [0, 2], (e) => e.insertSectionBreak(), "D E || F G", "1.0"],
    ["a break before", "D E", [0, 0], [0, 0], (e) => e.insertSectionBreak(), "C || D E", "0.0"],
    ["a break after", "D E", [0, 1], [0, 1], (e) => e.insertSectionBreak(), "D E || C", "1.0"],
    [
      ...["a break in another meter", "3/4 D E F G"],
      ...([[0, 2], [0, 2], (e: SelectionEditor) => e.insertSectionBreak()] as const),
      ...["3/4 D E || 3/4 F G", "1.0"],
    ] as never,
  ])("%s", (_name, chart, from, to, change, result, focus) => {
    const song = edit(chart, from, to, change);
    expect(chartOf(song)).toBe(result);
    expect(focusOf(song)).toBe(focus);
    expect(song.linearized.firstValidPosition().round).toBe(0);
    // One undo must bring the whole chart back, however many cells and sections the edit touched.
    song.history.undo();
    expect(chartOf(song)).toBe(chart);
  });

  test("a single copy is marked until the focus moves or a chord is written", () => {
    const song = edit("C D", [0, 0], [0, 0], (editor) => editor.duplicate());
    const implied = () => song.sections[0]!.cells.map((cell) => cell.implied);
    expect(implied()).toEqual([false, true, false]);
    song.focus.move(1);
    expect(implied()).toEqual([false, false, false]);
  });
});

describe("clipboard", () => {
  // Copies in a song of its own, so what is pasted later has gone through the storage and not
  // through shared cells.
  const copyTwo = () => edit("Am G", [0, 0], [0, 1], (editor) => editor.copy());

  // C begins a longer bar, so two cells go before it and don't cut it; behind D the bar is over.
  // In place, three selected cells give way to two.
  test.each<[string, string, Place, Place, "paste" | "pasteInPlace", string, string]>([
    ["before a bar's first cell", "C D", [0, 0], [0, 0], "paste", "Am G C D", "0.0 0.1"],
    ["behind a bar's last cell", "C D E", [0, 1], [0, 1], "paste", "C D Am G E", "0.2 0.3"],
    ["over a lone cell", "C || D", [1, 0], [1, 0], "paste", "C || Am G", "1.0 1.1"],
    ["in place", "C D E F", [0, 0], [0, 2], "pasteInPlace", "Am G F", "0.0 0.1"],
  ])("pastes %s", (_name, chart, from, to, paste, result, focus) => {
    copyTwo();
    const song = edit(chart, from, to, (editor) => {
      expect(editor.canPaste()).toBe(true);
      expect(editor[paste]()).toHaveLength(2);
    });
    expect(chartOf(song)).toBe(result);
    expect(focusOf(song)).toBe(focus);
  });

  test.each([
    ["another version", { majorVersion: "2", cells: [{ chord: "C" }] }],
    ["no cells", { majorVersion: "1", cells: "C" }],
    ["an unreadable chord", { majorVersion: "1", cells: [{ chord: "C" }, { chord: "H" }] }],
    ["nothing at all", undefined],
  ])("is empty with %s", (_name, clipboard) => {
    // A bare brace isn't valid JSON, so the last row stands for text that can't be parsed. One
    // unreadable chord makes the whole clipboard count as empty, though the C before it can be
    // read.
    localStorage.setItem("qm.clipboard", clipboard ? JSON.stringify(clipboard) : "{");
    const song = edit("D", [0, 0], [0, 0], (editor) => {
      expect(editor.canPaste()).toBe(false);
      expect(editor.paste()).toEqual([]);
    });
    expect(chartOf(song)).toBe("D");
    expect(song.history.canUndo()).toBe(false);
  });
});
