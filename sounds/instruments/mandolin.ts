import {
  attackOf,
  decaying,
  delayed,
  filter,
  frequencyOf,
  highPass,
  lowPass,
  mixed,
  noiseFrom,
  peakOf,
  resampled,
  scaled,
  seconds,
} from "../dsp";
import { evened } from "../evened";
import { shaped } from "../shape";
import type { SoundBank } from "../SoundBank";

const mandolin = { bank: 16, program: 25 };
/** Open strings, from the first to the fourth. */
const openKeys = [76, 69, 62, 55];
/** From the first course to the fourth. */
const openBrightness = [1700, 1400, 1150, 900];
const openFall = [20, 17, 14, 12];
const ringing = -27;

/** One course of a mandolin, or the noise of the pick. */
export function renderMandolin(id: string, bank: SoundBank): Float32Array {
  if (id.startsWith("mF")) return renderNoise(id, bank);
  const [pattern, kind] = id.slice(1).split(" ") as [string, string];
  const place = [...pattern].findIndex((mark) => mark !== "+");
  const string = 4 - place;
  const fret = parseInt(pattern[place]!, 16);
  const key = openKeys[string - 1]! + fret;
  const ring = {
    shelf: Math.max(1400, 2.5 * frequencyOf(key)),
    brightness: openBrightness[string - 1]! * 2 ** (fret / 60),
    drop: 8,
    fall: openFall[string - 1]! * 2 ** (fret / 24),
  };
  if (kind === "Z") {
    const note = evened(bank.tunedNote(mandolin, key, 100, 2), ring);
    return shaped(note, { attackAt: 0.05, length: 1.7, loudness: ringing, fade: 0.3 });
  }
  const short = evened(bank.tunedNote(mandolin, key, kind === "C" ? 118 : 70, 0.7), ring);
  if (kind === "C")
    return shaped(decaying(short, 0.16, seconds(0.02)), {
      attackAt: 0.05,
      length: 0.35,
      loudness: ringing - 5,
    });
  const rest = decaying(filter(short, lowPass(1800)), 0.07, seconds(0.008));
  return shaped(rest, { attackAt: 0, length: 0.14, loudness: ringing - 13 });
}

interface Stroke {
  /** Keeps the sharpest of the pick away, in Hz. */
  bright: number;
  peak: number;
  courses: readonly number[];
  /** Until the damped strings are silent, in seconds. */
  length: number;
}

/** Pick and damped courses. A stroke only adds its pick to ringing strings, a chop is often all there is. */
const strokes: Record<string, Stroke> = {
  Dv: { bright: 2600, peak: -32, courses: [4, 3, 2, 1], length: 0.03 },
  Umv: { bright: 3000, peak: -32, courses: [1, 2, 3], length: 0.03 },
  Utv: { bright: 3400, peak: -32, courses: [1, 2], length: 0.03 },
  Cs: { bright: 3000, peak: -22, courses: [4, 3, 2, 1], length: 0.1 },
  Cn: { bright: 3800, peak: -20, courses: [4, 3, 2, 1], length: 0.1 },
  Ch: { bright: 4800, peak: -18, courses: [4, 3, 2, 1], length: 0.09 },
};

function renderNoise(id: string, bank: SoundBank): Float32Array {
  const [, kind, velocity = "0"] = /^mF([A-Za-z]+)(\d?)-/.exec(id)!;
  const { bright, peak, courses, length } = strokes[kind!]!;
  const force = Number(velocity);
  const hits = courses.map((course, order) => {
    const next = noiseFrom(id + course);
    const pick = filter(
      filter(new Float32Array(seconds(0.12)).map(next), highPass(1200)),
      lowPass(bright + 500 * force),
    );
    // Fingers that only rest on the strings stop them at no fret in particular.
    const body = bank.tunedNote(mandolin, openKeys[course - 1]! + 5, 110, 0.7);
    const dull = filter(resampled(body.subarray(attackOf(body)), 1.03 + 0.05 * next()), highPass(300));
    const hit = mixed(
      decaying(scaled(dull, 0.6 / peakOf(dull)), length),
      decaying(scaled(pick, 0.35 / peakOf(pick)), 0.025),
    );
    return delayed(scaled(hit, 1 - order * 0.1), seconds(order * (0.004 + 0.0007 * next())));
  });
  return shaped(mixed(...hits), { attackAt: 0.03, length: 0.2, peak: peak + 1.5 * force });
}
