/*
 * Runs instructions against a fake audio back end and checks the recorded plays: start times,
 * volumes and stops. Every test gets a fresh fake and the same random seed, which keeps the random
 * omission of strokes repeatable.
 */
import { beforeEach, expect, test } from "vitest";
import type { PlayerInstruction } from "../../types/PlayerInstruction";
import { seedRandom } from "../lib/random";
import { startFakeAudio } from "../testing/startFakeAudio";
import type { FakeAudio } from "../testing/startFakeAudio";
import { executePlayerInstructions } from "./executePlayerInstructions";

let fake: FakeAudio;
beforeEach(async () => {
  seedRandom(7);
  fake = await startFakeAudio();
});

const play = (sample: string, more: Partial<PlayerInstruction> = {}): PlayerInstruction => ({
  type: "play",
  channel: sample.startsWith("m") ? "mandolin" : "guitar",
  sample,
  ...more,
});
const mute = (more: Partial<PlayerInstruction> = {}): PlayerInstruction => ({
  type: "mute",
  channel: "guitar",
  ...more,
});

/**
 * The fake's start times lie this many seconds before the moment asked for, so the tests add it
 * back.
 */
const preroll = 0.05;
const stops = () => fake.plays.map(({ sampleId, stop }) => [sampleId, stop?.at]);

test("notes fall where the beat and their offsets put them, softer the later", () => {
  executePlayerInstructions(
    [
      play("g+++++3 Z", { beatOffset: 0.5, offset: 0.01 }),
      play("g++++1+ Z", { db: -6, beatOffset: 4, attentuateBasedOnBeatOffset: true }),
      play("g+++0++ Z", { beatOffset: -0.04, attentuateBasedOnBeatOffset: true }),
      { type: "play", channel: "tuba", sample: "toeL-01" },
    ],
    10,
    0.25,
  );
  // The times are 10 + 0.25 × 0.5 + 0.01, 10 + 0.25 × 4 and 10 − 0.25 × 0.04. The tuba has no
  // channel in the fake, so its instruction leaves no fourth play.
  expect(fake.plays.map(({ startTime }) => startTime + preroll)).toEqual([10.135, 11, 9.99]);
  const levels = fake.plays.map(({ volume }) => 20 * Math.log10(volume));
  // One second after the beat a sound is 10 × (1 − 1/2) = 5 dB softer, which takes −6 to −11. A
  // note ahead of the beat is not made louder.
  expect(levels.map((level) => Math.round(level * 100) / 100)).toEqual([0, -11, 0]);
});

test("near its limit a stroke is left out now and then, beyond it always", () => {
  const playedOf = (omitAboveTpm: number) => {
    const before = fake.plays.length;
    for (let i = 0; i < 400; i++)
      executePlayerInstructions([play("g+++++3 Z", { omitAboveTpm })], 10, 60 / 300);
    return fake.plays.length - before;
  };
  // At 300 ticks a minute the random shift gives 280 to 320. A limit of 279 is always exceeded,
  // 290 is kept to in about a quarter of the cases, and 321 is never exceeded. Zero means no
  // limit.
  expect(playedOf(279)).toBe(0);
  expect(playedOf(290) / 400).toBeCloseTo(0.25, 1);
  expect([playedOf(321), playedOf(0)]).toEqual([400, 400]);
});

test("a string sounds one note of a kind at a time, unless the earlier is much louder", () => {
  const again = (db: number) => {
    const first = fake.plays.length;
    // The two ids differ only in the take, which is ignored when sounds are compared.
    executePlayerInstructions([play("g+++++3 Z^")], 10, 0.25);
    executePlayerInstructions([play("g+++++3 Z", { db, beatOffset: 0.2 })], 11, 0.25);
    const { stop } = fake.plays[first]!;
    // So that the next pair meets nothing of this one.
    for (const playback of fake.backEnd.mixer.allPlaybacks()) playback.destroy();
    return stop;
  };
  // After 1.05 s the first has fallen by 5.2 dB.
  expect(again(-11)).toEqual({ at: 11.05, fadeDuration: 0.05 });
  // The earlier note stands at about −5.2 dB and is stopped only if that is below the new level
  // plus 6. For −11 the bound is −5, so it stops; for −11.5 it is −5.5, so it rings on.
  expect(again(-11.5)).toBeUndefined();
});

test("mutes spare the strings that the next chord keeps", () => {
  const notes = ["g++0+++ Z", "g+2++++ Z", "g+++DDD F"].map((sample) => play(sample));
  executePlayerInstructions(notes, 10, 0.25);
  // Only the first note matches the pattern at every string it sounds. The second has a 2 where
  // the pattern has a plus sign, and the third sounds three strings that the pattern doesn't name.
  executePlayerInstructions([mute({ allowedStrings: "++0+++", fadeDuration: 0.2 })], 11, 0.25);
  expect(stops()).toEqual([
    ["g++0+++ Z", undefined],
    ["g+2++++ Z", 11],
    ["g+++DDD F", 11],
  ]);
  executePlayerInstructions([mute({ sample: "g+2++++ Z" })], 10.5, 0.25);
  // A mute without sample or pattern reaches every note, but only the one still without a stop
  // takes the 12.
  executePlayerInstructions([mute()], 12, 0.25);
  // An earlier stop replaces a later one, never the other way round.
  expect(stops().map(([, at]) => at)).toEqual([12, 10.5, 11]);
});

test("high frets of the mandolin are strings too", () => {
  const note = play("m+++d Z");
  const muteMandolin = (allowedStrings: string) =>
    mute({ channel: "mandolin", allowedStrings, beatOffset: 1 });
  executePlayerInstructions([note, muteMandolin("+++d")], 10, 0.25);
  expect(stops()).toEqual([["m+++d Z", undefined]]);
  // No fret equals a dash, so this pattern spares nothing and the note stops one beat on, at
  // 10.25.
  executePlayerInstructions([muteMandolin("----")], 10, 0.25);
  expect(stops()).toEqual([["m+++d Z", 10.25]]);
});
