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

const steel = { program: 25 };
/** Open strings, from the first to the sixth. */
const openKeys = [64, 59, 55, 50, 45, 40];

/** Loudness of a ringing string; the whole band has to fit before the compressor. */
const ringing = -27;

interface Take {
  velocity: number;
  /** Where along the string the pick strikes: what it leaves out of the sound. */
  pickAt: number;
  level: number;
}

const takes: Record<string, Take> = {
  S: { velocity: 112, pickAt: 0.13, level: 1 },
  Z: { velocity: 96, pickAt: 0.17, level: 0 },
  "Z^": { velocity: 84, pickAt: 0.23, level: -1 },
  "Z^^": { velocity: 106, pickAt: 0.11, level: 0.8 },
  C: { velocity: 96, pickAt: 0.15, level: 0 },
};

/** One string of a guitar, or the noise of strings that a hand damps. */
export function renderGuitar(id: string, bank: SoundBank): Float32Array {
  const [pattern, kind] = id.slice(1).split(" ") as [string, string];
  if (kind === "F") return renderNoise(pattern, id);
  const place = [...pattern].findIndex((mark) => mark !== "+");
  const string = 6 - place;
  const fret = pattern[place] === "D" ? -2 : parseInt(pattern[place]!, 16);
  const key = openKeys[string - 1]! + fret;
  if (kind === "L") return renderLift(bank, key, string, id);

  const { velocity, pickAt, level } = takes[kind]!;
  const isChop = kind === "C";
  const note = bank.tunedNote(steel, key, velocity, isChop ? 0.7 : 3.3);
  const colored = pickedAt(onString(note, string, fret), key, pickAt);
  if (isChop)
    return shaped(decaying(colored, 0.22, seconds(0.03)), {
      attackAt: 0.05,
      length: 0.4,
      loudness: ringing - 3,
    });
  const length = string <= 2 ? 2.4 : 3.1;
  return shaped(colored, { attackAt: 0.05, length, loudness: ringing + level, fade: 0.4 });
}

/** The same pitch is darker on a lower string, where more of it lies behind the finger. */
function onString(note: Float32Array, string: number, fret: number): Float32Array {
  const shelf = highShelf(1600, -0.75 * fret + (string <= 2 ? 1 : 0));
  return filter(note, shelf);
}

/** A string struck at a part of its length lacks the tones that would stand still there. */
function pickedAt(note: Float32Array, key: number, part: number): Float32Array {
  const period = seconds(1) / (440 * 2 ** ((key - 69) / 12));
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

/** Stroke over damped strings: one click a string, in the order in which the pick meets them. */
function renderNoise(pattern: string, id: string): Float32Array {
  const struck = [...pattern].flatMap((mark, place) => (mark === "+" ? [] : [6 - place]));
  if (pattern.includes("U")) struck.reverse();
  const clicks = struck.map((string, order) => delayed(dampedString(string, id), seconds(order * 0.009)));
  const attackAt = struck.length === 1 ? 0.03 : 0.01;
  return shaped(mixed(...clicks), { attackAt, length: 0.25, peak: -20 });
}

function dampedString(string: number, id: string): Float32Array {
  const thud = openKeys[string - 1]! + 12;
  const tone = new Float32Array(seconds(0.2)).map((_, i) =>
    Math.sin((2 * Math.PI * 440 * 2 ** ((thud - 69) / 12) * i) / seconds(1)),
  );
  const pick = filter(filter(noiseOf(id + string, 0.2), highPass(700)), lowPass(6500 - 500 * string));
  return mixed(decaying(scaled(tone, 0.5), 0.05), decaying(pick, 0.035));
}

function noiseOf(name: string, length: number): Float32Array {
  const next = noiseFrom(name);
  return new Float32Array(seconds(length)).map(next);
}
