/*
 * Checks the order in which the pool hands files to its workers and what it makes of their
 * results. Fake workers write to a shared log and take their outcome from the file's two bytes, so
 * one run covers good, empty, failing and oddly sampled files.
 */
import { expect, test } from "vitest";
import { DecoderPool } from "./DecoderPool";

/** A file is its length and its sample rate; the results tell which worker had it. */
function makePool() {
  const log: string[] = [];
  let workers = 0;
  const pool = new DecoderPool(() => {
    const name = `worker ${++workers}`;
    return {
      ready: Promise.resolve(),
      async decode(bytes) {
        log.push(`${name} begins`);
        await new Promise((resolve) => setTimeout(resolve, 1));
        // The rate is given in kilohertz because a byte holds no more than 255.
        const [samplesDecoded, kilohertz] = bytes as unknown as [number, number];
        if (samplesDecoded === 99) throw new Error("broken worker");
        // The first channel is all ones and the second all zeros, which shows later which of them
        // was copied.
        return {
          channelData: [new Float32Array(samplesDecoded).fill(1), new Float32Array(samplesDecoded)],
          samplesDecoded,
          sampleRate: kilohertz * 1000,
        };
      },
      async reset() {
        log.push(`${name} ends`);
      },
    };
  }, 2);
  const context = {
    createBuffer: (channels: number, length: number, sampleRate: number) => ({
      channels,
      length,
      sampleRate,
      // Keeps the first sample alone, enough to tell the channels apart; an empty file never gets
      // this far.
      copyToChannel(samples: Float32Array) {
        this.first = samples[0];
      },
      first: undefined as number | undefined,
    }),
  } as unknown as BaseAudioContext;
  const decode = (length: number, kilohertz: number) =>
    pool.decode(context, new Uint8Array([length, kilohertz]).buffer);
  return { decode, log };
}

test("one file at a time, the workers taking turns, a bad one holding up none", async () => {
  const { decode, log } = makePool();
  // All four are asked for at once, so the order in the log is the pool's doing.
  const results = await Promise.allSettled([decode(5, 48), decode(0, 44), decode(99, 44), decode(7, 32)]);
  // Each worker is reset before the next file begins, also after the empty file and the one that
  // throws.
  expect(log).toEqual(
    ["worker 1", "worker 2", "worker 1", "worker 2"].flatMap((name) => [`${name} begins`, `${name} ends`]),
  );
  expect(
    results.map((result) => (result.status === "rejected" ? result.reason.message : result.value)),
  ).toEqual([
    // The first channel alone; a rate that can't be right counts as the usual one.
    expect.objectContaining({ channels: 1, length: 5, sampleRate: 48000, first: 1 }),
    expect.stringContaining("decoder library failed"),
    "broken worker",
    expect.objectContaining({ length: 7, sampleRate: 44100 }),
  ]);
});
