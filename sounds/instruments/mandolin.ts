import {
  decaying,
  delayed,
  filter,
  highPass,
  highShelf,
  lowPass,
  mixed,
  noiseFrom,
  scaled,
  seconds,
} from "../dsp";
import { shaped } from "../shape";
import type { SoundBank } from "../SoundBank";

const mandolin = { bank: 16, program: 25 };
/** Open strings, from the first to the fourth. */
const openKeys = [76, 69, 62, 55];
const ringing = -27;

/** One course of a mandolin, or the noise of the pick. */
export function renderMandolin(id: string, bank: SoundBank): Float32Array {
  if (id.startsWith("mF")) return renderNoise(id);
  const [pattern, kind] = id.slice(1).split(" ") as [string, string];
  const place = [...pattern].findIndex((mark) => mark !== "+");
  const string = 4 - place;
  const fret = parseInt(pattern[place]!, 16);
  const key = openKeys[string - 1]! + fret;
  const color = highShelf(2500, -0.5 * fret);
  if (kind === "Z") {
    const note = filter(bank.tunedNote(mandolin, key, 100, 2), color);
    return shaped(note, { attackAt: 0.05, length: 1.7, loudness: ringing, fade: 0.3 });
  }
  const short = filter(bank.tunedNote(mandolin, key, kind === "C" ? 118 : 70, 0.7), color);
  if (kind === "C")
    return shaped(decaying(short, 0.16, seconds(0.02)), {
      attackAt: 0.05,
      length: 0.35,
      loudness: ringing - 2,
    });
  const rest = decaying(filter(short, lowPass(1800)), 0.07, seconds(0.008));
  return shaped(rest, { attackAt: 0, length: 0.14, loudness: ringing - 13 });
}

/** Velocities as recorded: the harder the stroke, the brighter and louder. */
const noises: Record<string, { bright: number; level: number; courses: number }> = {
  Dv: { bright: 2600, level: -33, courses: 4 },
  Umv: { bright: 3000, level: -33, courses: 3 },
  Utv: { bright: 3400, level: -33, courses: 2 },
  Cs: { bright: 3000, level: -33, courses: 4 },
  Cn: { bright: 3800, level: -31, courses: 4 },
  Ch: { bright: 4800, level: -29, courses: 4 },
};

function renderNoise(id: string): Float32Array {
  const [, kind, velocity = "0"] = /^mF([A-Za-z]+)(\d?)-/.exec(id)!;
  const { bright, level, courses } = noises[kind!]!;
  const force = Number(velocity);
  const clicks = Array.from({ length: courses }, (_, course) => {
    const next = noiseFrom(id + course);
    const grain = new Float32Array(seconds(0.12)).map(next);
    const pick = filter(filter(grain, highPass(1200)), lowPass(bright + 500 * force));
    return delayed(
      decaying(scaled(pick, 1 - course * 0.12), 0.028),
      seconds(course * (0.006 + 0.0007 * next())),
    );
  });
  return shaped(mixed(...clicks), { attackAt: 0.03, length: 0.18, peak: level + 1.5 * force });
}
