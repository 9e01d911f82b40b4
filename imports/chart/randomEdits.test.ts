/*
 * Applies long random courses of edits to a few charts and checks after each one that the song
 * still plays, survives storing and reopening, and goes back and forth by one undo and one redo.
 * The operations table supplies the edits, the expect functions hold the rules, and the test at
 * the end drives both. All chance comes from one seeded generator, so the same seed and number of
 * edits repeat the same course.
 */
import { expect, test, vi } from "vitest";
import { checkRecord } from "../../types/schemas/checkRecord";
import { SongSchema } from "../../types/schemas/SongSchema";
import { timeSignatures } from "../../types/TimeSignature";
import { randomFrom } from "../lib/random";
import { majorKeys, minorKeys } from "../music/keys";
import { buildSong } from "../testing/buildSong";
import type { SelectionEditor } from "./SelectionEditor";
import type { Song } from "./Song";

/** More with EDITS=10000, another course with SEED=2. */
const edits = Number(process.env.EDITS ?? 300);
const seed = Number(process.env.SEED ?? 1);

/**
 * Between them these cover repetitions, numbered endings, split cells, empty cells, slash chords,
 * changes of meter within a section, and the marks for rests, stops and section types.
 */
const charts = [
  "G . C G | G . D7 G || x2 C G C G | C G D7 G || x2",
  "C . F . | [1] C G7 . . | [2] G7 . C . || x2 i Am G:half F E7:stop || o",
  "(G D7) . 3/4 C . . | 4/4 D:rest . (C . G/B) Am || x3 sl Em || sf",
];

type Edit = (editor: SelectionEditor, song: Song) => void;

/**
 * Each entry draws its arguments when it runs, not when the table is made. Adding an entry or
 * another draw therefore changes the course that a seed gives.
 */
function operations(random: () => number): Record<string, Edit> {
  // Both ends are included: whole(-2, 2) takes one of five numbers, from -2 to 2.
  const whole = (from: number, to: number) => from + Math.floor(random() * (to - from + 1));
  const pick = <T>(list: readonly T[]) => list[whole(0, list.length - 1)]!;
  const anyKey = () => pick([...majorKeys, ...minorKeys]);
  const anySection = (song: Song) => whole(0, song.sections.length - 1);
  // The cast to a single name lets the call through editor[...]() have one signature. It also
  // means the compiler does not check these names.
  const toggles = [
    ...["toggleSharp", "toggleFlat", "toggleBassNoteSharp", "toggleBassNoteFlat", "toggleMinor"],
    ...["toggleSeven", "toggleSix", "toggleFive", "toggleNine", "toggleSus2", "toggleSus4"],
    ...["toggleDiminished", "toggleHalfDiminished", "toggleSuspended", "toggleAugmented", "toggleMaj7"],
  ] as "toggleSharp"[];
  return {
    setChord: (editor) => editor.setChord(pick(["G", "C", "D7", "Am", "F#m7/C#", "Bb^"])),
    setChordType: (editor) => editor.setChordType(pick(["", "m", "7", "m7", "o", "69"])),
    setBassNote: (editor) => editor.setBassNote(pick(["E", "Bb", undefined])),
    toggle: (editor) => editor[pick(toggles)](),
    shiftSemitones: (editor, song) => editor.shiftSemitones(whole(-2, 2), song.key()!),
    shiftBassNoteSemitones: (editor, song) => editor.shiftBassNoteSemitones(whole(-2, 2), song.key()!),
    cycleEffect: (editor) => editor.cycleEffect(),
    toggleHalfMeasure: (editor) => editor.toggleHalfMeasure(),
    split: (editor) => editor.split(),
    unsplit: (editor) => editor.unsplit(),
    setLineLength: (editor) => editor.setLineLength(whole(0, 7)),
    addVolta: (editor) => editor.addVolta(whole(1, 3)),
    removeVolta: (editor) => editor.removeVolta(whole(1, 3)),
    setTimeSignature: (editor) => editor.setTimeSignature(pick(timeSignatures)),
    duplicate: (editor) => editor.duplicate(),
    delete: (editor) => editor.delete({ focusForward: random() < 0.5 }),
    insertSectionBreak: (editor) => editor.insertSectionBreak(),
    copy: (editor) => editor.copy(),
    cut: (editor) => editor.cut(),
    paste: (editor) => editor.paste(),
    pasteInPlace: (editor) => editor.pasteInPlace(),

    // These only change what is selected, so that the edits that follow meet single cells, runs
    // and backwards selections.
    move: (_, { focus }) => focus.move(whole(-9, 9)),
    moveLines: (_, { focus }) => focus.moveLines(pick([-1, 1])),
    extendBy: (_, { focus }) => focus.extendBy(whole(-4, 4)),
    extendByLines: (_, { focus }) => focus.extendByLines(pick([-1, 1])),
    // The end may lie in any section, which the other ways of extending here do not reach.
    extendAnywhere: (_, { focus, sections }) => focus.extendToCell(pick(pick(sections).cells)),

    sectionAppended: (_, song) => song.sections.append(),
    sectionDuplicated: (_, song) => song.sections.duplicate(anySection(song)),
    sectionDeleted: (_, song) => song.sections.delete(anySection(song)),
    sectionMoved: (_, song) => song.sections.move(anySection(song), pick([-1, 1])),
    sectionRepeated: (_, song) => pick(song.sections).setReps(whole(1, 4)),
    sectionTyped: (_, song) => pick(song.sections).setType(pick(["", "i", "o", "sf", "sl"])),
    songMeter: (_, song) => song.setTimeSignature(pick(timeSignatures)),
    songKey: (_, song) => {
      // The key of a one-cell chart is no step of undo.
      if (song.sections.flatMap(({ cells }) => [...cells]).length > 1)
        song.setKey(anyKey(), { redefineChartKey: random() < 0.3 });
    },

    undo: (_, { history }) => history.undo(),
    redo: (_, { history }) => history.redo(),
  };
}

/**
 * JSON leaves out undefined values, so the focus does not count and a mere movement is no change
 * to the chart.
 */
const chartOf = (song: Song) => JSON.stringify({ ...song.getSnapshotData(), focus: undefined });

function expectPlaysThrough({ linearized }: Song): void {
  const beats = linearized.measuresInPlay.flatMap((measure) => measure.beats);
  let position = linearized.firstValidPosition();
  // Walks the positions alongside the list of beats. Each must be the very same beat object, and
  // only the last one may have no successor.
  for (const beat of beats) {
    expect(position.beat).toBe(beat);
    const next = linearized.getSequencerPositionAdvancedByOneBeat(position);
    if (next) position = next;
    else expect(beat).toBe(beats.at(-1));
  }
}

function expectPlayable(song: Song): void {
  // Which sections are skipped is worked out anew for each round, so the song is walked through in
  // a first and a later one.
  for (const currentRound of [0, 1]) {
    song.recalculateSectionsToSkip({ currentRound });
    expectPlaysThrough(song);
  }
  const selected = song.focus.cells();
  expect(selected.length).toBeGreaterThan(0);
  // Section and index must lead back to the same cell. A focus still holding a cell that an edit
  // removed or replaced fails here.
  for (const cell of selected) expect(cell.section.cells[cell.index]).toBe(cell);
  // While editing, several selected cells are what is played, else the whole chart.
  const linearizedCells = song.linearized.measures.flatMap((measure) => measure.cells);
  const heard = new Set(linearizedCells.map((cell) => cell.originalCell));
  const all = song.sections.flatMap(({ cells }) => [...cells]);
  if (selected.length === 1) expect(heard.size).toBe(all.length);
  else for (const cell of heard) expect(selected).toContain(cell);

  // A function, so that the second call reads the layout afresh. Working it out again must change
  // nothing, which means the edit itself has to leave it up to date.
  const layout = () => JSON.stringify([all.map((cell) => cell.layout), song.sections.serialize()]);
  const before = layout();
  song.sections.updateMeta();
  expect(layout()).toBe(before);
}

/** As `song` was stored, so it opens again. */
function expectStoredWhole(song: Song): Song {
  const record = { ...song.serialize({ saving: true }), createdAt: new Date(0), updatedAt: new Date(0) };
  const stored = checkRecord(SongSchema, record);
  // Thrown with its text, so the failure says what the schema refused.
  if (stored.refusal !== undefined) throw new Error(stored.refusal);
  const opened = buildSong("", { data: stored.value });
  const { sections, ...rest } = opened.serialize();
  // The sections must match in full, but of the rest only the key, time signature and tempo are
  // compared.
  expect(sections).toEqual(record.sections);
  expect(rest).toMatchObject({ key: record.key, timeSignature: record.timeSignature, tpm: record.tpm });
  return opened;
}

/** Every loop has something to play, and nothing but its cells. */
function expectLoopPlays(song: Song, random: () => number): void {
  const cells = song.sections.flatMap((section) => [...section.cells]);
  // The second cell may lie before the first, so loops made backwards are tried too.
  const [start, end] = [random(), random()].map((at) => cells[Math.floor(at * cells.length)]);
  song.loop.setCells({ start, end });
  expectPlaysThrough(song);
  // A loop of one cell only marks a place and the whole song is played, so its cells may lie
  // outside the loop.
  if (start !== end)
    for (const { originalCell } of song.linearized.measures.flatMap((measure) => measure.cells))
      expect(song.loop.hasCell(originalCell)).toBe(true);
}

test(`after each of ${edits} random edits the chart plays, is stored whole and can be undone`, () => {
  const clipboard = new Map<string, string>();
  // One map serves the entire run, so cells copied in one song can be pasted into a later one.
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => clipboard.get(key) ?? null,
    setItem: (key: string, text: string) => clipboard.set(key, text),
  });
  const random = randomFrom(seed);
  const all = Object.entries(operations(random));
  const editsPerSong = 100;
  // Songs run in full hundreds and take the charts in turn: 300 edits give one song to each of the
  // three charts, and 250 do the same.
  for (let done = 0; done < edits; done += editsPerSong) {
    const song = buildSong(charts[(done / editsPerSong) % charts.length]!, {
      data: { key: "G" },
      editMode: true,
    });
    const first = chartOf(song);
    const course: string[] = [];
    try {
      for (let edit = 0; edit < editsPerSong; edit++) {
        const [name, run] = all[Math.floor(random() * all.length)]!;
        course.push(name);
        const before = chartOf(song);
        // The editor is asked for anew each time, since the edit before may have moved the focus.
        run(song.withFocused(), song);
        expectPlayable(song);
        // The loop is set on the reopened copy, so the song being edited keeps its own.
        expectLoopPlays(expectStoredWhole(song), random);
        const after = chartOf(song);
        // Without a change there is no step to take back, and an undo here would undo an older
        // edit. After an undo or redo the check would not fit either.
        if (after === before || name === "undo" || name === "redo") continue;
        // One undo must take back the whole edit, however many cells it touched. The redo then
        // restores it, so the course goes on from the edited chart.
        song.history.undo();
        expect(chartOf(song)).toBe(before);
        song.history.redo();
        expect(chartOf(song)).toBe(after);
      }
      // Taking back every remaining step must lead to the chart as it was built.
      while (song.history.canUndo()) song.history.undo();
      expect(chartOf(song)).toBe(first);
    } catch (error) {
      // Names the last six edits and how many were made, enough to find the spot again with the
      // same seed. The first error is kept as the cause.
      throw new Error(`After ${course.slice(-6).join(", ")} (edit ${course.length}): ${error}`, {
        cause: error,
      });
    }
  }
});
