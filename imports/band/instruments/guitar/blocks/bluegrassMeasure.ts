/*
 * Builds the eight strokes of a bar from one or two cells. Powers and spreads come from the
 * settings, are adjusted for leading notes, chord changes and bass runs, and end up in mutable
 * slots that each step refines. The order matters: powers are settled before a kind is chosen for
 * each slot, and run notes are marked before the levels are worked out, because the level depends
 * on the kind. The finished slots are then turned into intents.
 */
import type { LinearizedCell } from "../../../../chart/LinearizedCell";
import { lerp, randomPlusMinus } from "../../../../lib/numbers";
import { random } from "../../../../lib/random";
import { cellPlan } from "../../beatPlans";
import type { GuitarIntent } from "../GuitarIntent";
import type { GuitarCellPlan, RunIntervals } from "../GuitarPlans";
import type { GuitarSettings } from "../guitarSettingDefinitions";
import { bluegrassPatternLandscape } from "../patternLandscapes";
import { bluegrassSpreadGradients } from "../spreadGradients";
import {
  chooseKind,
  intentsOfSlots,
  markRunNotes,
  pickedBoomTrim,
  shapedSlots,
  variedPowers,
} from "./boomChuckSlots";
import type { Slot } from "./boomChuckSlots";

/**
 * One name for each eighth of the bar. Slots 0 and 4 are the booms, 2 and 6 the chucks, and odd
 * slots the up-strokes. The name at 4 gives way to the root when the bass does not alternate.
 */
export const fourFourBiases = [
  "root",
  "afterRoot",
  "chuck1",
  "afterChuck1",
  "fifth",
  "afterFifth",
  "chuck2",
  "afterChuck2",
] as const;

const soundChance = 0.3;
/** Up-strokes are left out when the band plays faster, the busiest first. */
const upstrokeLimits: Record<number, number> = { 1: 260, 3: 280, 5: 360, 7: 270 };

/** A bar of boom-chuck with up-strokes: eight slots. */
export function bluegrassMeasure(
  [first, second]: readonly [LinearizedCell, LinearizedCell?],
  settings: GuitarSettings,
): (GuitarIntent | undefined)[] {
  const firstPlan = cellPlan<GuitarCellPlan>(first, "guitar");
  const secondPlan: GuitarCellPlan = second ? cellPlan<GuitarCellPlan>(second, "guitar") : {};
  // The fifth needs a chord that carries on. If the second cell brings a new chord, its root has
  // to be heard first.
  const secondRoot = !settings.bassNotes.altBass || second?.beats[0]?.chordChanged ? "root" : "fifth";
  const powers = variedPowers(settings.circularStrumShape.powersForLandscape(bluegrassPatternLandscape));
  // Lifts the boom into a higher range but keeps its relative strength: a power of 0.5 becomes
  // 0.85.
  if (firstPlan.leadingNote) powers[0] = lerp(0.7, 1, powers[0]!);
  if (secondPlan.leadingNote) powers[4] = lerp(0.8, 1.1, powers[4]!);
  // A run in the first half lands on slot 4, so its arrival is stressed.
  if (firstPlan.bassRun) powers[4] = lerp(0.7, 1, powers[4]!);
  const slots = shapedSlots(
    powers,
    settings.brushiness.spreadsForGradients(bluegrassSpreadGradients),
    fourFourBiases.map((bias, i) => (i === 4 ? secondRoot : bias)),
    [0, 4],
  );
  // These names refer to the same objects as the list, so changing one changes the bar.
  const [s0, s1, s2, s3, s4, s5, s6, s7] = slots as [Slot, Slot, Slot, Slot, Slot, Slot, Slot, Slot];

  // With a single cell the middle of the bar takes over the shape of its end.
  if (!second) {
    Object.assign(s2, { power: s6.power, spread: s6.spread });
    Object.assign(s3, { power: s7.power, spread: s7.spread });
  }
  // A chuck between weak up-strokes is strummed wider.
  s2.spread = Math.max(2.2 - (s1.power + s3.power), s2.spread);
  // With both neighbours at 0.5 the spread is at least 1.2, and with both silent at least 2.2.
  s6.spread = Math.max(2.2 - (s5.power + s7.power), s6.spread);
  // A new root in mid-bar should sound almost like a downbeat, so slot 0 counts three times:
  // powers of 1 and 0.6 give 0.9.
  if (second?.beats[0]?.chordRootChanged) {
    s4.bias = "root";
    s4.power = (s4.power + 3 * s0.power) / 4;
    s4.spread = (s4.spread + 3 * s0.spread) / 4;
  }

  // Padded to eight entries, so that an index into the run is also an index into the slots.
  const run: RunIntervals = [
    ...fourNotes(firstPlan.bassRun?.intervals),
    ...fourNotes(secondPlan.bassRun?.intervals),
  ];
  if (firstPlan.bassRun) makeRoomForRun(slots, 0, run, firstPlan.bassRun.quarters);
  if (secondPlan.bassRun) makeRoomForRun(slots, 4, run, secondPlan.bassRun.quarters);

  slots.forEach((slot, i) => {
    if (i === 0) slot.kind = firstPlan.boomStrum ? "strum" : "pick";
    else if (i === 4) slot.kind = secondPlan.boomStrum ? "strum" : "pick";
    else slot.kind = chooseKind(slot, soundChance);
    slot.omitAboveTpm = upstrokeLimits[i];
  });
  markRunNotes(slots, run);

  const trim = pickedBoomTrim(settings);
  slots.forEach((slot, i) => {
    slot.db = levelOfSlot(slot, i, trim);
  });
  return intentsOfSlots(slots, {
    key: first.measure.key,
    run,
    settings,
    boomNotes: { 0: "root", 4: secondRoot },
    crosspick: (i, db) => ({ noteInSeries: i + 1, db: i % 2 === 1 ? db - 1 : db }),
  });
}

function fourNotes(intervals: RunIntervals = []): RunIntervals {
  return [0, 1, 2, 3].map((i) => intervals[i]);
}

/** The strokes around a run step back, and its notes come forward. */
function makeRoomForRun(slots: Slot[], start: number, run: RunIntervals, inQuarters: boolean): void {
  const [a, b, c, d] = slots.slice(start, start + 4) as [Slot, Slot, Slot, Slot];
  // Measured by the boom the run leads to. For the second half this wraps round to slot 0 of the
  // same bar, standing in for the next downbeat.
  const loudness = 0.5 + 0.5 * slots[(start + 4) % 8]!.power;
  if (inQuarters) {
    a.power = 0.85 * loudness;
    // The strokes between quarter notes vary at random and may fall below zero, but never exceed
    // the up-strokes of the bar's second half.
    b.power = Math.min(lerp(-0.3, 1, random()), slots[5]!.power);
    b.spread = Math.min(2, slots[5]!.spread);
    c.power = 0.93 * loudness;
    d.power = Math.min(lerp(-0.5, 0.6, random()), slots[7]!.power);
    d.spread = Math.min(2, slots[7]!.spread);
    b.bias = d.bias = "afterFifth";
    return;
  }
  // In eighths the first two slots change only where the run has a note, while the last two are
  // always set.
  if (run[start] !== undefined) a.power = 0.8 * loudness;
  if (run[start + 1] !== undefined) b.power = 0.7 * loudness;
  c.power = 0.9 * loudness;
  d.power = 0.85 * loudness;
}

function levelOfSlot({ power, kind }: Slot, i: number, trim: number): number {
  if (kind === "interval") return lerp(-7, 4, power) + trim;
  // The downbeat has no random variation, unlike most other strokes. The trim applies to picked
  // notes only: at power 0.5 a picked downbeat is at 0.5 dB plus trim, a strummed one at -4.
  if (i === 0) return kind === "pick" ? lerp(-5, 6, power) + trim : lerp(-10, 2, power);
  if (i === 4)
    return kind === "pick" ? lerp(-7, 4, power) + randomPlusMinus(1.5) + trim : lerp(-10, 2, power);
  return (i % 2 === 1 ? lerp(-15, -3, power) : lerp(-10, 3, power)) + randomPlusMinus(0.5);
}
