import type { PlayerInstruction } from "../../../../types/PlayerInstruction";
import { random } from "../../../lib/random";
import { footSamplePermutationCounts } from "./footSamples";
import type { FootSound } from "./footSamples";

/** Feet are recorded softer than the styles think of them. */
const gain = 7;

let lastTake: number | undefined;

/** A whole number from 1 to n, never the one drawn before: two taps in a row don't share their take. */
export function randIntTo(n: number): number {
  if (n <= 1) return (lastTake = 1);
  let take: number;
  do take = 1 + Math.floor(random() * n);
  while (take === lastTake);
  return (lastTake = take);
}

export function tap(sound: FootSound, db: number, beatOffset?: number): PlayerInstruction {
  const sample = sound.includes("-") ? sound : `${sound}-0${randIntTo(footSamplePermutationCounts[sound])}`;
  const instruction: PlayerInstruction = { type: "play", channel: "feet", sample, db: db + gain };
  if (beatOffset !== undefined) instruction.beatOffset = beatOffset;
  return instruction;
}
