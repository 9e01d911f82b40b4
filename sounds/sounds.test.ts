/*
 * Measures the finished sounds after a trip through their packages and the decoder, so faults of
 * rendering, encoding and packing all show up here. Before the tests, one pass decodes every
 * defined sound into a shared map, which the tests then only read. Many rules go through one
 * helper that lists the sounds breaking them, so a failure names each sound with its value. The
 * last two tests let a band play charts on fake audio and mix its plays offline from the same map.
 */
import { readFileSync } from "node:fs";
import path from "node:path";
import { MPEGDecoder } from "mpg123-decoder";
import { beforeAll, expect, test } from "vitest";
import { AudioPackage } from "../imports/audio/samples/AudioPackage";
import { allSampleDefinitions } from "../imports/audio/samples/sampleDefinitions";
import { instrumentHeadroom } from "../imports/audio/AudioSystem";
import { masterCompressor } from "../imports/audio/engine/base/masterCompressor";
import { Band } from "../imports/band/Band";
import { seedRandom } from "../imports/lib/random";
import { UserPreferences } from "../imports/user/UserPreferences";
import type { SerializedBandSettings } from "../types/SerializedBandSettings";
import { executePlayerInstructions } from "../imports/playback/executePlayerInstructions";
import { buildSong } from "../imports/testing/buildSong";
import { startFakeAudio } from "../imports/testing/startFakeAudio";
import { OfflineMixer } from "../tools/render/OfflineMixer";
import type { ChannelLevels } from "../tools/render/OfflineMixer";
import { ensureSounds } from "./build";
import { brightnessOf } from "./evened";
import {
  attackOf,
  delayed,
  frequencyOf,
  loudnessOf,
  mixed,
  peakOf,
  sampleRate,
  scaled,
  gainOf,
  seconds,
} from "./dsp";

/** Every sound as the band gets it: out of its package, decoded. */
const sounds = new Map<string, Float32Array>();

// The packages have to be built before they are read. Each is opened once and kept, as many sounds
// share it, and one decoder serves them all.
beforeAll(async () => {
  await ensureSounds();
  const decoder = new MPEGDecoder();
  await decoder.ready;
  const packages = new Map<string, AudioPackage>();
  for (const { id, packageId } of allSampleDefinitions) {
    let found = packages.get(packageId);
    if (!found) {
      const file = readFileSync(path.join(import.meta.dirname, "packages", `${packageId}_mp3.audiopkg`));
      // A Buffer may be a view into a larger ArrayBuffer, so exactly its own bytes are cut out.
      const buffer = file.buffer.slice(file.byteOffset, file.byteOffset + file.byteLength);
      packages.set(packageId, (found = new AudioPackage(buffer as ArrayBuffer, "mp3")));
    }
    const { channelData } = decoder.decode(new Uint8Array(found.getFileBuffer(id)));
    sounds.set(id, channelData[0]!);
    // Five decimals allow 0.000005 seconds, less than a quarter of one sample at 44,100 a second,
    // so even one sample too many or too few fails.
    expect(channelData[0]!.length / sampleRate, id).toBeCloseTo(found.getDuration(id), 5);
    // Clears the decoder's state, so that the end of one file can't run into the next.
    await decoder.reset();
  }
  decoder.free();
}, 120_000);

/** What breaks the rule, with its measure. */
function offenders(
  measure: (id: string, sound: Float32Array) => number | undefined,
  isFine: (value: number) => boolean,
) {
  // An undefined measure leaves a sound out of the rule. NaN passes none of the comparisons used
  // below, so a measure that failed is listed as well.
  return [...sounds].flatMap(([id, sound]) => {
    const value = measure(id, sound);
    return value === undefined || isFine(value) ? [] : [`${id}: ${value.toFixed(2)}`];
  });
}

/**
 * For ratios of amplitudes: 0.5 gives about -6, and 0 gives -Infinity, which passes every "quieter
 * than" rule.
 */
const db = (ratio: number) => 20 * Math.log10(ratio);

test("every attack is where the band expects it", () => {
  // A preroll of 0 is kept as it is; only a missing one becomes 0.05 seconds.
  const preroll = new Map(
    allSampleDefinitions.map((definition) => [definition.id, definition.preroll ?? 0.05]),
  );
  // In milliseconds, negative when the attack comes too early.
  const late = (id: string, sound: Float32Array) =>
    id === "count-primer" ? undefined : (attackOf(sound) / sampleRate - preroll.get(id)!) * 1000;
  expect(offenders(late, (ms) => Math.abs(ms) <= 3)).toEqual([]);
});

/**
 * MIDI keys of the open strings from the lowest up, in the order of the places in a pattern.
 */
const guitarOpen = [40, 45, 50, 55, 59, 64];
const mandolinOpen = [55, 62, 69, 76];
const bassOpen: Record<string, number> = { g: 43, d: 38, a: 33, e: 28 };

/**
 * The MIDI key a sound should have, or undefined for sounds without a checked pitch. The place of
 * the one mark that isn't a plus names the string, and the mark is the fret in hexadecimal:
 * "g+2++++ Z" is place 1, so 45 + 2 = 47. A D lies two keys below the open string.
 */
function keyOf(id: string): number | undefined {
  const bass = /^bass-([gdae])(\d)$/.exec(id);
  if (bass) return bassOpen[bass[1]!]! + Number(bass[2]);
  if (id === "bass-drop-d") return 26;
  const [, instrument, pattern, kind] = /^([gm])([0-9a-fD+]+) (S|Z\^*)$/.exec(id) ?? [];
  if (!pattern || !kind) return undefined;
  const place = [...pattern].findIndex((mark) => mark !== "+");
  const fret = pattern[place] === "D" ? -2 : parseInt(pattern[place]!, 16);
  return (instrument === "g" ? guitarOpen : mandolinOpen)[place]! + fret;
}

/** By how many cents a note's lowest tones are off, by how their phases move; strong tones count more. */
function centsBetween(sound: Float32Array, frequency: number, from: number, to: number, tones: number) {
  // Both windows are equally long and start 200 samples apart. A tone's phase is compared between
  // them, which is far finer than looking for a peak in a spectrum of this length.
  const [start, length, hop] = [seconds(from), seconds(to - from), 200];
  // Fades the window in and out, so that neighbouring tones leak less into the one being measured.
  const hann = new Float32Array(length).map((_, i) => Math.sin((Math.PI * i) / length) ** 2);
  let [cents, weight] = [0, 0];
  for (let tone = 1; tone <= tones; tone++) {
    // How far the phase of a perfectly tuned tone turns from one sample to the next.
    const turn = (2 * Math.PI * frequency * tone) / sampleRate;
    const [before, after] = [start, start + hop].map((at) => {
      let [re, im] = [0, 0];
      hann.forEach((window, i) => {
        re += window * sound[at + i]! * Math.cos(turn * i);
        im -= window * sound[at + i]! * Math.sin(turn * i);
      });
      return { phase: Math.atan2(im, re), strength: Math.hypot(re, im) };
    }) as [{ phase: number; strength: number }, { phase: number; strength: number }];
    // What the phase moved beyond the expected turn, brought back to within half a turn. For 441
    // Hz the expected turn is 4π; a tone of 442 Hz moves about 0.0285 further, a part of 0.00227,
    // which makes 3.9 cents. Errors above some 110 Hz would wrap around and be misread.
    const moved = after.phase - before.phase - turn * hop;
    const rest = moved - 2 * Math.PI * Math.round(moved / (2 * Math.PI));
    cents += before.strength * 1200 * Math.log2(1 + rest / (turn * hop));
    weight += before.strength;
  }
  // Silence has no weight and gives NaN, which the caller lists as an offender.
  return cents / weight;
}

test("every note is in tune, a bass from its stroke on", () => {
  // Takes the stretch of time, the number of tones and the ids first, and returns a measure for
  // the list of offenders.
  const cents =
    (from: number, to: number, tones: number, ids: RegExp) => (id: string, sound: Float32Array) => {
      const key = ids.test(id) ? keyOf(id) : undefined;
      return key === undefined ? undefined : centsBetween(sound, frequencyOf(key), from, to, tones);
    };
  // The pattern lets every id through, so this includes the bass once it has settled; the check
  // after it looks at the bass alone, earlier and less strictly.
  expect(offenders(cents(0.3, 0.8, 4, /./), (off) => Math.abs(off) <= 3)).toEqual([]);
  // Its lowest tone is most of what is heard of it.
  expect(offenders(cents(0.1, 0.4, 1, /^bass/), (off) => Math.abs(off) <= 7)).toEqual([]);
});

test("neighbours are equally loud, and takes differ in sound but not in kind", () => {
  const kinds = new Map<string, number[]>();
  for (const [id, sound] of sounds) {
    // Sounds are compared within their kind: "g+++++0 Z^" goes to "gZ^", and all bass notes with a
    // key share one group. Kind F and whatever fits neither pattern are left out.
    const kind = id.startsWith("bass") ? keyOf(id) && "bass" : /^[gm][0-9a-fD+]+ (\w\^*)$/.exec(id)?.[1];
    if (!kind || kind === "F") continue;
    const levels = kinds.get(id[0] + kind) ?? [];
    kinds.set(id[0] + kind, [...levels, db(loudnessOf(sound))]);
  }
  for (const [kind, levels] of kinds)
    expect(Math.max(...levels) - Math.min(...levels), kind).toBeLessThanOrEqual(1.5);
  for (const string of ["g+++++0", "g++0+++", "g+2++++"]) {
    const takes = ["Z^", "Z", "Z^^"].map((kind) => sounds.get(`${string} ${kind}`)!);
    // The order of the list above matters: one caret is the softer take, none the usual, two the
    // harder.
    const [softer, usual, harder] = takes.map((take) => [brightnessOf(take), loudnessOf(take)] as const);
    for (const aspect of [0, 1] as const) {
      // A step of 1.04 in loudness is about 0.34 dB, so takes can differ audibly and still meet
      // the 1.5 dB allowed within each kind.
      expect(usual![aspect] / softer![aspect], string).toBeGreaterThan(1.04);
      expect(harder![aspect] / usual![aspect], string).toBeGreaterThan(1.04);
    }
  }
});

test("from fret to fret a string keeps its tone and rings as long", () => {
  // The effective level of 0.2 seconds, counted from the attack at 0.05 seconds.
  const ringAt = (sound: Float32Array, from: number) => {
    const part = sound.subarray(seconds(0.05 + from), seconds(0.25 + from));
    return db(Math.sqrt(part.reduce((sum, sample) => sum + sample * sample, 0) / part.length));
  };
  const strings = new Map<string, { id: string; ring: number; tone: number }[]>();
  for (const [id, sound] of sounds) {
    // Cuts the fret out of the id, so that "g++3+++ Z" and its neighbours share the key "g++.+++
    // Z". Takes with carets and the lowered D don't match.
    const [, before, after] = /^(g\+*)[0-9a-f](\+* [SZ])$/.exec(id) ?? [];
    if (!before) continue;
    const string = `${before}.${after}`;
    const frets = strings.get(string) ?? [];
    // How many dB the note loses in one second; comparing this instead of the level keeps loudness
    // out of it.
    const ring = ringAt(sound, 1) - ringAt(sound, 0);
    strings.set(string, [...frets, { id, ring, tone: brightnessOf(sound) }]);
  }
  // Six strings in two kinds. Without this check, a pattern that matched nothing would let the
  // test pass.
  expect(strings.size).toBe(12);
  const jumps = [...strings.values()].flatMap((frets) =>
    frets.slice(1).flatMap(({ id, ring, tone }, i) => {
      // The list being walked starts at the second fret, so the same index in the full list is the
      // fret before. This relies on the definitions naming the frets in order. A tone may change
      // by 0.4 octaves, a factor of about 1.32.
      const last = frets[i]!;
      const isJump = Math.abs(ring - last.ring) > 4 || Math.abs(Math.log2(tone / last.tone)) > 0.4;
      return isJump ? [id] : [];
    }),
  );
  expect(jumps).toEqual([]);
});

test("nothing clips, clicks at its ends or hums; strings ring and noises are short", () => {
  expect(
    offenders(
      (_id, sound) => peakOf(sound),
      (peak) => peak < 0.9,
    ),
  ).toEqual([]);
  // The last 20 samples, about half a millisecond, measured against the sound's own peak.
  const end = (_id: string, sound: Float32Array) => db(peakOf(sound.subarray(-20)) / peakOf(sound));
  expect(offenders(end, (level) => level < -40)).toEqual([]);
  // Sounds without a preroll begin with their attack, so a quiet start is asked only of the
  // others.
  const leadIns = new Set(allSampleDefinitions.flatMap(({ id, preroll }) => (preroll === 0 ? [] : [id])));
  const start = (id: string, sound: Float32Array) =>
    leadIns.has(id) && id !== "count-primer" ? db(peakOf(sound.subarray(0, 20)) / peakOf(sound)) : undefined;
  expect(offenders(start, (level) => level < -45)).toEqual([]);
  // The mean of all samples; a sound that swings evenly around zero comes close to 0.
  const offset = (_id: string, sound: Float32Array) =>
    Math.abs(sound.reduce((sum, sample) => sum + sample, 0) / sound.length);
  expect(offenders(offset, (value) => value < 0.001)).toEqual([]);
  // At least two pluses must follow the fret, which leaves out the two highest strings. The others
  // must still be heard two seconds after the attack.
  const ringing = (id: string, sound: Float32Array) =>
    /^g(\+*)[0-9a-fD]\+\++ [SZ]/.test(id)
      ? db(peakOf(sound.subarray(seconds(2.05), seconds(2.15))) / peakOf(sound))
      : undefined;
  expect(offenders(ringing, (level) => level > -40)).toEqual([]);
  const length = (id: string, sound: Float32Array) =>
    / [CLF]$|^mF|toe|flam|stomp|ghost/.test(id) ? sound.length / sampleRate : undefined;
  expect(offenders(length, (time) => time <= 0.4)).toEqual([]);
});

test("a pitch is darker on a lower string, and a full strum does not clip", () => {
  // Compares the strength of the steps between samples with that of the samples themselves. Fast
  // waves take larger steps, so more high tones give a larger value, whatever the volume.
  const brightness = (id: string) => {
    const sound = sounds.get(id)!.subarray(seconds(0.05), seconds(0.4));
    const change = sound.map((sample, i) => sample - (sound[i - 1] ?? 0));
    return Math.sqrt(change.reduce((sum, x) => sum + x * x, 0) / sound.reduce((sum, x) => sum + x * x, 0));
  };
  // Each pair is the same pitch on two strings, such as 64 and 59 + 5, so only the string can make
  // the difference.
  for (const [open, fretted] of [
    ["g+++++0 Z", "g++++5+ Z"],
    ["g++++0+ Z", "g+++4++ Z"],
    ["g+++0++ Z", "g++5+++ Z"],
  ] as const)
    expect(brightness(fretted), fretted).toBeLessThan(brightness(open));

  for (const [shape, levels] of [
    ["320033", [-1, 0, 0, 0, 0, 0]],
    ["022100", [0, 0, 0, 0, 0, 0]],
    ["133211", [0, 0, 0, 0, 0, 0]],
  ] as const)
    for (const take of ["Z", "Z^", "Z^^"])
      for (const isDown of [true, false]) {
        // Each digit is the fret of one string from the lowest up: the first 3 of "320033" becomes
        // "g3+++++ ".
        const strings = [...shape].map((fret, place) => {
          const id = `g${"+".repeat(place)}${fret}${"+".repeat(5 - place)} `;
          // A downstroke meets the lowest string first, an upstroke the highest. The second string
          // follows after 6 ms and each further one after 3 more, which puts the last at 18 ms.
          const order = isDown ? place : 5 - place;
          const offset = order === 0 ? 0 : 0.003 * (order + 1);
          // Where a string lacks the softer or harder take, the usual one stands in.
          const sound = sounds.get(id + take) ?? sounds.get(id + "Z")!;
          return delayed(scaled(sound, gainOf(levels[place]! - 0.5)), seconds(offset));
        });
        expect(peakOf(mixed(...strings)), `${shape} ${take}`).toBeLessThan(0.9);
      }
});

test("the decoded sounds fit into the memory of a page", () => {
  // Decoded samples take four bytes each, so 200 MiB hold just under 20 minutes of sound.
  const bytes = [...sounds.values()].reduce((sum, { length }) => sum + length * 4, 0);
  expect(bytes / 2 ** 20).toBeLessThan(200);
});

/** Lets the band play a chart, a tick every quarter of a second from the first second on. */
async function performance(chart: string, settings: SerializedBandSettings) {
  // A fixed seed makes the band's random choices the same on each run, so the limits below are
  // tested against one performance.
  seedRandom(5);
  const fake = await startFakeAudio({ durationOf: (id) => sounds.get(id)!.length / sampleRate });
  const { band, linearized } = buildSong(chart, { services: { createBand: (song) => new Band(song) } });
  band.loadSettings(settings);
  band.generatePlans();
  let time = 1;
  for (const { playerInstructions } of linearized.measures.flatMap(({ beats }) => beats)) {
    // The instructions of a beat are given first, then the fake clock moves on by the same beat,
    // so both stay in step.
    for (const list of Object.values(playerInstructions)) executePlayerInstructions(list, time, beat);
    await fake.advance(beat);
    time += beat;
  }
  // Playing is done once; the returned function can mix the recorded plays as often as needed with
  // other channel levels.
  return (channels: ReadonlyMap<string, ChannelLevels>) =>
    new OfflineMixer({ sounds, sampleRate, channels }).render(fake.plays, time);
}
const beat = 0.25;

test("bass, guitar and mandolin strike with the click", async () => {
  // The click must be switched on before the band plays. These preferences are shared by the whole
  // module, so they are taken away again after the performance.
  const preferences: Record<string, unknown> = { clickFeaturePreview: true, clickEnabled: true };
  UserPreferences.keepIn({
    get: (key) => preferences[key] ?? (key === "clickFreqStd" ? "1" : undefined),
    set() {},
  });
  // Single strokes with silence around them.
  const silence = "G:rest ".repeat(7);
  const mix = await performance(`G:diamond ${silence}`.repeat(4), { g_e: true, b_e: true, m_e: true });
  UserPreferences.keepIn(undefined);
  const players = ["click", "bass", "guitar", "mandolin"];
  const late: Record<string, number[]> = {}; // in milliseconds, by bar
  for (const player of players) {
    // All but one player are muted, so the attack found belongs to that one.
    const alone = mix(
      new Map(players.map((name) => [name, { volume: 0.1, pan: 0, muted: name !== player }])),
    );
    late[player] = [0, 1, 2, 3].map((bar) => {
      // A stroke comes every 16 beats, or 4 seconds. Listening starts 0.1 seconds sooner, at 8.9
      // for the third, so that an early stroke is caught too; the 0.1 is taken off again below,
      // and the result is rounded to tenths of a millisecond.
      const from = 1 + bar * 16 * beat - 0.1;
      const stroke = alone.left.slice(seconds(from), seconds(from + 0.6));
      return Math.round((attackOf(stroke) / sampleRate - 0.1) * 10000) / 10;
    });
  }
  for (const player of players)
    for (const time of late[player]!) expect(Math.abs(time), player).toBeLessThan(5);
});

test("in the band nobody drowns the others, and the compressor has little to do", async () => {
  const chart = "G C | D7 G | Em C | G D | G . | C . | D . | G .";
  const mix = await performance(chart, { g_e: true, b_e: true, m_e: true, f_e: true });

  // So faint that the compressor leaves it alone.
  const faintly = 0.01;
  const volume = instrumentHeadroom * faintly;
  // The loudest sample of the named instruments together, in dB. Dividing by the faint factor
  // restores the real level: a peak of 0.002 counts as 0.2, about -14 dB.
  const peakAlone = (names: readonly string[]) => {
    const channels = new Map(
      instruments.map((name) => [name, { volume, pan: 0, muted: !names.includes(name) }]),
    );
    const { left, right } = mix(channels);
    return db(Math.max(peakOf(left), peakOf(right)) / faintly);
  };
  const instruments = ["guitar", "bass", "mandolin", "feet"];
  const peaks = instruments.map((name) => peakAlone([name]));
  expect(Math.max(...peaks) - Math.min(...peaks), peaks.join()).toBeLessThan(6);
  expect(peakAlone(instruments)).toBeLessThan(masterCompressor.threshold);
});
