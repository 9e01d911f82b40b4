/*
 * Turns an MP3 file into samples and finds the moments at which sounds begin in them. `findOnsets`
 * takes what `decodeRecording` returns, looks for loud blocks of a millisecond, and then narrows
 * each find down to a sample.
 */
import { MPEGDecoder } from "mpg123-decoder";

export interface Recording {
  samples: Float32Array;
  sampleRate: number;
  kilobits: number;
}

export async function decodeRecording(file: Buffer): Promise<Recording> {
  const decoder = new MPEGDecoder();
  await decoder.ready;
  const { channelData, sampleRate } = decoder.decode(new Uint8Array(file));
  decoder.free();
  const samples = channelData[0]!;
  // The average bit rate over the whole file: 192,000 bytes that last 6 seconds make 256.
  return { samples, sampleRate, kilobits: (file.length * 8 * sampleRate) / samples.length / 1000 };
}

/** Where sounds begin, in seconds: each must rise well above the moment before it. */
export function findOnsets({ samples, sampleRate }: Recording, threshold = 0.02): number[] {
  // At 44,100 Hz a block has 44 samples, at 48,000 Hz it has 48.
  const block = Math.round(sampleRate / 1000);
  const peaks: number[] = [];
  for (let at = 0; at + block <= samples.length; at += block)
    peaks.push(samples.subarray(at, at + block).reduce((peak, x) => Math.max(peak, Math.abs(x)), 0));
  const onsets: number[] = [];
  for (let i = 12, last = -100; i < peaks.length; i++) {
    // Eleven blocks are compared. The one right before `i` is left out, as the sound may already
    // have begun to rise in it.
    const before = Math.max(...peaks.slice(i - 12, i - 1));
    // After an onset, the next 60 blocks or so are passed over, so that one sound isn't counted
    // twice.
    if (peaks[i]! < threshold || peaks[i]! < before * 3 || i - last < 60) continue;
    last = i;
    const loudest = Math.max(...peaks.slice(i, i + 4));
    // From two blocks earlier, go on to the first sample that reaches a fifth of the peak. The
    // peak itself lies ahead, so the search ends.
    let at = (i - 2) * block;
    while (Math.abs(samples[at]!) < loudest * 0.2) at++;
    onsets.push(at / sampleRate);
  }
  return onsets;
}
