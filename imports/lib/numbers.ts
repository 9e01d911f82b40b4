import { random } from "./random";

/** Within min and max; when they cross, min. */
export function bounded(value: number, min: number, max: number): number {
  return Math.max(min, Math.min(max, value));
}

/** Not clamped: beyond 0 and 1 it goes on in a straight line. */
export function lerp(a: number, b: number, t: number): number {
  return a * (1 - t) + b * t;
}

/** From a over b, which is reached at `mid`, to c. */
export function threeWayLerp(a: number, b: number, c: number, t: number, mid: number): number {
  return t < mid ? lerp(a, b, t / mid) : lerp(b, c, (t - mid) / (1 - mid));
}

/** To so many decimals, halves upwards. */
export function rounded(value: number, digits: number): number {
  const power = 10 ** digits;
  return Math.round(value * power) / power;
}

/** Uniform in [-x, x). */
export function randomPlusMinus(x: number): number {
  return x === 0 ? 0 : random() * 2 * x - x;
}

export function* range(from: number, to: number, step = 1): Generator<number> {
  for (let value = from; value <= to; value += step) yield value;
}

/** The straight line between the neighbouring points, level before the first and after the last. */
export function interpolateAcrossGradient(
  value: number,
  points: readonly (readonly [x: number, y: number])[],
): number {
  const [firstX, firstY] = points[0]!;
  const [lastX, lastY] = points.at(-1)!;
  if (value <= firstX) return firstY;
  if (value >= lastX) return lastY;
  const upper = points.findIndex(([x], index) => index > 0 && x >= value);
  const [x0, y0] = points[upper - 1]!;
  const [x1, y1] = points[upper]!;
  return lerp(y0, y1, (value - x0) / (x1 - x0));
}

/** What a control or a stored record hands over, as a number; never not-a-number unless the fallback is. */
export function toNumberOr(value: unknown, fallback: number): number {
  if (value === null || value === undefined || value === "") return fallback;
  const number = Number(value);
  return Number.isNaN(number) ? fallback : number;
}

export function gainFromDb(db: number): number {
  return 10 ** (db / 20);
}

export function dbFromGain(gain: number): number {
  return 20 * Math.log10(gain);
}

export function rateFromCents(cents: number): number {
  return 2 ** (cents / 1200);
}

const fractions: readonly [RegExp, string][] = [
  [/(^0)?\.250*$/, "¼"],
  [/(^0)?\.3333.+/, "⅓"],
  [/(^0)?\.50*$/, "½"],
  [/(^0)?\.6666.+/, "⅔"],
  [/(^0)?\.750*$/, "¾"],
  [/^-0/, "-"],
];

export function convertNumberToFractionString(value: number | string | null | undefined): string {
  return fractions.reduce(
    (text, [pattern, fraction]) => text.replace(pattern, fraction),
    String(value ?? ""),
  );
}
