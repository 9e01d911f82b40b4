import { bandPass, decaying, delayed, filter, lowPass, mixed, noiseFrom, scaled, seconds } from "../dsp";
import { shaped } from "../shape";

interface Tap {
  /** Of the floor, in Hz. */
  floor: number;
  sole: number;
  length: number;
  peak: number;
}

/** The band plays stomps 9 dB louder than taps, so they are softer by themselves. */
const taps: Record<string, Tap> = {
  toeL: { floor: 165, sole: 1500, length: 0.09, peak: -15 },
  toeR: { floor: 185, sole: 1900, length: 0.08, peak: -15 },
  flam: { floor: 150, sole: 1700, length: 0.1, peak: -14 },
  bigflam: { floor: 120, sole: 1300, length: 0.13, peak: -14 },
  stomp: { floor: 82, sole: 800, length: 0.18, peak: -22 },
};

/** A foot on a wooden floor. Each take falls a little differently. */
export function renderFeet(id: string): Float32Array {
  const [kind] = id.split("-") as [string];
  const tap = taps[kind]!;
  const next = noiseFrom(id);
  const first = footfall(tap, next);
  const isDouble = kind.endsWith("flam");
  const both = isDouble
    ? mixed(scaled(first, 0.6), delayed(footfall(tap, next), seconds(0.028 + 0.006 * next())))
    : first;
  return shaped(both, { attackAt: 0.05, length: 0.35, peak: tap.peak + next() });
}

function footfall({ floor, sole, length }: Tap, next: () => number): Float32Array {
  const pitch = floor * (1 + 0.06 * next());
  const board = new Float32Array(seconds(0.3)).map((_, i) => {
    const time = i / seconds(1);
    // The board gives way a little when it is struck.
    return Math.sin(2 * Math.PI * pitch * (time + 0.004 * (1 - Math.exp(-time * 90))));
  });
  const noise = new Float32Array(seconds(0.3)).map(next);
  const leather = filter(noise, bandPass(sole * (1 + 0.15 * next()), 1.2));
  const room = filter(noise, lowPass(700));
  return mixed(
    decaying(board, length),
    decaying(scaled(leather, 0.7), length / 4),
    decaying(scaled(room, 0.25), length * 1.5),
  );
}
