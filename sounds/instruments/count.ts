import { readFileSync } from "node:fs";
import path from "node:path";
import {
  decaying,
  fadedOut,
  filter,
  highPass,
  highShelf,
  mixed,
  resampled,
  sampleRate,
  scaled,
  seconds,
} from "../dsp";
import { shaped } from "../shape";
import type { SoundBank } from "../SoundBank";
import { renderGuitar } from "./guitar";

/** Spoken numbers are started so much before their beat. */
const attackAt = 0.05;

/** The count-in: a voice, and a damped guitar under it. */
export function renderCount(id: string, bank: SoundBank): Float32Array {
  if (id === "count-primer") {
    // Only wakes the engine up.
    const hum = new Float32Array(seconds(0.1)).map(
      (_, i) => 0.0005 * Math.sin((2 * Math.PI * 100 * i) / sampleRate),
    );
    return fadedOut(hum, 0.05);
  }
  if (id === "count-boom") return shaped(dampedStrum(["2", "3"], bank), { attackAt, length: 0.3, peak: -11 });
  if (id === "count-chuck")
    return shaped(dampedStrum(["5", "7", "8"], bank), { attackAt, length: 0.25, peak: -12 });
  const { sound, rate } = readWave(path.join(import.meta.dirname, "../speech", id + ".wav"));
  const voice = filter(resampled(sound, rate / sampleRate), highPass(120));
  const word = shaped(filter(voice, highShelf(3000, 3)), {
    attackAt,
    length: id.endsWith("slow") ? 0.9 : 0.55,
    loudness: -19.5,
    fade: 0.05,
  });
  // The soft consonants of "three" and "four" are longer than the lead, which would start in their middle.
  const swell = seconds(0.02);
  return word.map((sample, i) => sample * Math.min(1, i / swell));
}

function dampedStrum(frets: readonly string[], bank: SoundBank): Float32Array {
  const strings = frets.map((fret, i) => {
    const place = 1 + i;
    return renderGuitar(`g${"+".repeat(place)}${fret}${"+".repeat(5 - place)} C`, bank);
  });
  const pick = renderGuitar("g++DDDD F", bank);
  return decaying(mixed(...strings, scaled(pick, 2)), 0.1, seconds(0.07));
}

/** One channel of 16 bits. */
function readWave(file: string): { sound: Float32Array; rate: number } {
  const bytes = readFileSync(file);
  const data = bytes.indexOf("data", 12, "latin1") + 8;
  const frames = Math.floor((bytes.length - data) / 2);
  return {
    sound: new Float32Array(frames).map((_, i) => bytes.readInt16LE(data + 2 * i) / 32_768),
    rate: bytes.readUInt32LE(24),
  };
}
