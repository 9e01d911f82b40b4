/*
 * Builds the slots of the chop styles: lists of intents in playing order, with undefined for a
 * rest. Two indices from 0 to 2, intensity and sustain, pick values from small tables, and the
 * planned accent strengths blend between a weak and a strong end. Random parts are drawn on each
 * call, so a caller that wants identical strokes must reuse one intent.
 */
import type { LinearizedCell } from "../../../chart/LinearizedCell";
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { lerp, randomPlusMinus } from "../../../lib/numbers";
import { random } from "../../../lib/random";
import { cellPlan } from "../beatPlans";
import type { MandolinCellPlan } from "./MandolinCellPlan";
import { MandolinActions } from "./MandolinIntent";
import type { MandolinBias, MandolinIntent } from "./MandolinIntent";
import type { MandolinSettings } from "./mandolinSettingDefinitions";

const { chop, downstroke, upstroke } = MandolinActions;

export type MandolinSlots = (MandolinIntent | undefined)[];

const attacks = ["soft", "normal", "hard"] as const;

/** A chop as hard and as dry as the settings ask; the mostly dry one differs between styles. */
export function chopAsSet(
  { chopDynamics: { intensityIndex: i, sustainIndex: s } }: MandolinSettings,
  { mostlyDry, longer = false }: { mostlyDry: { duration: number; attenuation: number }; longer?: boolean },
): MandolinIntent {
  // Intensity 1 and sustain 1 with an attenuation of -6 give 0 dB, a spread from 2 to 2.75 and
  // strings at -1 - 6 = -7 dB. Sustain 0 means no ringing strings, unless `longer` lifts the
  // duration, and only that, to the mostly dry one.
  return chop({
    db: [1, 0, -4][s]!,
    attack: attacks[i],
    chordSpread: 0.75 * random() + [1.5, 2.25, 3.2][i]! + [0, -0.25, 0.5][s]!,
    chordDuration: [0, mostlyDry.duration, 0.2][Math.max(s, longer ? 1 : 0)]!,
    chordAttenuation: [-3, -1, 0][i]! + [-9, mostlyDry.attenuation, 4][s]!,
  });
}

/** Off-beat chops with the accents planned for each cell: four slots a cell. */
export function standardChopMeasure(
  cells: readonly (LinearizedCell | undefined)[],
  settings: MandolinSettings,
): MandolinSlots {
  const i = settings.chopDynamics.intensityIndex;
  const s = settings.chopDynamics.sustainIndex;
  return cells.flatMap((cell, index) => {
    // A missing cell gets an empty plan and still fills its four slots with a plain chop, so the
    // measure keeps its length.
    const plan: MandolinCellPlan = cell ? cellPlan<MandolinCellPlan>(cell, "mandolin") : {};
    const { downstroke: x, upstrokeFill: y, secondUpstroke: z } = plan;
    // The chop is in the third slot, with the accents around it. A strength of 0 counts as no
    // accent, and an up-stroke above 0.7 makes the following chop ring longer.
    return [
      x ? accentDownstroke(x, i, index === 1) : undefined,
      y ? upstrokeFill(y, i, s) : undefined,
      chopAsSet(settings, { mostlyDry: { duration: 0.025, attenuation: -6 }, longer: (y ?? 0) > 0.7 }),
      z ? secondUpstroke(z, i) : undefined,
    ];
  });
}

function accentDownstroke(x: number, i: number, second: boolean): MandolinIntent {
  // At strength 0.5 and intensity 1, the first cell gets -1 - 5 = -6 dB, velocity 2.7 rounded to 3
  // and strings 6.5 dB lower. The velocity must be whole because it becomes part of a sample code.
  return downstroke({
    db: lerp(-2, second ? -1 : 0, x) - 5,
    velocity: Math.round(lerp([0.4, 1.4, 2.4][i]!, [3, 4, 5][i]!, x)),
    chordSpread: lerp([1.1, 1.4, 2.5][i]!, [1.9, 2.4, 3.1][i]!, x) + randomPlusMinus(second ? 0.2 : 0.3),
    chordAttenuation: lerp(second ? -15 : -13, 0, x),
  });
}

function upstrokeFill(y: number, i: number, s: number): MandolinIntent {
  // Only a strong fill at normal or hard intensity may favour the high strings, in about seven
  // cases of ten.
  const bright = i > 0 && y > 0.6;
  const bias: MandolinBias = bright
    ? random() < 0.7
      ? "high"
      : "midHigh"
    : random() < 0.5
      ? "midLow"
      : "midHigh";
  return upstroke({
    db: lerp(-4, 0, y),
    bias,
    velocity: Math.round(lerp([1, 1.6, 2.8][i]!, [2.4, 3.2, 4][i]!, y)),
    chordSpread: lerp([1.1, 1.8, 2.5][i]!, [1.9, 2.8, 3.5][i]!, y) + randomPlusMinus(0.5),
    chordAttenuation: lerp(-15, -4, y) + [-4, -2, 0][s]!,
  });
}

/** Only its pick is heard. */
function secondUpstroke(z: number, i: number): MandolinIntent {
  // The duration of 0 keeps the strings out, so the velocity and the level, varied by up to 2 dB
  // either way, are all that shape it.
  return upstroke({
    db: lerp(-6, -2, z) + randomPlusMinus(2),
    bias: "midHigh",
    velocity: Math.round(lerp([1, 1.3, 1.8][i]!, [2.2, 2.6, 3][i]!, z)),
    chordDuration: 0,
    chordSpread: 0,
  });
}

/** Each chord of a split cell is heard briefly. */
export function standardChopSplitCell({ beats }: LinearizedCell): MandolinSlots {
  // Two slots for each beat, so a cell split into two beats is as long as a standard cell.
  return beats.flatMap(() => [
    downstroke({ db: -3, velocity: 3, chordSpread: 1.8, chordDuration: 0.03 }),
    undefined,
  ]);
}

/** The last measure: one short stroke, then the final chord. */
export function endingStandardChopMeasure({ cells: [cell] }: LinearizedMeasure): MandolinSlots {
  if (!cell) return [];
  // Both branches fill two slots a beat, which puts the final chord right after the first cell:
  // with two beats, one stroke, three rests, then the chord in the fifth slot.
  const opening = cell.split
    ? standardChopSplitCell(cell)
    : [
        downstroke({ db: -3, velocity: 3, chordSpread: 1.7, chordDuration: 0.03 }),
        ...new Array<undefined>(2 * cell.beats.length - 1).fill(undefined),
      ];
  return [...opening, downstroke({ db: 0, velocity: 3, chordSpread: 4 })];
}
