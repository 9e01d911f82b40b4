export const sampleRate = 44_100;

export const seconds = (time: number) => Math.round(time * sampleRate);
export const gainOf = (db: number) => 10 ** (db / 20);
/** Of a key as keyboards count them, 69 being the A of 440 Hz. */
export const frequencyOf = (key: number) => 440 * 2 ** ((key - 69) / 12);

/** Numbers from -1 to 1, the same for the same name. */
export function noiseFrom(name: string): () => number {
  let state = 2_166_136_261;
  for (const character of name) state = Math.imul(state ^ character.charCodeAt(0), 16_777_619);
  return () => {
    state = Math.imul(state ^ (state >>> 15), 2_246_822_519) + 0x9e3779b9;
    let mixed = Math.imul(state ^ (state >>> 13), 3_266_489_917);
    mixed ^= mixed >>> 16;
    return (mixed >>> 0) / 2 ** 31 - 1;
  };
}

export function peakOf(sound: Float32Array): number {
  let peak = 0;
  for (const sample of sound) peak = Math.max(peak, Math.abs(sample));
  return peak;
}

/** Where the attack is heard: the first sample within 20 dB of the peak. */
export function attackOf(sound: Float32Array): number {
  const threshold = peakOf(sound) / 10;
  return Math.max(
    0,
    sound.findIndex((sample) => Math.abs(sample) > threshold),
  );
}

/** How strong the first quarter of a second is, with the lows counted as faintly as they are heard. */
export function loudnessOf(sound: Float32Array): number {
  const attack = attackOf(sound);
  const heard = filter(sound, highPass(180)).subarray(attack, attack + seconds(0.25));
  return Math.sqrt(heard.reduce((sum, sample) => sum + sample * sample, 0) / seconds(0.25));
}

export function scaled(sound: Float32Array, gain: number): Float32Array {
  return sound.map((sample) => sample * gain);
}

export function mixed(...sounds: readonly Float32Array[]): Float32Array {
  const mix = new Float32Array(Math.max(...sounds.map(({ length }) => length)));
  for (const sound of sounds) sound.forEach((sample, i) => (mix[i]! += sample));
  return mix;
}

export function delayed(sound: Float32Array, frames: number): Float32Array {
  const later = new Float32Array(sound.length + frames);
  later.set(sound, frames);
  return later;
}

/** The envelope starts at 1 and has fallen by 60 dB after the time. */
export function decaying(sound: Float32Array, time: number, from = 0): Float32Array {
  const perFrame = -6.9 / seconds(time);
  return sound.map((sample, i) => (i <= from ? sample : sample * Math.exp(perFrame * (i - from))));
}

/** Ends in silence, so that the end is never heard. */
export function fadedOut(sound: Float32Array, time: number): Float32Array {
  const fade = Math.min(sound.length, seconds(time));
  const start = sound.length - fade;
  return sound.map((sample, i) =>
    i < start ? sample : sample * Math.cos(((i - start) / fade) * (Math.PI / 2)) ** 2,
  );
}

interface Filter {
  b: readonly [number, number, number];
  a: readonly [number, number];
}

export function filter(sound: Float32Array, { b: [b0, b1, b2], a: [a1, a2] }: Filter): Float32Array {
  let [x1, x2, y1, y2] = [0, 0, 0, 0];
  return sound.map((x) => {
    const y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    [x2, x1, y2, y1] = [x1, x, y1, y];
    return y;
  });
}

function normalized(b0: number, b1: number, b2: number, a0: number, a1: number, a2: number): Filter {
  return { b: [b0 / a0, b1 / a0, b2 / a0], a: [a1 / a0, a2 / a0] };
}

function angle(frequency: number, q: number): { cos: number; alpha: number } {
  const omega = (2 * Math.PI * frequency) / sampleRate;
  return { cos: Math.cos(omega), alpha: Math.sin(omega) / (2 * q) };
}

export function lowPass(frequency: number, q = 0.707): Filter {
  const { cos, alpha } = angle(frequency, q);
  return normalized((1 - cos) / 2, 1 - cos, (1 - cos) / 2, 1 + alpha, -2 * cos, 1 - alpha);
}

export function highPass(frequency: number, q = 0.707): Filter {
  const { cos, alpha } = angle(frequency, q);
  return normalized((1 + cos) / 2, -1 - cos, (1 + cos) / 2, 1 + alpha, -2 * cos, 1 - alpha);
}

export function bandPass(frequency: number, q: number): Filter {
  const { cos, alpha } = angle(frequency, q);
  return normalized(alpha, 0, -alpha, 1 + alpha, -2 * cos, 1 - alpha);
}

/** Lifts or lowers everything above the frequency. */
export function highShelf(frequency: number, db: number): Filter {
  const { cos, alpha } = angle(frequency, 0.707);
  const a = 10 ** (db / 40);
  const root = 2 * Math.sqrt(a) * alpha;
  return normalized(
    a * (a + 1 + (a - 1) * cos + root),
    -2 * a * (a - 1 + (a + 1) * cos),
    a * (a + 1 + (a - 1) * cos - root),
    a + 1 - (a - 1) * cos + root,
    2 * (a - 1 - (a + 1) * cos),
    a + 1 - (a - 1) * cos - root,
  );
}

const taps = 16;
/** Places between two samples for which the weights are worked out; those in between follow from them. */
const phases = 1024;

/** Weights of the samples around a place: a low-pass with a soft edge. */
function interpolationWeights(cutoff: number): Float64Array {
  return new Float64Array((phases + 1) * 2 * taps).map((_, i) => {
    const tap = 1 - taps + (i % (2 * taps));
    const distance = Math.floor(i / (2 * taps)) / phases - tap;
    const window = Math.cos((distance / (taps + 1)) * (Math.PI / 2)) ** 2;
    const x = Math.PI * distance * cutoff;
    return window * cutoff * (x === 0 ? 1 : Math.sin(x) / x);
  });
}

/** Plays a sound faster (ratio above 1) or slower. */
export function resampled(sound: Float32Array, ratio: number): Float32Array {
  if (ratio === 1) return sound;
  const valueAt = interpolated(sound, Math.min(1, 1 / ratio));
  return new Float32Array(Math.floor((sound.length - 1) / ratio)).map((_, i) => valueAt(i * ratio));
}

/** The sound's value at any place, also between two samples. */
export function interpolated(sound: Float32Array, cutoff = 1): (place: number) => number {
  const weights = interpolationWeights(cutoff);
  return (place) => {
    const base = Math.floor(place);
    const phase = (place - base) * phases;
    const row = Math.floor(phase);
    const between = phase - row;
    const first = base + 1 - taps;
    let sum = 0;
    for (let tap = Math.max(0, -first); tap < 2 * taps && first + tap < sound.length; tap++) {
      const weight = weights[row * 2 * taps + tap]!;
      const next = weights[(row + 1) * 2 * taps + tap]!;
      sum += sound[first + tap]! * (weight + (next - weight) * between);
    }
    return sum;
  };
}

/** By how many cents a ringing note is off the expected pitch; its stroke, still unsteady, does not count. */
export function centsOff(sound: Float32Array, expected: number): number {
  const attack = attackOf(sound);
  const note = filter(sound, lowPass(Math.min(8000, expected * 6))).subarray(
    attack + seconds(0.25),
    attack + seconds(0.8),
  );
  const period = sampleRate / expected;
  // A lag of many periods measures the pitch as many times finer.
  let found = period;
  for (const periods of [1, 4, 12]) {
    if (period * periods > note.length / 3) break;
    found = bestLag(note, found * periods, periods === 1 ? 0.04 : 0.4 / periods / periods + 0.004) / periods;
  }
  return 1200 * Math.log2(period / found);
}

export function inTune(note: Float32Array, frequency: number): Float32Array {
  // The second look corrects what the first measured on the untuned note.
  for (let look = 0; look < 2; look++) note = resampled(note, 2 ** (-centsOff(note, frequency) / 1200));
  return note;
}

function bestLag(sound: Float32Array, around: number, spread: number): number {
  const [first, last] = [Math.floor(around * (1 - spread)) - 1, Math.ceil(around * (1 + spread)) + 1];
  const length = sound.length - last - 1;
  const likeness = (lag: number) => {
    let [product, one, other] = [0, 0, 0];
    for (let i = 0; i < length; i++) {
      const [a, b] = [sound[i]!, sound[i + lag]!];
      product += a * b;
      one += a * a;
      other += b * b;
    }
    return product / Math.sqrt(one * other || 1);
  };
  let best = first;
  const values = new Map<number, number>();
  for (let lag = first; lag <= last; lag++) {
    values.set(lag, likeness(lag));
    if (values.get(lag)! > values.get(best)!) best = lag;
  }
  const [before, at, after] = [best - 1, best, best + 1].map((lag) => values.get(lag) ?? likeness(lag)) as [
    number,
    number,
    number,
  ];
  const curve = before - 2 * at + after;
  return best + (curve === 0 ? 0 : (0.5 * (before - after)) / curve);
}
