import { attackOf, filter, gainOf, highShelf, seconds } from "./dsp";

/** How a string sounds and rings, whichever of the bank's recordings a note comes from. */
export interface Ring {
  /** Where its spectrum has its middle, and from where on it is lifted or lowered to get there, in Hz. */
  brightness: number;
  shelf: number;
  /** How much falls away right after the stroke, in dB, and then with every second. */
  drop: number;
  fall: number;
}

const mostDarkened = -18;
const mostBrightened = 10;
const mostLowered = -15;
const mostRaised = 20;

/** The bank's strings were recorded nearer than anyone sits. */
const closeness = highShelf(3200, -6);

/** The bank changes its recording every few keys, which would be heard as a jump from fret to fret. */
export function evened(note: Float32Array, ring: Ring): Float32Array {
  return ringing(toned(filter(note, closeness), ring), ring);
}

/** The frequency around which the sound's energy lies, in Hz. */
export function brightnessOf(sound: Float32Array): number {
  const attack = attackOf(sound);
  const heard = sound.subarray(attack, attack + seconds(0.35));
  let [change, energy] = [0, 1e-12];
  for (let i = 1; i < heard.length; i++) {
    change += (heard[i]! - heard[i - 1]!) ** 2;
    energy += heard[i]! ** 2;
  }
  return (Math.asin(Math.min(1, Math.sqrt(change / energy) / 2)) * seconds(1)) / Math.PI;
}

function toned(note: Float32Array, { shelf: from, brightness }: Ring): Float32Array {
  const head = note.subarray(0, attackOf(note) + seconds(0.35));
  const shelf = (db: number) => highShelf(from, db);
  let [low, high] = [mostDarkened, mostBrightened];
  for (let step = 0; step < 7; step++) {
    const middle = (low + high) / 2;
    if (brightnessOf(filter(head, shelf(middle))) > brightness) high = middle;
    else low = middle;
  }
  return filter(note, shelf((low + high) / 2));
}

/** Bends the course of the note's level to the string's, slowly enough to leave its beating alone. */
function ringing(note: Float32Array, { drop, fall }: Ring): Float32Array {
  const attack = attackOf(note);
  const step = seconds(0.05);
  const levels: number[] = [];
  for (let at = attack; at + step <= note.length; at += step) {
    let energy = 1e-12;
    for (let i = at; i < at + step; i++) energy += note[i]! ** 2;
    levels.push(10 * Math.log10(energy / step));
  }
  const wanted = (index: number) => {
    const time = index * 0.05;
    return levels[0]! - drop * (1 - Math.exp(-time / 0.2)) - fall * time;
  };
  const corrections = levels.map((_, index) => {
    const reach = Math.min(3, index);
    const around = levels.slice(index - reach, index + reach + 1);
    const level = around.reduce((sum, value) => sum + value, 0) / around.length;
    return Math.min(mostRaised, Math.max(mostLowered, wanted(index) - level));
  });
  return note.map((sample, i) => {
    const place = (i - attack) / step - 0.5;
    if (place <= 0) return sample;
    const index = Math.min(Math.floor(place), corrections.length - 1);
    const [here, next] = [corrections[index]!, corrections[index + 1] ?? corrections[index]!];
    return sample * gainOf(here + (next - here) * Math.min(1, place - index));
  });
}
