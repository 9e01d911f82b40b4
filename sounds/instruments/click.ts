import {
  bandPass,
  decaying,
  delayed,
  filter,
  highPass,
  mixed,
  noiseFrom,
  resampled,
  scaled,
  seconds,
} from "../dsp";
import { shaped } from "../shape";
import type { SoundBank } from "../SoundBank";

const drums = { drums: true } as const;

interface Percussion {
  key: number;
  /** Of the first beat against the others. */
  accentPitch: number;
}

const percussion: Record<string, Percussion> = {
  block: { key: 76, accentPitch: 1.2 },
  clap: { key: 39, accentPitch: 1.1 },
  clave: { key: 75, accentPitch: 1.25 },
  drumstick: { key: 31, accentPitch: 1.15 },
  mechanical: { key: 33, accentPitch: 1 },
};

/** The sounds of a metronome: "D" for the first beat of a bar, "U" for the others. */
export function renderClick(id: string, bank: SoundBank): Float32Array {
  const [, kind, variant] = /^([a-z]+)([DU\d])$/.exec(id) as unknown as [string, string, string];
  const isAccent = variant === "D";
  const sound = synthesized[kind]?.(isAccent, id) ?? recorded(kind, variant, bank);
  // Clicks are played 8 dB louder than they are, over a band that leaves room for them.
  const softer = isAccent ? 0 : 1.5;
  return shaped(sound, { attackAt: 0, length: 0.25, loudness: -33 - softer, peak: -11 - softer });
}

function recorded(kind: string, variant: string, bank: SoundBank): Float32Array {
  const { key, accentPitch } = percussion[kind]!;
  const sound = bank.note(drums, key, 110, 0.4);
  // Four strokes of one clockwork, none quite like the other.
  const pitch = variant === "D" ? accentPitch : 1 + 0.025 * (Number(variant) || 0);
  return resampled(sound, pitch);
}

const tone = (frequency: number) =>
  new Float32Array(seconds(0.2)).map((_, i) => Math.sin((2 * Math.PI * frequency * i) / seconds(1)));

const synthesized: Record<string, (isAccent: boolean, id: string) => Float32Array> = {
  boop: (isAccent) => decaying(tone(isAccent ? 1046.5 : 784), 0.12, seconds(0.02)),

  quartz(isAccent, id) {
    const tick = filter(
      new Float32Array(seconds(0.1)).map(noiseFrom(id)),
      bandPass(isAccent ? 4200 : 3400, 6),
    );
    return decaying(tick, 0.018);
  },

  /** The finger leaves the thumb, then meets the palm. */
  snap(isAccent, id) {
    const next = noiseFrom(id);
    const burst = (frequency: number, length: number) =>
      decaying(filter(new Float32Array(seconds(0.15)).map(next), bandPass(frequency, 2.5)), length);
    const palm = filter(burst(isAccent ? 2100 : 1700, 0.07), highPass(500));
    return mixed(scaled(burst(3200, 0.01), 0.25), delayed(palm, seconds(0.004)));
  },
};
