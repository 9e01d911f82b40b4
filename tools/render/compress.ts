import { masterCompressor } from "../../imports/audio/engine/base/masterCompressor";
import { gainFromDb, dbFromGain } from "../../imports/lib/numbers";

/** How long the sound waits for the compressor to hear it first. */
const lookAhead = 0.006;
/** So much of what the compressor takes from the loudest sound is given back to all. */
const givenBack = 0.6;

const { threshold, knee, ratio, attack, release } = masterCompressor;

/** dB in, dB out: untouched up to the threshold, then bending over the knee into the ratio. */
function compressed(level: number): number {
  const above = level - threshold;
  if (above <= 0) return level;
  const flattening = 1 / ratio - 1;
  return level + flattening * (above < knee ? above ** 2 / (2 * knee) : above - knee / 2);
}

/** Compresses both sides together, in place, close to what the browser's compressor does. */
export function compress(left: Float32Array, right: Float32Array, sampleRate: number): void {
  const makeUp = gainFromDb(-compressed(0) * givenBack);
  const follow = (seconds: number) => 1 - Math.exp(-1 / (seconds * sampleRate));
  const [sinking, rising] = [follow(attack), follow(release)];
  const ahead = Math.round(lookAhead * sampleRate);
  let gain = 1;
  for (let i = -ahead; i < left.length; i++) {
    const peak = Math.max(Math.abs(left[i + ahead] ?? 0), Math.abs(right[i + ahead] ?? 0));
    const level = dbFromGain(peak);
    const target = level > threshold ? gainFromDb(compressed(level) - level) : 1;
    gain += (target - gain) * (target < gain ? sinking : rising);
    if (i < 0) continue;
    left[i]! *= gain * makeUp;
    right[i]! *= gain * makeUp;
  }
}
