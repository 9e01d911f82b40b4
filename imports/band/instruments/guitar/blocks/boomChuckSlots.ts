import { lerp, randomPlusMinus } from "../../../../lib/numbers";
import { random } from "../../../../lib/random";
import { GuitarActions } from "../GuitarIntent";
import type { GuitarIntent } from "../GuitarIntent";
import type { RunIntervals } from "../GuitarPlans";
import type { GuitarSettings } from "../guitarSettingDefinitions";

const { bassNote, crosspick, pickSpecified, strumDown, strumUp } = GuitarActions;

/** What a slot of a boom-chuck measure does. */
export type SlotKind = "pick" | "strum" | "interval" | "silent";

/** One slot while a measure is being worked out: even ones are down-strokes on the beat, odd ones up-strokes. */
export interface Slot {
  /** How strongly it is played: 0 to 1, or a little beyond. */
  power: number;
  /** How many strings a strum reaches. */
  spread: number;
  bias: string;
  kind: SlotKind;
  db: number;
  omitAboveTpm?: number;
}

/** A strum of fewer strings than this is a picked note. */
const narrowest = 1.3;

/** Strong slots always sound, weak ones now and then. */
export function chooseKind({ power, spread }: Slot, chance: number): SlotKind {
  const sounds = power > 0.05 && power - 0.05 > chance * random();
  return sounds ? (spread > narrowest ? "strum" : "pick") : "silent";
}

/** The powers of a feel, each varied a little. */
export function variedPowers(powers: readonly number[]): number[] {
  return powers.map((power) => power + randomPlusMinus(0.04));
}

/** The slots of these powers and a brushiness: the stronger a stroke, the wider. */
export function shapedSlots(
  powers: readonly number[],
  spreads: readonly number[],
  biases: readonly string[],
  steadySpreads: readonly number[],
): Slot[] {
  return powers.map((power, i) => {
    const spread = spreads[i]! * lerp(0.5, 1, power) + (steadySpreads.includes(i) ? 0 : randomPlusMinus(0.3));
    return { power, spread, bias: biases[i]!, kind: "silent", db: 0 };
  });
}

/** Slots that hold a note of a bass run play it. */
export function markRunNotes(slots: Slot[], run: RunIntervals): void {
  slots.forEach((slot, i) => {
    if (run[i] !== undefined) slot.kind = "interval";
  });
}

/** Picked booms are softened the less the style strums. */
export function pickedBoomTrim({ brushiness }: GuitarSettings): number {
  return lerp(-3, 0, Math.min(1, 2 * brushiness.value));
}

/** The intents of the slots. `boom` makes the picked boom of a slot, or nothing where single notes are cross-picked. */
export function intentsOfSlots(
  slots: readonly Slot[],
  options: {
    key: string;
    run: RunIntervals;
    settings: GuitarSettings;
    boomNotes: Readonly<Record<number, "root" | "fifth">>;
    crosspick(slot: number, db: number): { noteInSeries: number; db: number };
  },
): (GuitarIntent | undefined)[] {
  return slots.map(({ kind, db, bias, spread, omitAboveTpm }, i) => {
    const boom = options.boomNotes[i];
    switch (kind) {
      case "silent":
        return undefined;
      case "interval":
        return pickSpecified(
          options.settings.openVoicings.intervalStringFretInKey(options.key, options.run[i]!),
          {
            db,
          },
        );
      case "pick":
        return boom ? bassNote(boom, { db }) : crosspick(options.crosspick(i, db));
      case "strum":
        return (i % 2 === 0 ? strumDown : strumUp)(bias, {
          spread,
          db,
          ...(omitAboveTpm === undefined ? {} : { omitAboveTpm }),
        });
    }
  });
}
