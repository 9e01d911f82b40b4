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
  scaled,
  seconds,
} from "../dsp";
import { evened } from "../evened";
import type { Ring } from "../evened";
import { shaped } from "../shape";
import type { SoundBank } from "../SoundBank";

const steel = { program: 25 };
/** Open strings, from the first to the sixth. */
const openKeys = [64, 59, 55, 50, 45, 40];

/** Loudness of a ringing string; the whole band has to fit before the compressor. */
const ringing = -27;

interface Take {
  velocity: number;
  /** Where along the string the pick strikes: what it leaves out of the sound. */
  pickAt: number;
  /** Brightness, against the string's usual one. */
  tone: number;
  level: number;
}

const takes: Record<string, Take> = {
  S: { velocity: 112, pickAt: 0.13, tone: 1.08, level: 1 },
  Z: { velocity: 96, pickAt: 0.17, tone: 1, level: 0 },
  "Z^": { velocity: 84, pickAt: 0.23, tone: 0.86, level: -1 },
  "Z^^": { velocity: 106, pickAt: 0.11, tone: 1.12, level: 0.8 },
  C: { velocity: 96, pickAt: 0.15, tone: 1, level: 0 },
};

/** One string of a guitar, or the noise of strings that a hand damps. */
export function renderGuitar(id: string, bank: SoundBank): Float32Array {
  const [pattern, kind] = id.slice(1).split(" ") as [string, string];
  if (kind === "F") return renderNoise(pattern, id, bank);
  const place = [...pattern].findIndex((mark) => mark !== "+");
  const string = 6 - place;
  const fret = pattern[place] === "D" ? -2 : parseInt(pattern[place]!, 16);
  const key = openKeys[string - 1]! + fret;
  if (kind === "L") return renderLift(bank, key, string, id);

  const { velocity, pickAt, tone, level } = takes[kind]!;
  const isChop = kind === "C";
  const note = bank.tunedNote(steel, key, velocity, isChop ? 0.7 : 3.3);
  const colored = pickedAt(evened(note, ringOf(string, fret, tone)), key, pickAt);
  if (isChop)
    return shaped(decaying(colored, 0.22, seconds(0.03)), {
      attackAt: 0.05,
      length: 0.4,
      loudness: ringing - 3,
    });
  const length = string <= 2 ? 2.4 : 3.1;
  return shaped(colored, { attackAt: 0.05, length, loudness: ringing + level, fade: 0.4 });
}

/** From the first string to the sixth: the thicker, the darker, and the longer it rings. */
const openBrightness = [1300, 1150, 950, 780, 620, 520];
const openFall = [9, 8.5, 8, 7, 6, 5.5];

/** The same pitch is darker on a lower string. */
function ringOf(string: number, fret: number, tone: number): Ring {
  return {
    shelf: Math.max(1400, 2.5 * frequencyOf(openKeys[string - 1]! + fret)),
    brightness: tone * openBrightness[string - 1]! * 2 ** (fret / 100),
    drop: 6,
    fall: openFall[string - 1]! * 2 ** (fret / 24),
  };
}

/** A string struck at a part of its length lacks the tones that would stand still there. */
function pickedAt(note: Float32Array, key: number, part: number): Float32Array {
  const period = seconds(1) / frequencyOf(key);
  return mixed(note, scaled(delayed(note, Math.round(period * part)), -0.35)).subarray(0, note.length);
}

/** The fretting hand lets go: a faint rest of the note, and skin on metal. */
function renderLift(bank: SoundBank, key: number, string: number, id: string): Float32Array {
  const rest = decaying(filter(bank.tunedNote(steel, key, 70, 0.7), lowPass(900)), 0.09, seconds(0.01));
  const skin = decaying(filter(noiseOf(id, 0.15), lowPass(2600 - 200 * string)), 0.05);
  return shaped(mixed(scaled(rest, 3), scaled(skin, 0.08)), {
    attackAt: 0,
    length: 0.16,
    loudness: ringing - 12,
  });
}

/** Stroke over damped strings, in the order in which the pick meets them. */
function renderNoise(pattern: string, id: string, bank: SoundBank): Float32Array {
  const struck = [...pattern].flatMap((mark, place) => (mark === "+" ? [] : [6 - place]));
  if (pattern.includes("U")) struck.reverse();
  const hits = struck.map((string, order) => delayed(dampedString(string, id, bank), seconds(order * 0.006)));
  return struck.length === 1
    ? shaped(mixed(...hits), { attackAt: 0.03, length: 0.25, peak: -20 })
    : shaped(mixed(...hits), { attackAt: 0.01, length: 0.25, peak: -16 });
}

/** What is left of a string under the hand, and the pick on it. */
function dampedString(string: number, id: string, bank: SoundBank): Float32Array {
  const body = bank.tunedNote(steel, openKeys[string - 1]! + 12, 96, 0.7);
  const dull = filter(filter(body.subarray(attackOf(body)), highPass(140)), lowPass(2200));
  const pick = filter(filter(noiseOf(id + string, 0.2), highPass(700)), lowPass(6500 - 500 * string));
  return mixed(
    decaying(scaled(dull, 0.5 / peakOf(dull)), 0.055),
    decaying(scaled(pick, 0.3 / peakOf(pick)), 0.03),
  );
}

function noiseOf(name: string, length: number): Float32Array {
  const next = noiseFrom(name);
  return new Float32Array(seconds(length)).map(next);
}
