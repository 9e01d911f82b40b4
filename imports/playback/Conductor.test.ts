/*
 * Runs the real Conductor against a fake audio back end and a clock that the tests move by hand.
 * Each test loads a small chart, starts playback and advances the time, then compares what the
 * display shows and when beats were due. A spy on onTick collects the deadlines in beats, from
 * which steps() derives the gaps. The Conductor is one shared object, so music, preferences and
 * mocks are put back after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { nonreactive } from "../../platform/reactive";
import type { SerializedSong } from "../../types/SerializedSong";
import type { Song } from "../chart/Song";
import { AudioManager } from "../audio/engine/AudioManager";
import { chartFromText } from "../testing/chartFromText";
import { fakeClock } from "../testing/fakeClock";
import type { FakeAudio } from "../testing/startFakeAudio";
import { startFakePlayback } from "../testing/startFakePlayback";
import { UserPreferences } from "../user/UserPreferences";
import { Conductor } from "./Conductor";
import { Crnt } from "./Crnt";

const tick = 0.25;

let fake: FakeAudio;
let beats: number[];
const songEnded = vi.fn();

beforeEach(async () => {
  vi.spyOn(console, "info").mockImplementation(() => {});
  songEnded.mockClear();
  fake = await startFakePlayback(fakeClock(), { songEnded });
  beats = [];
  // Bound before the spy takes its place, so that the wrapper reaches the real method and not
  // itself.
  const onTick = Conductor.onTick.bind(Conductor);
  vi.spyOn(Conductor, "onTick").mockImplementation((event) => {
    beats.push(Math.round(event.deadline * 1000) / 1000);
    onTick(event);
  });
});
afterEach(() => {
  Crnt.unloadMusic();
  UserPreferences.keepIn(undefined);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Two ticks a cell, four ticks a second. */
async function load(chart: string): Promise<Song> {
  // 60 / 0.25 gives 240 ticks a minute.
  const song = { _id: "song", name: "Test", key: "G", timeSignature: "4/4", tpm: 60 / tick };
  const loaded = Crnt.loadSong({
    song: { ...song, sections: chartFromText(chart) } as unknown as SerializedSong,
  });
  // play() returns without effect until the audio is ready, so preparation gets time to finish
  // before a test goes on.
  await fake.advance(0.4);
  return loaded;
}

/** Section, repetition and cell that are shown, with the round. */
function shown(): string {
  const { playing, position, countIn } = nonreactive(() => Conductor.displayState.get());
  const place = position
    ? `${position.round}: ${position.section}.${position.rep}.${position.cell}`
    : "nowhere";
  return `${playing ? "playing" : "resting"} ${countIn ? "count " + countIn.label : place}`;
}

/**
 * The distinct gaps between neighbouring beats, in seconds to the millisecond. A single entry
 * means an even pulse; fewer than two beats give an empty list.
 */
const steps = () => [
  ...new Set(beats.slice(1).map((time, i) => Math.round((time - beats[i]!) * 1000) / 1000)),
];

test("the count-in, then the song, beat by beat, until it is over", async () => {
  const song = await load("G C D G");
  song.prefs.autoFinish.enable();
  void Conductor.play();
  await fake.advance(0.6);
  expect(shown()).toBe("playing count 1");
  await fake.advance(2.1);
  expect(shown()).toBe("playing 0: 0.0.0");
  // Six ticks further on, which at two ticks a cell is three cells.
  await fake.advance(1.5);
  expect(shown()).toBe("playing 0: 0.0.3");
  expect(songEnded).not.toHaveBeenCalled();
  await fake.advance(1);
  expect([shown(), songEnded.mock.calls.length]).toEqual(["resting nowhere", 1]);
  // Eight counts, eight beats, and the one that finds the end.
  expect([beats.length, steps()]).toEqual([17, [tick]]);
  const guitar = fake.plays.filter(({ channel, startTime }) => channel === "guitar" && startTime > 0);
  expect(guitar.length).toBeGreaterThan(8);
  await fake.advance(5);
  expect([fake.backEnd.running, AudioManager.mixer!.allPlaybacks()]).toEqual([false, []]);
});

test("a pause keeps the cell that is heard, not the one scheduled; during the count it is a stop", async () => {
  await load("G C D G");
  void Conductor.play({ skipCountIn: true });
  // Beats are handed over ahead of their time, so the sequencer may be past the cell on display;
  // pause() takes its place from the display.
  await fake.advance(0.4 + 3 * tick);
  expect(shown()).toBe("playing 0: 0.0.1");
  Conductor.pause();
  expect(shown()).toBe("resting 0: 0.0.1");
  const before = beats.length;
  await fake.advance(2);
  expect(beats.length).toBe(before);
  void Conductor.play({ skipCountIn: true });
  await fake.advance(0.7);
  expect(shown()).toBe("playing 0: 0.0.1");
  Conductor.stop();
  void Conductor.play();
  await fake.advance(0.6);
  // The display is still counting here, so pause() resets the position instead of keeping it.
  Conductor.pause();
  expect(shown()).toBe("resting nowhere");
});

test("restart goes to the section, then to the song", async () => {
  await load("G C || D G C D Em G || x2");
  void Conductor.playFrom({ section: 1, rep: 1, cell: 1, beat: 0 }, { skipCountIn: true });
  await fake.advance(0.7);
  expect(shown()).toBe("playing 0: 1.1.1");
  Conductor.goToBeginningOfSectionOrSong();
  // A restart counts in again: eight ticks pass before the section is heard.
  await fake.advance(0.7 + 8 * tick);
  expect(shown()).toBe("playing 0: 1.0.0");
  Conductor.goToBeginningOfSectionOrSong();
  // This call follows the last one at once, well inside restartAgainWithin, and so goes to the
  // start of the song.
  Conductor.goToBeginningOfSectionOrSong();
  await fake.advance(0.7 + 8 * tick);
  expect(shown()).toBe("playing 0: 0.0.0");
});

test("a new tempo reaches the beats that aren't scheduled yet", async () => {
  const song = await load("G C D G");
  void Conductor.play({ skipCountIn: true });
  await fake.advance(1);
  // Beats handed over at the old tempo are forgotten here. From now on onTick writes 60 / 120 =
  // 0.5 into the repeat time of the event.
  beats = [];
  song.prefs.setTpm(120);
  await fake.advance(3);
  expect(steps()).toEqual([0.5]);
});

test("however starts and stops overlap, one beat loop runs, and none after a stop", async () => {
  const song = await load("G");
  // There nothing but the conductor itself abandons an older start.
  AudioManager.mode = "native";
  let letStart!: () => void;
  // Each start now waits until the test resolves it; letStart holds the latest resolver, so the
  // first has to be saved before the second play().
  fake.backEnd.startEngine = () => new Promise((resolve) => (letStart = resolve));
  void Conductor.play();
  const letFirstStart = letStart;
  Conductor.stop();
  void Conductor.play();
  // The first start wakes up to a newer startNumber and gives up. Were both to go on, their
  // deadlines would mix in beats and the gaps would differ from one tick.
  letFirstStart();
  letStart();
  await fake.advance(2);
  expect(steps()).toEqual([tick]);
  Conductor.stop();
  fake.backEnd.startEngine = async () => {};

  // So short that it is over before the loop has been handed to the conductor.
  song.prefs.setTpm(400);
  // At 400 ticks a minute a tick lasts 0.15 s, so the single cell is over after 0.3 s.
  song.prefs.autoFinish.enable();
  void Conductor.play({ skipCountIn: true });
  await fake.advance(2);
  expect(shown()).toBe("resting nowhere");
  // An event that play() kept after the end would go on adding beats here.
  beats = [];
  await fake.advance(2);
  expect(beats).toEqual([]);
});

test("a faster tempo goes back to where playing began, also when another song is opened", async () => {
  UserPreferences.keepIn({ get: (key) => (key === "asReset" ? true : undefined), set() {} });
  const song = await load("G C");
  song.prefs.autoSpeedup.enable();
  void Conductor.play({ skipCountIn: true });
  await fake.advance(4);
  expect(song.tpm()).toBeGreaterThan(240);
  // A restart keeps what the first start remembered.
  Conductor.goToBeginningOfSectionOrSong();
  await fake.advance(6);
  expect(song.tpm()).toBeGreaterThan(240);
  // Loading resets the conductor, which gives the first song its 240 back.
  await load("D");
  expect(song.tpm()).toBe(240);
  // No sound that is still to come may be left without a stop.
  expect(fake.plays.filter(({ startTime, stop }) => startTime > fake.backEnd.time && !stop)).toEqual([]);
});
