/*
 * Turns one bass intent into the samples and mutes that perform it. Every intent first mutes what
 * still sounds, then either plays a ghost note and returns, or plays a fretted note and, if it has
 * a duration, ends it with a stop sound.
 */
import { random } from "../../../lib/random";
import { PlayerInstructionsArray } from "../PlayerInstructionsArray";
import { bassStrings, dropDFret } from "./BassIntent";
import type { BassIntent } from "./BassIntent";

/** The bass needs wider steps than the others for the same difference. */
const dbScale = 1.35;
const fadeDuration = 0.2;
const ghostTakes = 3;

export function makeInstructionsFromBassIntent(intent: BassIntent): PlayerInstructionsArray {
  const instructions = new PlayerInstructionsArray("bass");
  const db = dbScale * (intent.db ?? 0);
  // One hand, one note: whatever sounds ends when the next begins.
  instructions.muteUnmatchedStrings("----", { offset: 0, fadeDuration });
  if (intent.action === "ghost") {
    // Picks one of the takes 1 to 3: a draw of 0.5 gives 1 + floor(1.5) = 2.
    const take = 1 + Math.floor(random() * ghostTakes);
    const { omitAboveTpm } = intent;
    instructions.playSample(`bass-ghost-${intent.string}-${take}`, { db, omitAboveTpm });
    return instructions;
  }
  // Strings count from 1, the array from 0.
  const letter = bassStrings[intent.string - 1];
  if (!letter) throw new Error(`The bass has no string ${intent.string}`);
  const sample = intent.fret === dropDFret ? "bass-drop-d" : `bass-${letter}${intent.fret}`;
  instructions.playSample(sample, { db });
  // Without a duration no end is scheduled here, and the note rings until a later intent mutes it.
  if (intent.beatDuration) {
    instructions.muteSample(sample, { beatOffset: intent.beatDuration, fadeDuration });
    instructions.playSample(`bass-stop-${letter}`, { db, beatOffset: intent.beatDuration });
  }
  return instructions;
}
