/*
 * Checks how a chart unrolls into the measures that are played, and how a playing position finds
 * its way through them. Charts are built from text, then looped, edited or given a round, and the
 * result is compared as chord names with a stroke between measures. The linearisation is read from
 * the song again after each change, because a new loop or chart replaces it while a new round only
 * relinks it.
 */
import { describe, expect, test } from "vitest";
import type { PlayerPosition } from "../playback/PlayerPosition";
import { buildSong } from "../testing/buildSong";
import type { LinearizedMeasure } from "./LinearizedMeasure";
import type { Song } from "./Song";

const text = (measures: readonly LinearizedMeasure[]) =>
  measures.map(({ cells }) => cells.map(({ chordHeard }) => chordHeard).join(" ")).join(" | ");

/**
 * Measures of skipped sections are left out here, though they remain in measures.
 */
const played = (song: Song) => text(song.linearized.measuresInPlay);

/**
 * Places are pairs of section index and cell index, both from 0.
 */
function loop(song: Song, from: [number, number], to: [number, number]): void {
  const cell = ([section, index]: [number, number]) => song.sections[section]!.cells[index];
  song.loop.setCells({ start: cell(from), end: cell(to) });
}

/** The chords of all ticks from a place to the end of the round. */
function walk(song: Song, from: PlayerPosition): string {
  const chords: string[] = [];
  // The right side is evaluated before anything is assigned, so the chord noted is that of the
  // current beat and only then does the position move on. The walk ends when no beat follows.
  for (let at: PlayerPosition | undefined = from; at;)
    [chords[chords.length], at] = [
      `${at.beat.chord}`,
      song.linearized.getSequencerPositionAdvancedByOneBeat(at),
    ];
  return chords.join(" ");
}

describe("unrolling", () => {
  // A bar can be cut short by an ending: in the second chart F belongs to [2], so E is alone in
  // its bar the first time.
  test.each([
    ["C D | [1] E F | [2] G A || x2", "C D | E F | C D | G A"],
    ["C D | E [2] F || x2 G", "C D | E | C D | E F | G"],
    ["C D:half 3/4 E F", "C | D | E F"],
  ])("%s plays %s", (chart, measures) => {
    expect(played(buildSong(chart))).toBe(measures);
  });

  // Sections that the loop covers whole keep their repetitions, while those it cuts into are
  // played once. A loop from a cell to itself leaves the whole chart in play.
  test.each<[string, [number, number], [number, number], string]>([
    ["C D E F || x2 G || x3 A B", [0, 1], [2, 0], "D | E F | G | G | G | A"],
    ["C D E F || x3", [0, 1], [0, 2], "D | E"],
    ["C D E F || x3", [0, 0], [0, 3], "C D | E F | C D | E F | C D | E F"],
    ["C D | [1] E F | [2] G A || x2", [0, 4], [0, 5], "G A"],
    ["C D", [0, 1], [0, 1], "C D"],
  ])("%s with a loop from %o to %o plays %s", (chart, from, to, measures) => {
    const song = buildSong(chart);
    loop(song, from, to);
    expect(played(song)).toBe(measures);
  });

  test("every bar behind a change of time signature is in the new one", () => {
    const { measures } = buildSong("C D 3/4 E F G A").linearized;
    expect(measures.map((measure) => measure.timeSignature)).toEqual(["4/4", "3/4", "3/4"]);
    expect(measures.map((measure) => measure.timeSignatureChanged)).toEqual([false, true, false]);
    // Two cells to a bar, with two beats each in 4/4 and three in 3/4.
    expect(measures.map((measure) => measure.beats.length)).toEqual([4, 6, 6]);
  });

  // The first beat has no predecessor and counts as changed. From C# to Db the chord changes but
  // the root doesn't, since roots are compared by chroma. An undefined effect joins as an empty
  // string.
  test("beats know their chord, effect and place in the bar", () => {
    const song = buildSong("C (C#:stop Db) D", { data: { timeSignature: "3/4" } });
    const { beats } = song.linearized.measures[0]!;
    expect(
      beats.map(({ chord, effect, chordChanged, chordRootChanged, beatInMeasure }) =>
        [chord, effect, chordChanged, chordRootChanged, beatInMeasure].join(),
      ),
    ).toEqual([
      ...["C,,true,true,0", "C,,false,false,1", "C,,false,false,2"],
      ...["C#,stop,true,true,3", "Db,,true,false,4", "Db,,false,false,5"],
    ]);
    loop(song, [0, 1], [0, 2]);
    // The loop begins with the second cell of the bar, so its first beat is 1 * 3 + 0 = 3.
    expect(song.linearized.measures[0]!.beats[0]!.beatInMeasure).toBe(3);
  });
});

describe("rounds", () => {
  // The marks behind a section's closing strokes belong to that section: C is an intro, D is left
  // out of the first round, F out of the last, and G is an outro.
  const chart = "C || i D || sf E || F || sl G || o";

  test.each<[string, Parameters<Song["recalculateSectionsToSkip"]>[0], string]>([
    ["the first", { currentRound: 0 }, "C | E | F"],
    ["another", { currentRound: 1 }, "D | E | F"],
    ["the last", { currentRound: 1, forceLastTime: true }, "D | E | G"],
    ["another that has begun in the intro", { currentRound: 1, currentSection: 0 }, "C | D | E | F"],
  ])("%s round plays its sections", (_name, round, measures) => {
    const song = buildSong(chart);
    song.recalculateSectionsToSkip(round);
    expect(played(song)).toBe(measures);
    const { measuresInPlay } = song.linearized;
    // Filtered from all measures, not just those in play, so that a flag left over from an earlier
    // linking would show.
    const marked = song.linearized.measures.filter(({ firstInRep, lastInRep }) => firstInRep || lastInRep);
    expect(marked).toEqual([measuresInPlay[0], measuresInPlay.at(-1)]);
    expect(measuresInPlay.at(-1)!.endOfSong).toBe(!!round?.forceLastTime);
  });

  test("nothing is skipped in a loop, and only intros while editing", () => {
    const looped = buildSong(chart);
    loop(looped, [0, 0], [4, 0]);
    looped.recalculateSectionsToSkip({ currentRound: 1 });
    expect(played(looped)).toBe("C | D | E | F | G");
    const edited = buildSong(chart, { editMode: true });
    edited.recalculateSectionsToSkip({ currentRound: 1 });
    // F and G both play, which no single round above allows.
    expect(played(edited)).toBe("D | E | F | G");
  });

  test("an intro that a medley skips is still played when the player starts in it", () => {
    const medleyPrefs = {
      ...{ key: () => undefined, setKey: () => {}, reps: () => 1, bpmX: () => 1 },
      ...{ skippingIntros: () => true, skippingOutros: () => false },
    };
    const song = buildSong("C D | C || i E || i F || i G", {
      medley: {},
      services: { createMedleySongPrefs: () => ({ ...medleyPrefs, band: undefined! }) },
    });
    song.recalculateSectionsToSkip();
    // Section 0 is put back only to look up the start. The next call skips it again, so the
    // position then lies outside the measures in play.
    song.linearized.unskipSection(0);
    const start = song.linearized.lookupByChartPosition({ section: 0, rep: 0, cell: 1 });
    song.recalculateSectionsToSkip({ currentSection: 0 });
    expect(played(song)).toBe("G");
    // The walk finishes D's bar, takes the remaining bar of section 0, passes over the skipped E
    // and F and goes on with G.
    expect(walk(song, start)).toBe("D D C C G G");
  });
});

describe("positions", () => {
  test("a playing position moves to the rebuilt chart with its cell", () => {
    const song = buildSong("C D | E F || x2", { editMode: true });
    const old = song.linearized;
    const inSecondRep = old.lookupByChartPosition({ section: 0, rep: 1, cell: 2, beat: 1, round: 3 });
    song.focus.setToSingleCell(song.sections[0]!.cells[0]);
    song.withFocused().duplicate();
    // The cell object leads to the new place: the duplicate pushes E from index 2 to 3, while
    // repetition, beat and round stay.
    const moved = song.linearized.getValidSequencerPosition(inSecondRep);
    expect(moved.toChartPosition()).toEqual({ song: 0, round: 3, section: 0, rep: 1, cell: 3, beat: 1 });
    expect(song.linearized.hasMeasureObject(moved.measure)).toBe(true);
    expect(song.linearized.getValidSequencerPosition(moved)).toBe(moved);
    // Starting from the old position also works: its second E beat is found in the new chart
    // before moving on.
    expect(walk(song, inSecondRep)).toBe("E F F");

    song.focus.setToSingleCell(song.sections[0]!.cells[3]);
    song.withFocused().delete();
    // E is gone, so the lookup by cell fails and its last index, 3, is used instead. F stands
    // there now.
    expect(song.linearized.getValidSequencerPosition(inSecondRep).cell.chordHeard.toString()).toBe("F");
  });

  test.each<[string, [number, number, number], string]>([
    ["as asked", [0, 1, 2], "E in 1"],
    ["in the repetition that has it", [0, 1, 1], "D in 0"],
    ["the section's first beat", [0, 0, 9], "C in 0"],
    ["the song's first beat", [7, 0, 0], "C in 0"],
  ])("looking up a place gives it %s", (_name, [section, rep, cell], found) => {
    const { linearized } = buildSong("C [1] D [2] E || x2 G");
    // Beat 5 is more than a cell has, so it is cut to the last one rather than failing.
    const { beat, measure } = linearized.lookupByChartPosition({ section, rep, cell, beat: 5 });
    expect(`${beat.chord} in ${measure.position.rep}`).toBe(found);
  });

  test("without a measure playing fails, and says so", () => {
    const song = buildSong("C", { data: { sections: [] } });
    expect(() => song.linearized.firstValidPosition()).toThrow("No first measure");
  });
});
