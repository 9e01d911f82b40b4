import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { nonreactive } from "../../platform/reactive";
import type { SerializedMedley } from "../../types/SerializedMedley";
import type { SerializedSong } from "../../types/SerializedSong";
import { AudioManager } from "../audio/engine/AudioManager";
import type { MedleySongPrefs } from "../chart/ChartServices";
import { Song } from "../chart/Song";
import { randomFrom } from "../lib/random";
import { chartFromText } from "../testing/chartFromText";
import { fakeClock } from "../testing/fakeClock";
import type { FakeAudio } from "../testing/startFakeAudio";
import { startFakePlayback } from "../testing/startFakePlayback";
import { UserPreferences } from "../user/UserPreferences";
import { provideCompanions } from "./Companions";
import { Conductor } from "./Conductor";
import { Crnt } from "./Crnt";

/** More with ACTIONS=5000, another course with SEED=2. */
const actions = Number(process.env.ACTIONS ?? 250);
const random = randomFrom(Number(process.env.SEED ?? 1));
/**
 * Both ends are included: from 0 to 3, a draw of 0.99 gives floor(3.96), which is 3.
 */
const whole = (from: number, to: number) => from + Math.floor(random() * (to - from + 1));
/**
 * The list must not be empty. For an empty one the index is 0 and the result undefined, whatever
 * the type says.
 */
const pick = <T>(list: readonly T[]) => list[whole(0, list.length - 1)]!;

const charts = [
  "G",
  "G C || D G C D Em G || x2",
  "C . F . | [1] C G7 . . | [2] G7 . C . || x2 i Am G:half F E7:stop || o",
  "(G D7) . 3/4 C . . | 4/4 D:rest . (C . G/B) Am || x3 sl Em || sf",
];
/**
 * The chart text is also the id, so a medley that draws the same chart twice holds two songs with
 * one id. The tempo is drawn anew for each record.
 */
const record = (chart: string) =>
  ({
    ...{ _id: chart, name: chart, key: "G", timeSignature: "4/4", tpm: whole(120, 400) },
    sections: chartFromText(chart),
  }) as unknown as SerializedSong;

let fake: FakeAudio;

beforeEach(async () => {
  vi.spyOn(console, "info").mockImplementation(() => {});
  // Two preferences read as true and the rest as unset. Writes are dropped, so no action can
  // change what a later one reads.
  UserPreferences.keepIn({
    get: (key) => (key === "asReset" || key === "amReset" ? true : undefined),
    set() {},
  });
  provideCompanions({
    createMedley(_, songs) {
      const loaded = songs.map((songData, index) => {
        const song = new Song({ songData });
        song.setIndex(index);
        const prefs: Partial<MedleySongPrefs> = {
          ...{ reps: () => 1, bpmX: () => 1, key: () => undefined },
          ...{ skippingIntros: () => true, skippingOutros: () => true },
        };
        // The medley's preferences inherit from the song's own, so whatever is not overridden here
        // still comes from the song.
        return Object.assign(song, { medleyPrefs: Object.assign(Object.create(song.prefs), prefs) });
      });
      const names = { name: () => "Medley", userFirst: () => "Ann", userLast: () => undefined };
      return { id: () => "medley", setId() {}, ...names, bpm: () => 200, songs: () => loaded };
    },
  });
  fake = await startFakePlayback(fakeClock());
  // An engine that takes its time, and that nothing but the conductor can call off.
  AudioManager.mode = "native";
  const { backEnd } = fake;
  // The original is bound before the property is replaced. Otherwise the slow start would call
  // itself.
  const startEngine = backEnd.startEngine.bind(backEnd);
  backEnd.startEngine = async () => {
    // The random delay lets further actions arrive while a start is still pending.
    await new Promise((resolve) => setTimeout(resolve, pick([0, 100, 600])));
    await startEngine();
  };
});
afterEach(() => {
  Crnt.unloadMusic();
  provideCompanions({ createMedley: undefined });
  UserPreferences.keepIn(undefined);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const song = () => nonreactive(() => Crnt.song());
/**
 * Needs loaded music whose sections have cells. The indexes are drawn within their lists, so the
 * position exists at the moment of the call.
 */
const somewhere = () => {
  const index = whole(0, Crnt.songs().length - 1);
  const section = pick([...Crnt.songs()[index]!.sections]);
  const cell = whole(0, section.cells.length - 1);
  return { song: index, section: section.index, rep: 0, cell, beat: 0 };
};

/**
 * Promises are discarded, not awaited, so that actions can overlap. Those that need a song do
 * nothing when none is loaded.
 */
const deeds: Record<string, () => void> = {
  play: () => void Conductor.play({ skipCountIn: random() < 0.7 }),
  playAgain: () => void Conductor.play({ skipCountIn: true }),
  jump: () => void Conductor.playFrom(somewhere(), { skipCountIn: random() < 0.7 }),
  pause: () => Conductor.pause(),
  stop: () => Conductor.stop(),
  restart: () => Conductor.goToBeginningOfSectionOrSong(),
  tempo: () => song()?.prefs.setTpm(whole(60, 500)),
  key: () => song()?.prefs.setKey(pick(["A", "Bb", "C", "F#"])),
  loop: () => {
    const cells = song()?.sections.flatMap((section) => [...section.cells]);
    // Start and end are drawn independently, so the end can come before the start or be the same
    // cell.
    if (cells) song()!.loop.setCells({ start: pick(cells), end: pick(cells) });
  },
  noLoop: () => song()?.loop.reset(),
  finish: () => song()?.prefs.autoFinish.toggle(),
  speedup: () => song()?.prefs.autoSpeedup.toggle(),
  modulate: () => song()?.prefs.autoModulate.toggle(),
  round: () => Conductor.setRoundExplicitly(whole(0, 3)),
  footOut: () => Conductor.setFootOut(random() < 0.5),
  song: () => void Crnt.loadSong({ song: record(pick(charts)) }),
  medley: () =>
    Crnt.loadMedley({ medley: {} as SerializedMedley, songs: [record(pick(charts)), record(pick(charts))] }),
};

test("whatever a restless player does, one band plays or none, and the display knows", async () => {
  let beats: { at: number; duration: number }[] = [];
  // Bound before the spy takes its place, so that the real tick still runs.
  const onTick = Conductor.onTick.bind(Conductor);
  vi.spyOn(Conductor, "onTick").mockImplementation((event) => {
    const at = event.deadline;
    // The duration is asked for after the tick has been handled, and is later compared with the
    // distance to the next beat.
    onTick(event);
    beats.push({ at, duration: Conductor.beatDuration() });
  });
  Crnt.loadSong({ song: record(charts[1]!) });
  await fake.advance(0.4);
  const done: string[] = [];
  const after = () => `after ${done.slice(-8).join(", ")}`;

  for (let action = 0; action < actions; action++) {
    const name = pick(Object.keys(deeds));
    done.push(name);
    deeds[name]!();
    // A step of 0 puts two actions at the same moment.
    await fake.advance(pick([0, 0.05, 0.3, 1, 4]));
    if (random() < 0.6) continue;

    // Left alone for a while, it is either in time or silent.
    await fake.advance(1);
    // Only beats after the settling time count, since the last action may rightly have disturbed
    // the earlier ones.
    beats = [];
    await fake.advance(2);
    const playing = nonreactive(() => Conductor.playing());
    // Beats at 10 and 10.5 with a duration of 0.5 leave a gap of 0. With fewer than two beats
    // there is no gap, and the maximum below is 0.
    const gaps = beats.slice(1).map(({ at }, i) => at - beats[i]!.at - beats[i]!.duration);
    expect(Math.max(0, ...gaps.map(Math.abs)), after()).toBeLessThan(0.001);
    // When it is not playing, both sides are false and this passes. When it is, there must have
    // been a beat and the engine must be running.
    expect(playing, after()).toBe(playing && beats.length > 0 && fake.backEnd.running);
    if (playing) continue;
    beats = [];
    await fake.advance(1);
    expect(beats, after()).toEqual([]);
  }

  Conductor.stop();
  beats = [];
  // Long enough for a late start or a leftover sound to show itself after the stop.
  await fake.advance(8);
  expect([beats, nonreactive(() => Conductor.playing())], after()).toEqual([[], false]);
  expect(AudioManager.mixer!.allPlaybacks()).toEqual([]);
});
