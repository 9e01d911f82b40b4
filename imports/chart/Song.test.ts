/*
 * Checks a whole song through its public methods: opening and copying stored data, keys, meters,
 * the stored form, section edits, undo and reactive reads. Most tests build a song from chart text
 * with `buildSong`, call a few setters and compare chords or getters with what is expected. With
 * `editMode` a new key changes the chart and its history; without it the stored chords stay as
 * they are.
 */
import { describe, expect, test, vi } from "vitest";
import { autorun, flush } from "../../platform/reactive";
import type { TimeSignature } from "../../types/TimeSignature";
import { buildSong } from "../testing/buildSong";
import { chartFromText } from "../testing/chartFromText";
import { Song } from "./Song";

/**
 * A split cell shows just its first chord, so (F G:rest) reads F. Effects and repetitions are left
 * out.
 */
const chords = (song: Song) =>
  song.sections.map(({ cells }) => cells.map(({ chord }) => chord).join(" ")).join(" || ");

describe("opening", () => {
  test("a stored song without key, tempo and repetitions has the usual ones", () => {
    // In 6/8 the two tempi differ by three: 300 / 3 = 100. Filling in what is missing doesn't make
    // the song dirty. `CD` is no key, so the second song takes Db from its chart.
    const song = buildSong("C", { data: { key: "", timeSignature: "6/8" } });
    expect([song.key(), song.tpm(), song.bpm(), song.dirty()]).toEqual(["C", 300, 100, false]);
    expect(buildSong("Db", { data: { key: "CD" } }).key()).toBe("Db");
  });

  test.each([
    ["Cripple Creek [Ann's version]", "Bob", "Cripple Creek [Bob's version]"],
    ["Tune [1] in [D]", undefined, "Tune [1] in [custom version]"],
  ])("a copy of %s by %s is %s", (name, first, own) => {
    const song = buildSong("C", {
      data: { _id: "theirs", name, userId: "ann" },
      useAsTemplate: true,
      services: { signedInUser: () => ({ id: "bob", first }) },
    });
    expect([song.name(), song.id(), song.userId(), song.userFirst()]).toEqual([own, undefined, "bob", first]);
  });

  test("a new chart begins with its key", () => {
    buildSong("C");
    // There are no sections until a key is set. Then the key is the only chord, and another key
    // replaces it; neither leaves a step to undo.
    const song = new Song({ editMode: true });
    expect(song.sections).toHaveLength(0);
    song.setKey("Am");
    expect(chords(song)).toBe("Am");
    expect(song.history.canUndo()).toBe(false);
    song.setKey("G");
    expect([chords(song), song.key(), song.history.canUndo()]).toEqual(["G", "G", false]);
  });
});

describe("keys", () => {
  test("outside the editor the chart stays, heard and shown chords move", () => {
    const song = buildSong("C Am7/G", { songPrefs: { capoFret: 3 } });
    expect([song.keyHeard(), song.keyShown()]).toEqual(["C", "A"]);
    song.setKey("D");
    const [, cell] = song.sections[0]!.cells;
    // The stored Am7/G stays. In D it is heard two semitones higher, as Bm7/A, while F#m7/E is how
    // it reads in A, the key shown before.
    expect([cell!.chord, cell!.chordHeard, cell!.chordShown].join(" ")).toBe("Am7/G Bm7/A F#m7/E");
    expect(song.linearized.measures[0]!.key).toBe("D");
    expect(song.dirty()).toBe(false);
  });

  test("the editor transposes beat by beat and keeps effects, or gives the chords another key", () => {
    const song = buildSong("C:stop (F G:rest) Am", { editMode: true });
    song.setKey("D");
    expect(song.sections.serialize()[0]!.measures).toEqual([
      { chord: "D", effect: "stop" },
      { chord: "G", split: true, beat2: { chord: "A", effect: "rest" } },
      { chord: "Bm" },
    ]);
    expect(song.linearized.measures[0]!.beats[0]!.chord.toString()).toBe("D");
    // The chords stay D G Bm and only the key changes. Each `setKey` here is a step of its own, so
    // two undos lead back to C.
    song.setKey("G", { redefineChartKey: true });
    expect([chords(song), song.key(), song.linearized.measures[0]!.key]).toEqual(["D G Bm", "G", "G"]);
    song.history.undo();
    song.history.undo();
    expect([chords(song), song.key()]).toEqual(["C F Am", "C"]);
  });
});

test("another time signature joins split cells where beats aren't split, and can be undone", () => {
  const song = buildSong("(C D) E", { editMode: true });
  song.setTimeSignature("3/4");
  expect(song.sections[0]!.cells[0]!.split).toBe(true);
  song.setTimeSignature("9/8");
  expect(song.sections[0]!.cells[0]!.split).toBe(false);
  song.history.undo();
  expect([song.timeSignature(), song.sections[0]!.cells[0]!.split]).toEqual(["3/4", true]);
});

test("the chart has as many columns as its longest line", () => {
  const columns = (timeSignature: TimeSignature, ...lineLengths: number[]) =>
    buildSong("", { data: { timeSignature, sections: [{ measures: [{ chord: "C" }], lineLengths }] } }).cpl();
  // A 4/4 bar takes two columns and a 9/8 bar three, so 6 bars of the one and 4 of the other both
  // give 12. Without line lengths, 8 and 9 come to four and three bars.
  expect([columns("4/4"), columns("4/4", 6), columns("9/8"), columns("9/8", 4)]).toEqual([8, 12, 9, 12]);
});

test("names begin with a capital, except numerals", () => {
  const song = buildSong("C");
  song.setName("blue moon");
  expect(song.name()).toBe("Blue moon");
  song.setName("ii-V-I");
  expect(song.name()).toBe("ii-V-I");
});

test("the stored form has whole tempi, keeps what it doesn't read, and has no owner's marks when duplicated", () => {
  const createdAt = new Date(0);
  const [section] = chartFromText("C [1] D || x2 o");
  const sections = [{ ...section!, outroEarly: 2 }];
  const song = buildSong("", {
    data: { _id: "id", name: "", userId: "ann", createdAt, tpm: 184.6, notes: "about", sections },
    services: { signedInUser: () => ({ id: "bob" }) },
  });
  const measures = [{ chord: "C" }, { chord: "D", volta: [1] }];
  const common = {
    ...{ tpm: 185, key: "C", timeSignature: "4/4", notes: "about" },
    sections: [{ type: "o", repetitions: 2, outroEarly: 2, lineLengths: [4], measures }],
  };
  // Saving keeps the owner, though another user is signed in, and an empty name becomes
  // `Untitled`. Duplicating drops the id and creation time, puts in the signed-in user and leaves
  // the name empty.
  expect(song.serialize({ saving: true })).toEqual({
    ...{ ...common, _id: "id", name: "Untitled", userId: "ann", createdAt: createdAt.toISOString() },
  });
  expect(song.serialize({ duplicating: true })).toEqual({ ...common, name: "", userId: "bob" });
});

test("the last round is the medley's or auto-finish's, also when the list goes on by itself", () => {
  // Rounds count from 0: three repetitions end with round 2, and a list that goes on by itself
  // ends with round 0. Undefined means that no last round is set.
  expect(buildSong("C").maxRound()).toBe(undefined);
  expect(buildSong("C", { services: { listAutoAdvances: () => true } }).maxRound()).toBe(0);
  const medleyPrefs = { reps: () => 3, key: () => undefined };
  const services = { createMedleySongPrefs: () => medleyPrefs as never };
  expect(buildSong("C", { medley: {}, services }).maxRound()).toBe(2);
});

describe("sections", () => {
  test("are moved, copied and named; impossible moves take no step", () => {
    const song = buildSong("C || D || i E", { editMode: true });
    song.sections.move(0, -1);
    song.sections.move(2, 1);
    song.sections.duplicate(7);
    // The three calls return before their snapshot: there is no section above 0, below 2 or at 7.
    expect(song.history.canUndo()).toBe(false);
    song.sections.move(0, 1);
    song.sections.duplicate(0);
    song.sections[3]!.setName(" Bridge ");
    song.sections[3]!.setReps("12");
    expect(chords(song)).toBe("D || C || E || D");
    const { name, type, repetitions } = song.sections[3]!;
    expect([name, type, repetitions]).toEqual(["Bridge", undefined, 8]);
    for (const nonsense of ["abc", 0, ""]) song.sections[3]!.setReps(nonsense);
    expect(song.sections[3]!.repetitions).toBe(1);
  });

  test("when one goes, the next chord lands on a cell that is still there", () => {
    const song = buildSong("C D || E F || G", { editMode: true });
    song.focus.setCells({ start: song.sections[1]!.cells[0], end: song.sections[1]!.cells[1] });
    // The focused section goes, so the focus moves to G, which A then overwrites. After C D goes
    // too, A is the only section; deleting it brings a blank one with the key, C, and B lands
    // there.
    song.sections.delete(1);
    song.withFocused().setChord("A");
    song.sections.delete(0);
    expect(chords(song)).toBe("A");
    song.sections.delete(0);
    expect(chords(song)).toBe("C");
    song.withFocused().setChord("B");
    expect(chords(song)).toBe("B");
  });
});

test("undo puts the focus back with the chart, and playing follows it", () => {
  const song = buildSong("C D E F", { editMode: true });
  const { cells } = song.sections[0]!;
  song.focus.setCells({ start: cells[1], end: cells[2] });
  song.withFocused().delete();
  expect(song.linearized.measures.flatMap(({ beats }) => beats)).toHaveLength(4);
  song.history.undo();
  expect(song.focus.cells().join()).toBe(song.sections[0]!.cells.slice(1, 3).join());
  // With two cells selected again, playing holds just D and E. After the deletion, with one cell
  // focused, it held the four beats of the whole bar C F.
  const heard = song.linearized.measures.flatMap((measure) => measure.cells.map((cell) => cell.chordHeard));
  expect(heard.join(" ")).toBe("D E");
});

test("a selection counts as just set for a moment, and setting it again begins the moment anew", () => {
  vi.useFakeTimers();
  const song = buildSong("C D");
  const [start, end] = song.sections[0]!.cells;
  song.loop.setCells({ start, end });
  vi.advanceTimersByTime(150);
  // The moment lasts 200 ms. Set again at 150, it ends at 350, so it still holds at 300, when the
  // first one would have been over.
  song.loop.setToSingleCell(start);
  vi.advanceTimersByTime(150);
  expect(song.loopJustSet).toBe(true);
  vi.advanceTimersByTime(50);
  expect(song.loopJustSet).toBe(false);
  vi.useRealTimers();
});

test("readers run again after an edit; whoever opens the song is no reader of it", () => {
  let song!: Song;
  let opened = 0;
  // If building the song made this run a reader of it, the edits below would run it again and
  // `opened` would be 2.
  autorun(() => {
    opened++;
    song = buildSong("C D", { editMode: true });
  });
  let drawn = "";
  autorun(() => {
    song.sections.reactive();
    drawn = chords(song);
  });
  song.withFocused().setChord("A");
  song.setTimeSignature("3/4");
  song.setKey("D");
  flush();
  // Writing A turns C D into A D, and the key from C to D lifts both by two semitones: B E.
  expect([drawn, opened]).toEqual(["B E", 1]);
});
