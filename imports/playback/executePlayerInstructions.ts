import type { PlayerInstruction } from "../../types/PlayerInstruction";
import type { Playback } from "../audio/engine/base/Playback";
import { AudioManager } from "../audio/engine/AudioManager";
import { stringPatternOf, withoutTake } from "../audio/samples/sampleIds";
import { gainFromDb, randomPlusMinus } from "../lib/numbers";

const chokeFade = 0.05;
/** A note this much louder than the new one of the same sound rings on. */
const ringsOnAbove = 6;

export interface InstructionOutput {
  mixer?: { channel(id: string): { playbacks: readonly Playback[] } | undefined };
  playSample(request: { id: string; channel: string; atTime: number; volume: number }): unknown;
}

/** Carries out one instrument's instructions for a beat, in order. */
export function executePlayerInstructions(
  instructions: readonly PlayerInstruction[],
  deadline: number,
  beatDuration = 0.125,
  output: InstructionOutput = AudioManager,
): void {
  // Near its limit a stroke is left out only now and then.
  const tpm = 60 / beatDuration + randomPlusMinus(20);
  for (const instruction of instructions) {
    const { type, channel: channelId, omitAboveTpm, beatOffset = 0, offset = 0 } = instruction;
    if (omitAboveTpm && omitAboveTpm < tpm) continue;
    const channel = output.mixer?.channel(channelId);
    if (!channel) continue;
    const delay = beatDuration * beatOffset + offset;
    const time = deadline + delay;
    if (type === "mute") {
      mute([...channel.playbacks], instruction, time);
      continue;
    }
    if (!instruction.sample) continue;
    const db = (instruction.db ?? 0) - (instruction.attentuateBasedOnBeatOffset ? decay(delay) : 0);
    choke([...channel.playbacks], instruction.sample, db, deadline, time);
    output.playSample({ id: instruction.sample, channel: channelId, atTime: time, volume: gainFromDb(db) });
  }
}

/** How much softer a sound is after so many seconds. */
function decay(seconds: number): number {
  return 10 * (1 - 2 ** -Math.max(0, seconds));
}

/** One string can't sound the same note twice. */
function choke(playbacks: Playback[], sample: string, db: number, deadline: number, time: number): void {
  const sound = withoutTake(sample);
  for (const playback of playbacks) {
    if (withoutTake(playback.sampleId) !== sound) continue;
    const age = deadline - (playback.startTime - playback.offset);
    if (playback.db - decay(age) < db + ringsOnAbove)
      void playback.stop({ atTime: time, fadeDuration: chokeFade });
  }
}

function mute(
  playbacks: Playback[],
  { sample, allowedStrings, fadeDuration }: PlayerInstruction,
  time: number,
): void {
  for (const playback of playbacks) {
    if (sample && playback.sampleId !== sample) continue;
    if (allowedStrings && ringsAllowed(playback.sampleId, allowedStrings)) continue;
    void playback.stop({ atTime: time, fadeDuration });
  }
}

/** Every string that the sample sounds is fretted where the pattern has it. */
function ringsAllowed(sampleId: string, allowedStrings: string): boolean {
  const pattern = stringPatternOf(sampleId);
  if (!pattern) return false;
  return [...pattern].every((character, index) => character === "+" || character === allowedStrings[index]);
}
