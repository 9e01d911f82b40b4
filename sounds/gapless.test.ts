/*
 * Encodes three near-silent sounds, each with one click, to MP3, has Chromium decode them, and
 * compares their lengths and the place of the loudest sample with what went in.
 */
import { chromium } from "playwright-core";
import { expect, test } from "vitest";
import { sampleRate, seconds } from "./dsp";
import { encodeMP3 } from "./mp3";

test("a browser decodes each sound without a shift or an added end", async () => {
  // Lengths that end in the middle of a packet, at its end and right after it.
  const sounds = [5000, 1152 * 8, 1152 * 8 + 1].map((length) => {
    const click = new Float32Array(length);
    // The click fills samples 2205 to 2208, so its loudest are 2206 and 2207; the check below
    // accepts a peak from 2201 to 2209.
    click.set([0.5, 0.8, -0.8, -0.5], seconds(0.05));
    return click;
  });
  const files = await Promise.all(sounds.map(async (sound) => Array.from(await encodeMP3(sound))));
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? "/usr/bin/chromium",
    args: ["--no-sandbox"],
  });
  try {
    const page = await browser.newPage();
    // The function runs inside the page and cannot see this module's variables, so the bytes, as
    // plain arrays, and the rate are handed over.
    const decoded = await page.evaluate(
      ({ files, sampleRate }) =>
        Promise.all(
          files.map(async (file) => {
            // Decoding resamples to the context's rate; at any other rate, lengths and places
            // could not be compared.
            const context = new OfflineAudioContext(1, 1, sampleRate);
            const sound = await context.decodeAudioData(new Uint8Array(file).buffer);
            const samples = sound.getChannelData(0);
            const peak = samples.reduce(
              (best, x, i) => (Math.abs(x) > Math.abs(samples[best]!) ? i : best),
              0,
            );
            return { length: samples.length, peak };
          }),
        ),
      { files, sampleRate },
    );
    expect(decoded.map(({ length }) => length)).toEqual(sounds.map(({ length }) => length));
    for (const { peak } of decoded) expect(Math.abs(peak - seconds(0.05))).toBeLessThanOrEqual(4);
  } finally {
    await browser.close();
  }
});
