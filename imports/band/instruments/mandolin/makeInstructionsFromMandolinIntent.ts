/*
 * Translates one intent and one voicing into timed sample instructions. It first works out which
 * strings sound and how loudly, then lets the chop or the stroke mute what rang before and play
 * the strings, and last adds a pick noise, which is played even when no string is. String levels
 * combine the intent's level, its attenuation and the string's own level, while the noise follows
 * the intent's level alone.
 */
import { mandolinNoiseId, mandolinNoiseTakes, mandolinSampleId } from "../../../audio/samples/sampleIds";
import { randomPlusMinus } from "../../../lib/numbers";
import { random } from "../../../lib/random";
import { PlayerInstructionsArray } from "../PlayerInstructionsArray";
import { levelWithinSpread, withAlternateTake } from "../strumming";
import type { MandolinChord } from "./MandolinChordLibrary";
import type { MandolinBias, MandolinIntent } from "./MandolinIntent";

const gain = 1;
const noiseGain = 10;
/** Strings that ring this long are let go by beats, not by the clock. */
const ringsLong = 2;

/** Which strings a stroke reaches first: ranks of G, D, A, E. */
const ranks: Record<MandolinBias, readonly [number, number, number, number]> = {
  low: [1, 2, 3, 4],
  midLow: [2, 1, 3, 4],
  midHigh: [3, 2, 1, 4],
  high: [4, 2, 1, 3],
};

interface SoundingString {
  index: number;
  fret: string;
  /** Its place in the stroke, counted over all four strings. */
  position: number;
  level: number;
}

/** What a stroke or chop on a voicing asks of the samples: one for each string, one for the pick. */
export function makeInstructionsFromMandolinIntent(
  intent: MandolinIntent,
  voicing: MandolinChord,
): PlayerInstructionsArray {
  const instructions = new PlayerInstructionsArray("mandolin");
  // Strokes without a duration get 10 seconds, past the limit for muting by the clock. Chops get
  // 0, and at 0 or below no string is played.
  const duration = intent.chordDuration ?? (intent.action === "chop" ? 0 : 10);
  const strings = duration > 0 ? soundingStrings(intent, voicing) : [];
  const stringDb = intent.db + (intent.chordAttenuation ?? 0);
  if (intent.action === "chop") chop(instructions, strings, stringDb, duration);
  else stroke(instructions, strings, stringDb, duration, intent, voicing);
  instructions.playSample(pickNoise(noiseCode(intent)), { db: intent.db + noiseGain });
  // Comes last so that it reaches strings and noise alike: an intent at 0 dB has its noise at 10 +
  // 1 = 11. Instructions without a level are passed over.
  for (const instruction of instructions) if (instruction.db !== undefined) instruction.db += gain;
  return instructions;
}

function stroke(
  instructions: PlayerInstructionsArray,
  strings: SoundingString[],
  db: number,
  duration: number,
  { chordBeatDuration }: MandolinIntent,
  voicing: MandolinChord,
): void {
  instructions.muteUnmatchedStrings(voicing.strings, { fadeDuration: 0.12 });
  for (const { index, fret, position, level } of strings) {
    const id = withAlternateTake(mandolinSampleId(index, fret, "Z"));
    // Strings start 7 ms apart, the fourth 21 ms after the first, with up to 1 ms of variation so
    // that strokes are not identical.
    const offset = 0.007 * position + randomPlusMinus(0.001);
    instructions.playSample(id, { db: db + level, offset });
    // Short strokes are cut after their seconds, with a fade of at most 0.04: a duration of 0.01
    // fades over 0.02. Longer ones end after their beats if given, and otherwise get no mute here.
    if (duration < ringsLong)
      instructions.muteSample(id, { offset: offset + duration, fadeDuration: Math.min(2 * duration, 0.04) });
    else if (chordBeatDuration)
      instructions.muteSample(id, { beatOffset: chordBeatDuration, fadeDuration: 0.04 });
  }
}

function chop(
  instructions: PlayerInstructionsArray,
  strings: SoundingString[],
  db: number,
  duration: number,
): void {
  // A very short chop starts its muting 20 ms early.
  instructions.muteUnmatchedStrings(
    "----",
    duration > 0.05 ? { fadeDuration: 0.06 } : { fadeDuration: 0.08, offset: -0.02 },
  );
  for (const { index, fret, position, level } of strings) {
    const id = mandolinSampleId(index, fret, "C");
    // Much tighter than a stroke: the fourth string comes 4.5 ms after the first.
    const offset = 0.0015 * position;
    instructions.playSample(id, { db: db + level, offset });
    instructions.muteSample(id, { offset: offset + duration, fadeDuration: 4 * duration });
  }
}

function soundingStrings(
  { action, bias = "high", chordSpread }: MandolinIntent,
  voicing: MandolinChord,
): SoundingString[] {
  const up = action === "upstroke";
  // The bias matters to up-strokes only; other actions rank the strings from the low side.
  const rank = ranks[up ? bias : "low"];
  return (up ? [3, 2, 1, 0] : [0, 1, 2, 3]).flatMap((index, position) => {
    const fret = voicing.strings[index]!;
    // Rank settles whether and how loudly a string sounds, position only when it starts. A string
    // left out still keeps its place in time.
    const level = levelWithinSpread(rank[index]!, chordSpread, (fraction) => fraction >= 0.25);
    if (fret === "_" || level === null) return [];
    return [{ index, fret, position, level }];
  });
}

function noiseCode({ action, velocity = 2, bias, attack = "normal" }: MandolinIntent): string {
  // The code must match a recorded sample: a normal chop is "Cn", a downstroke of velocity 3
  // "Dv3", a midHigh up-stroke of velocity 2 "Umv2".
  if (action === "chop") return "C" + attack[0];
  return action === "downstroke" ? `Dv${velocity}` : `U${bias === "high" ? "t" : "m"}v${velocity}`;
}

/** One of the recorded takes of a pick noise. */
function pickNoise(code: string): string {
  return mandolinNoiseId(code, 1 + Math.floor(random() * mandolinNoiseTakes));
}
