/*
 * Renders a two-chord song and checks it by ear, as it were: note onsets found in the left channel
 * must lie on the tick grid, the length must fit, and the WAV header must agree with the file's
 * size.
 */
import { expect, test } from "vitest";
import { findOnsets } from "../../e2e/onsets";
import { chartFromText } from "../../imports/testing/chartFromText";
import type { SerializedSong } from "../../types/SerializedSong";
import { renderSong } from "./renderSong";
import { wavFile } from "./wavFile";

test("a short song as a file: counted in and in time", async () => {
  const tick = 0.25;
  const song = {
    name: "Test",
    key: "G",
    timeSignature: "4/4",
    tpm: 60 / tick,
    sections: chartFromText("G C"),
  };
  const sound = await renderSong(song as unknown as SerializedSong, { rounds: 2 });
  const { left, sampleRate } = sound;

  const onsets = findOnsets({ samples: left, sampleRate, kilobits: 0 });
  // Counted from the first onset: one 0.51 s later is tick 2.04, which is 0.01 s off the grid and
  // passes.
  const ticks = onsets.map((time) => (time - onsets[0]!) / tick);
  expect(ticks.length).toBeGreaterThan(2);
  // Voice and strum don't begin equally sharply.
  expect(Math.max(...ticks.map((time) => Math.abs(time - Math.round(time)) * tick))).toBeLessThan(0.02);
  // Ticks, ticks and seconds: (8 + 8) * 0.25 + 3 makes 7 s after the first onset.
  const [countIn, rounds, ring] = [8, 2 * 4, 3];
  expect(left.length / sampleRate - onsets[0]! - (countIn + rounds) * tick - ring).toBeLessThan(0.6);

  const file = wavFile(sound);
  expect([file.toString("latin1", 0, 4), file.readUInt32LE(4)]).toEqual(["RIFF", file.length - 8]);
}, 60_000);
