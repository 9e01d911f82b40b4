/*
 * Plays the same notes through the offline renderer and through the browser's own audio classes,
 * and expects both to be equally loud over time. The fake audio back end turns the notes into a
 * list of plays, which OfflineMixer renders here; the page renders the notes in an
 * OfflineAudioContext. Each side is then compared in blocks of a tenth of a second, after the
 * browser's delay has been cut off.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import type { WebAudioMixer } from "../imports/audio/engine/web/WebAudioMixer";
import type { WebAudioSampleLibrary } from "../imports/audio/engine/web/WebAudioSampleLibrary";
import { startFakeAudio } from "../imports/testing/startFakeAudio";
import { OfflineMixer } from "../tools/render/OfflineMixer";
import { readSounds } from "../tools/render/readSounds";
import { openSite } from "./openSite";
import { openSong } from "./openSong";
import type { Site } from "./openSite";

let site: Site;
beforeAll(async () => void (site = await openSite()));
afterAll(() => site.close());

/**
 * Volumes and pans differ and one channel is muted, so that all three settings take part in the
 * comparison. Both mixers get these same values.
 */
const levels = {
  guitar: { volume: 0.6, pan: -0.5, muted: false },
  bass: { volume: 0.5, pan: 0, muted: false },
  mandolin: { volume: 0.6, pan: 0.8, muted: false },
  feet: { volume: 1, pan: 0, muted: true },
};

/**
 * atTime and stopAt are seconds from the start of the mix. stopAt isn't part of what playSample
 * gets; it becomes a separate stop call.
 */
interface Note {
  id: string;
  atTime: number;
  volume: number;
  pitchShift?: number;
  stopAt?: number;
}

/** Two loud bars: strums over a bass, a damped chop, a note that is cut off, one bent up. */
const notes: Note[] = [
  ...["g3+++++ Z", "g+2++++ Z", "g++0+++ Z", "g+++0++ Z", "g++++0+ Z", "g+++++3 Z"].flatMap((id, string) =>
    [1, 2, 2.5].map((time) => ({ id, atTime: time + string * 0.008, volume: 1.4 })),
  ),
  { id: "bass-e3", atTime: 1, volume: 2, stopAt: 1.8 },
  { id: "bass-d0", atTime: 2, volume: 2 },
  { id: "m2+++ C", atTime: 1.5, volume: 2 },
  { id: "m+++5 Z", atTime: 3, volume: 1, pitchShift: 1 },
  { id: "stomp-01", atTime: 1, volume: 4 },
];
const seconds = 4;

/** How strong each tenth of a second is, in dB. */
function loudness(samples: readonly number[] | Float32Array, sampleRate: number): number[] {
  const block = sampleRate / 10;
  // The last block is left out: cutting the delay from the browser's samples makes them too short
  // to fill it. Four seconds give 39 blocks.
  return Array.from({ length: seconds * 10 - 1 }, (_, i) => {
    const part = Array.from(samples.slice(i * block, (i + 1) * block));
    // The mean square in dB. The added 1e-7 makes silence -70 instead of minus infinity, so two
    // silent blocks differ by 0 and not by NaN.
    return 10 * Math.log10(part.reduce((sum, x) => sum + x * x, 0) / block + 1e-7);
  });
}

test("the band is mixed alike in the browser and without one", async () => {
  const { sounds, sampleRate } = await readSounds();
  const fake = await startFakeAudio({ durationOf: (id) => sounds.get(id)!.length / sampleRate });
  // The same loop runs again in the page. Keep the two alike, fade included, or the mixes will
  // differ for that reason alone.
  for (const { stopAt, ...note } of notes) {
    const playback = fake.backEnd.sampleLibrary.playSample(note)!;
    if (stopAt) void playback.stop({ atTime: stopAt, fadeDuration: 0.05 });
  }
  const mixer = new OfflineMixer({ sounds, sampleRate, channels: new Map(Object.entries(levels)) });
  const offline = mixer.render(fake.plays, seconds);

  const page = await openSong(site, "Cripple Creek");
  const online = await page.evaluate(
    async ({ notes, levels, length, sampleRate }) => {
      // This function runs in the page and can't see the test's variables, so all it needs comes
      // in as arguments.
      const { AudioManager } = qmEngine;
      // The classes are taken from the running instances, then built anew around the offline
      // context, leaving the page's own mixer alone.
      const Mixer = AudioManager.mixer!.constructor as typeof WebAudioMixer;
      const Library = AudioManager.sampleLibrary.constructor as typeof WebAudioSampleLibrary;
      const context = new OfflineAudioContext(2, length, sampleRate);
      const mixer = new Mixer(context);
      mixer.createChannels(AudioManager.channelDefinitions);
      for (const [id, level] of Object.entries(levels)) Object.assign(mixer.channel(id)!, level);
      const library = new Library({ mixer });
      await library.prepare(AudioManager.sampleDefinitions);
      // The Set loads each sample once, though the strums use every string three times.
      await library.loadAudioIntoSamples([...new Set(notes.map(({ id }) => id))]);
      for (const { stopAt, ...note } of notes) {
        const playback = library.playSample(note)!;
        if (stopAt) void playback.stop({ atTime: stopAt, fadeDuration: 0.05 });
      }
      // Lets callbacks that are already queued run before rendering starts, as the stop calls
      // aren't awaited.
      await new Promise((resolve) => setTimeout(resolve));
      const mix = await context.startRendering();
      return [0, 1].map((side) => Array.from(mix.getChannelData(side)));
    },
    { notes, levels, length: seconds * sampleRate, sampleRate },
  );
  // The browser's compressor holds everything back by this much.
  const late = Math.round(0.006 * sampleRate);
  // At 44100 samples a second, the delay would be 265 samples, cut from the browser's side only.
  for (const [side, samples] of [offline.left, offline.right].entries()) {
    const expected = loudness(online[side]!.slice(late), sampleRate);
    const off = loudness(samples, sampleRate).map((level, i) => level - expected[i]!);
    // Taking the largest difference means that a single block off by 1 dB or more fails the test.
    expect(Math.max(...off.map(Math.abs))).toBeLessThan(1);
  }
  expect(site.complaints()).toEqual([]);
});
