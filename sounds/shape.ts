import {
  attackOf,
  delayed,
  fadedOut,
  filter,
  gainOf,
  highPass,
  loudnessOf,
  peakOf,
  scaled,
  seconds,
} from "./dsp";

export interface Shape {
  /** Seconds in the file before the attack. */
  attackAt: number;
  /** Seconds of the whole file, at most. */
  length: number;
  /** How strong it is to the ear, in dB, and the highest peak; noises that are over at once have only that. */
  loudness?: number;
  peak?: number;
  fade?: number;
}

/** Puts the attack where its package says, sets the level and ends in silence. */
export function shaped(
  sound: Float32Array,
  { attackAt, length, loudness = Infinity, peak = 0, fade = 0.02 }: Shape,
): Float32Array {
  const level = filter(sound, highPass(25));
  const attack = attackOf(level);
  const lead = seconds(attackAt);
  const moved = attack > lead ? level.slice(attack - lead) : delayed(level, lead - attack);
  const gain = Math.min(gainOf(loudness) / loudnessOf(moved), gainOf(peak) / peakOf(moved));
  return fadedOut(scaled(moved.subarray(0, seconds(length)), gain), fade);
}
