import { decaying, filter, frequencyOf, inTune, lowPass, mixed, noiseFrom, scaled, seconds } from "../dsp";
import { evened } from "../evened";
import { shaped } from "../shape";
import type { SoundBank } from "../SoundBank";
import { steadied } from "../steadied";

const upright = { program: 32 };
const openKeys: Record<string, number> = { g: 43, d: 38, a: 33, e: 28 };
/** What each string adds above its note: the thicker, the duller. */
const overtones: Record<string, number> = { g: 85, d: 80, a: 75, e: 70 };
const ringing = -25;

/** An upright bass: notes, damped strings, and the ghost notes between beats. */
export function renderBass(id: string, bank: SoundBank): Float32Array {
  const ghost = /^bass-ghost-(.)-(.)$/.exec(id);
  if (ghost) return shaped(thump(ghost[1]!, id, bank, 0.08), { attackAt: 0, length: 0.16, peak: -15 });
  const stop = /^bass-stop-(.)$/.exec(id);
  if (stop) return shaped(thump(stop[1]!, id, bank, 0.12), { attackAt: 0.065, length: 0.3, peak: -24 });
  const [, letter, fret] = /^bass-([gdae])(\d)$/.exec(id) ?? [];
  // The one other note is the lowest string, a whole tone down.
  const key = letter ? openKeys[letter]! + Number(fret) : openKeys.e! - 2;
  const frequency = frequencyOf(key);
  const steady = inTune(steadied(bank.note(upright, key, 104, 2.6), frequency), frequency);
  const note = evened(steady, {
    shelf: 3 * frequency,
    brightness: Math.hypot(frequency, overtones[letter ?? "e"]!),
    drop: 5,
    fall: 8,
  });
  return shaped(note, {
    attackAt: 0.065,
    length: 2.3,
    loudness: ringing,
    peak: -2.5,
    fade: 0.4,
  });
}

/** Fingers on a string that does not ring. */
function thump(letter: string, id: string, bank: SoundBank, length: number): Float32Array {
  const next = noiseFrom(id);
  const key = (openKeys[letter] ?? (letter === "1" ? 33 : 38)) + 12;
  const skin = filter(new Float32Array(seconds(0.3)).map(next), lowPass(900 + 300 * next()));
  const body = filter(bank.tunedNote(upright, key, 90, 0.7), lowPass(500));
  return mixed(decaying(scaled(body, 2.5), length), decaying(scaled(skin, 0.5), length / 2));
}
