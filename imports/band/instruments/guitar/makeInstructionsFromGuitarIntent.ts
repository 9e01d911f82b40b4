/*
 * Turns one guitar stroke, and the voicing it falls on, into mute and sample instructions for the
 * player. Picks go to single strings; strums, chops and chicks first ask stringLevels how loud
 * each string is, where null leaves a string out. Voicings and level arrays run low E first, so
 * string number 6 sits at index 0 and string 1 at index 5. The helpers all add to one
 * PlayerInstructionsArray, and the common gain is added once at the end, so their own levels don't
 * include it.
 */
import { guitarSampleId } from "../../../audio/samples/sampleIds";
import { random } from "../../../lib/random";
import { PlayerInstructionsArray } from "../PlayerInstructionsArray";
import { levelWithinSpread, withAlternateTake } from "../strumming";
import type { GuitarChord } from "./GuitarChord";
import type { GuitarIntent } from "./GuitarIntent";
import { characterOfFret, characterOfString, notPlayed, playable } from "./guitarStrings";

/** The guitar sits this much below the level its styles think in. */
const gain = -1.5;
const dampingFade = 0.12;
const chokingFade = 0.15;
/**
 * Contains no character that a fret is written with, so as a mask it matches no played string and
 * every string is choked.
 */
const everyString = "------";

type Of<Action extends GuitarIntent["action"]> = Extract<GuitarIntent, { action: Action }>;

/** What a stroke on a voicing asks of the samples, one sample a string. */
export function makeInstructionsFromGuitarIntent(
  intent: GuitarIntent,
  voicing: GuitarChord,
): PlayerInstructionsArray {
  const instructions = new PlayerInstructionsArray("guitar");
  switch (intent.action) {
    case "pick":
      pick(instructions, intent, voicing);
      break;
    case "crosspick":
      // The series counts from 1, so note 1 reads entry 0. A number past the end of the pattern
      // gives undefined, which pickString ignores.
      pickString(
        instructions,
        voicing.strumSpec.crossPickPattern[intent.noteInSeries - 1],
        intent.db,
        voicing,
      );
      break;
    case "strum":
      strum(instructions, intent, voicing);
      break;
    case "chop":
      chop(instructions, intent, voicing);
      break;
    case "chick": {
      instructions.muteUnmatchedStrings(everyString, { fadeDuration: chokingFade });
      groupNoise(instructions, stringLevels(intent, voicing), (intent.db ?? 0) + 12);
      break;
    }
  }
  // Has to come after the switch, when all samples are in. Instructions without a level are passed
  // over. A chick at 0 dB ends at 12 - 4 - 1.5 = 6.5.
  for (const instruction of instructions) if (instruction.db !== undefined) instruction.db += gain;
  return instructions;
}

function pick(instructions: PlayerInstructionsArray, intent: Of<"pick">, voicing: GuitarChord): void {
  if (intent.note !== undefined) {
    const [root, fifth] = voicing.strumSpec.rootFifthSixth;
    pickString(instructions, intent.note === "fifth" ? fifth : root, intent.db, voicing);
    return;
  }
  // Has to come before the index is taken: string 6 at fret -1 becomes string 4 at fret 1, and
  // both the mask and the sample must use the string that really sounds.
  const { string, fret } = playable(intent);
  if (!(string >= 1 && string <= 6)) throw new Error(`The guitar has no string ${string}`);
  const index = 6 - string;
  // Damped just before it is picked again.
  const others = voicing.strings.slice(0, index) + notPlayed + voicing.strings.slice(index + 1);
  // The mask keeps the voicing on the other five strings and blanks the picked one, so the rest of
  // the chord may ring on.
  instructions.muteUnmatchedStrings(others, { offset: -0.02, fadeDuration: 0.15 });
  instructions.playSample(guitarSampleId(index, characterOfFret(fret), "S"), { db: intent.db ?? 0 });
}

function pickString(
  instructions: PlayerInstructionsArray,
  string: number | undefined,
  db = 0,
  voicing: GuitarChord,
): void {
  // Returns before the mute, so a step without a string leaves what is ringing alone. A string the
  // voicing doesn't play still mutes, but gets no sample.
  if (string === undefined) return;
  instructions.muteUnmatchedStrings(voicing.strings, { fadeDuration: dampingFade });
  const character = characterOfString(voicing.strings, string);
  if (character !== notPlayed) instructions.playSample(guitarSampleId(6 - string, character, "S"), { db });
}

function strum(instructions: PlayerInstructionsArray, intent: Of<"strum">, voicing: GuitarChord): void {
  const { omitAboveTpm, stringToStringDelay: delay = 0.003, direction, db = 0 } = intent;
  instructions.muteUnmatchedStrings(voicing.strings, { fadeDuration: dampingFade, omitAboveTpm });
  const levels = stringLevels(intent, voicing);
  const range = soundingRange(levels);
  if (direction === "U") range.reverse();
  // A stroke that begins at the edge takes a little longer to get going.
  const fromEdge = range[0] === (direction === "D" ? 0 : 5);
  range.forEach((index, k) => {
    const level = levels[index];
    // A silent string inside the range is skipped, yet k has counted it, so the stroke still takes
    // time to cross it.
    if (level == null) return;
    const character = voicing.strings[index]!;
    const played = character !== notPlayed;
    // Unplayed strings at either end of the stroke are left out; those further in are hit as
    // damped "F" samples.
    if (!played && (k === 0 || k === range.length - 1)) return;
    instructions.playSample(
      played ? withAlternateTake(guitarSampleId(index, character, "Z")) : guitarSampleId(index, "F", "F"),
      {
        db: level + db + 1,
        offset: k * delay + (k > 0 && fromEdge ? Math.min(delay, 0.01) : 0) + random() * 0.001,
        beatOffset: 0,
        omitAboveTpm,
      },
    );
  });
}

function chop(instructions: PlayerInstructionsArray, intent: Of<"chop">, voicing: GuitarChord): void {
  const { duration, db = 0 } = intent;
  // The delay grows with the duration up to a limit: 0.001 at duration 0, 0.0015 at 0.1, and 0.002
  // from 0.2 on.
  const delay = intent.stringToStringDelay ?? 0.001 + Math.min(0.001, 0.005 * duration);
  const levels = stringLevels(intent, voicing);
  instructions.muteUnmatchedStrings(everyString, { fadeDuration: chokingFade });
  const range = soundingRange(levels);
  const last = range.at(-1) ?? 0;
  const fromEdge = range[0] === 0;
  let w = 0;
  for (const index of range) {
    const level = levels[index];
    if (level != null) {
      const character = voicing.strings[index]!;
      const offset = w * delay + (fromEdge && w > 0 ? delay : 0);
      const beatOffset = duration > 0 ? (w - last) * Math.min(0.002, 0.02 * duration) : 0;
      if (character === notPlayed)
        instructions.playSample(guitarSampleId(index, "F", "F"), { db: level + db, offset, beatOffset });
      else if (duration > 0) {
        const id = withAlternateTake(guitarSampleId(index, character, "Z"));
        // Very short chops are held a little longer: the mute and the release sample both move
        // back by 0.03, the latter starting 0.01 before the mute.
        const release = duration < 0.1 ? 0.03 : 0;
        instructions.playSample(id, { db: level + db, offset, beatOffset });
        instructions.muteSample(id, { beatOffset: duration, offset: release, fadeDuration: 0.03 });
        instructions.playSample(guitarSampleId(index, character, "L"), {
          db: level + db - 7,
          offset: release - 0.01,
          beatOffset: duration,
          attentuateBasedOnBeatOffset: true,
        });
      } else
        instructions.playSample(guitarSampleId(index, character, "C"), {
          db: db - 2,
          offset: 0.001 * w + (fromEdge && w > 0 ? 0.001 : 0),
        });
      w++;
    }
    w++;
  }
  // Only a chop without any duration gets the group noise on top of its single strings.
  if (duration === 0) groupNoise(instructions, levels, 2 * db + 8);
}

/** The level of each string, low E first; null is silent. */
function stringLevels(
  { bias, spread }: Of<"strum" | "chop" | "chick">,
  { strumSpec, shapeStrings }: GuitarChord,
): (number | null)[] {
  const substitute = bias === "jazzD" ? "bass" : bias === "jazzU" ? "mid" : undefined;
  // The substitute counts only when the shape has no ranks for the jazz bias itself. Any other
  // missing bias throws.
  const ranks = strumSpec.bias[bias] ?? (substitute && strumSpec.bias[substitute]);
  if (!ranks) throw new Error(`No bias found for ${bias}, shape ${shapeStrings}`);
  return ranks.map((rank, index) => {
    const level = levelWithinSpread(rank, spread, (fraction) => fraction > 0.25);
    return level === null ? null : level + strumSpec.stringVolumes[index]!;
  });
}

/** The strings from the first to the last that sounds, low E first. */
function soundingRange(levels: (number | null)[]): number[] {
  // Gaps inside are kept, since strokes pass over them: levels on indexes 2 and 4 alone give [2,
  // 3, 4]. All null gives an empty range.
  const sounding = levels.flatMap((level, index) => (level === null ? [] : [index]));
  if (sounding.length === 0) return [];
  return levels.map((_, index) => index).slice(sounding[0], sounding.at(-1)! + 1);
}

/** Damped strings recorded together: any pattern is folded onto the groups there are. */
const groupFolds = [
  ["XXXXXX", "+XXXX+"],
  ["+XXXXX", "+XXXX+"],
  ["XXXXX+", "XXXX++"],
  ["+XX+++", "XX++++"],
  ["X+X", "XXX"],
] as const;

function groupNoise(instructions: PlayerInstructionsArray, levels: (number | null)[], db: number): void {
  let pattern = levels.map((level) => (level === null ? "+" : "X")).join("");
  // Exactly one X splits the pattern into two parts, so a lone string is marked "F" and groups
  // "D". This is counted before folding, which only touches patterns with two or more.
  const mark = pattern.split("X").length === 2 ? "F" : "D";
  // A filled gap can make a group that has to be folded itself.
  for (const [from, to] of [...groupFolds, ...groupFolds]) pattern = pattern.replace(from, to);
  // For example "XXX+XX" has its gap filled to "XXXXXX" in the first pass and becomes "+XXXX+" in
  // the second, which names the sample "g+DDDD+ F".
  const sample = `g${pattern.replaceAll("X", mark)} F`;
  instructions.playSample(sample, { db: db - 4, offset: 0, beatOffset: 0 });
}
