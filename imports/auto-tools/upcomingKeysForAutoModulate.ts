/*
 * Works out the coming keys from the key now heard, either by turning the user's sequence or by
 * stepping an interval. The result is empty without a song key, and autoModulateNewRep then
 * changes nothing.
 */
import type { Song } from "../chart/Song";
import { Chord } from "../music/Chord";
import type { AutoModulateSettings } from "./AutoModulateSettings";
import type { AutoModulateState } from "./AutoToolStates";

const mostKeys = 99;

/** The keys that the song will go through, the next one first. */
export function upcomingKeysForAutoModulate({
  song,
  settings = song?.prefs.autoModulate,
  state = song?.state.autoModulateState,
}: {
  song?: Pick<Song, "keyHeard" | "prefs" | "state">;
  settings?: Pick<AutoModulateSettings, "keys" | "seq" | "inc">;
  state?: Pick<AutoModulateState, "posInSeq">;
}): string[] {
  const key = song?.keyHeard();
  if (!key || !settings || !state) return [];
  const choice = settings.keys();
  return choice === "c"
    ? keysOfSequence(new Chord(key), settings.seq() ?? "", state.posInSeq())
    : keysByInterval(new Chord(key), choice, settings.inc());
}

/** The sequence turned so that it goes on after the present key. */
function keysOfSequence(key: Chord, sequence: string, position: number): string[] {
  const keys = sequence.split(" ").filter(Boolean);
  if (keys.length < 2) return keys;
  const isHere = (index: number) => keys[index] === key.rootNote;
  // The stored position decides between repeated keys. In "G C G D" at position 2 the result is D
  // G C G; a plain search would find the first G and go on with C.
  const here = isHere(position) ? position : keys.indexOf(key.rootNote);
  return here < 0 ? keys : [...keys.slice(here + 1), ...keys.slice(0, here + 1)];
}

function keysByInterval(start: Chord, choice: "a" | "n" | "n+", semitones: number): string[] {
  const { minor } = start;
  const oneMore = minor ? "F#" : "Bb";
  const keys: string[] = [];
  let chord = start;
  // The step limit ends the loop even when few steps give a key that qualifies.
  for (let step = 0; step < mostKeys * 12 && keys.length < mostKeys; step++) {
    chord = chord.shift(semitones, minor ? "A" : "C");
    const next = chord.toKeyString();
    // Stops once the round is complete: from C by 7 semitones, natural keys give G D A E B F C,
    // and then G again.
    if (keys.length > 1 && next === keys[0]) break;
    const natural = !chord.sharp && !chord.flat;
    if (choice === "a" || natural || (choice === "n+" && chord.rootNote === oneMore)) keys.push(next);
  }
  return keys;
}
