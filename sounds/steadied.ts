import { interpolated, sampleRate, seconds } from "./dsp";

const step = seconds(0.01);
const mostDrift = 0.02;
/** Steps before and after that have a say in the pitch of one. */
const around = 6;

/** Holds the pitch of a note whose fundamental starts flat or sharp of where it settles. */
export function steadied(note: Float32Array, frequency: number): Float32Array {
  const drift = driftOf(note, frequency);
  const valueAt = interpolated(note);
  let place = 0;
  return note.map(() => {
    const value = valueAt(place);
    const index = Math.min(Math.floor(place / step), drift.length - 1);
    const [here, next] = [drift[index]!, drift[index + 1] ?? drift[index]!];
    place += 1 / (1 + here + (next - here) * Math.min(1, place / step - index));
    return value;
  });
}

/** By what part of itself the fundamental is too high, step by step. */
function driftOf(note: Float32Array, frequency: number): number[] {
  const turn = (2 * Math.PI * frequency) / sampleRate;
  const reach = Math.round((2 * sampleRate) / frequency);
  const phases = Array.from({ length: Math.ceil(note.length / step) }, (_, index) => {
    const middle = index * step;
    let [re, im] = [0, 0];
    for (let i = Math.max(0, middle - reach); i < Math.min(note.length, middle + reach); i++) {
      const sample = note[i]! * Math.cos(((i - middle) / reach) * (Math.PI / 2)) ** 2;
      re += sample * Math.cos(turn * i);
      im -= sample * Math.sin(turn * i);
    }
    return { re, im };
  });
  const moves = phases.slice(1).map(({ re, im }, index) => {
    const last = phases[index]!;
    return { re: re * last.re + im * last.im, im: im * last.re - re * last.im };
  });
  return moves.map((_, index) => {
    const near = moves.slice(Math.max(0, index - around), index + around + 1);
    const [re, im] = [
      near.reduce((sum, move) => sum + move.re, 0),
      near.reduce((sum, move) => sum + move.im, 0),
    ];
    return Math.max(-mostDrift, Math.min(mostDrift, Math.atan2(im, re) / (turn * step)));
  });
}
