import type { PlayerInstruction } from "../../../types/PlayerInstruction";
import type { LinearizedMeasure } from "../../chart/LinearizedMeasure";
import { safeCallback } from "../../lib/safeCallback";
import { safeExecute } from "../../lib/safeExecute";
import { beatPlan } from "./beatPlans";
import type { BeatPlan } from "./beatPlans";
import type { InstrumentCore, IntentSlots } from "./InstrumentCore";
import type { InstrumentTimingSetting } from "./settings/InstrumentTimingSetting";
import { offbeatPosition } from "./swingOptions";
import type { SwingOption } from "./swingOptions";

/** What differs between instruments that turn a style's slots into instructions. */
export interface MeasurePlayer<Intent, Plan extends BeatPlan<Intent>> {
  instrument: string;
  noEmbellishments: boolean;
  /** Gives every beat its voicing, before the style looks at them. */
  voiceChords?(measures: readonly LinearizedMeasure[]): void;
  /** Puts the chart's rests, stops and held chords over the pattern. */
  overlayEffects?(measure: LinearizedMeasure): void;
  makeInstructions(intent: Intent, plan: Plan): PlayerInstruction[];
}

/** Plays one run of measures in one style: a failing measure is reported and left out, the others go on. */
export function playMeasures<
  Settings extends { timing: InstrumentTimingSetting },
  Intent,
  Plan extends BeatPlan<Intent>,
>(
  measures: readonly LinearizedMeasure[],
  core: InstrumentCore<Settings, Intent>,
  settings: Settings,
  { swing, tpm }: { swing: SwingOption; tpm: number },
  player: MeasurePlayer<Intent, Plan>,
): void {
  const context = { swing: swing.formula(tpm), beatDuration: 60 / tpm };
  player.voiceChords?.(measures);
  safeExecute(() =>
    core.measurePreprocessing?.(measures, settings, { noEmbellishments: player.noEmbellishments }),
  );
  const plan = safeCallback((measure: LinearizedMeasure) => {
    distributeSlots(core.processMeasure(measure, settings, context), measure, player.instrument);
    player.overlayEffects?.(measure);
  }, undefined);
  measures.forEach((measure) => plan(measure));
  safeExecute(() => core.measurePostprocessing?.(measures, settings));
  const apply = safeCallback(
    (measure: LinearizedMeasure) => applyIntents(measure, context.swing, settings.timing, player),
    undefined,
  );
  measures.forEach((measure) => apply(measure));
}

/** Lays a measure's slots onto its beats; slots beyond them are never heard. */
export function distributeSlots<Intent>(
  slots: IntentSlots<Intent>,
  measure: LinearizedMeasure,
  instrument: string,
): void {
  const slotsPerBeat = measure.timeSignature.endsWith("8") ? 1 : 2;
  measure.beats.forEach((beat, index) => {
    const plan = beatPlan<BeatPlan<Intent>>(beat, instrument);
    plan.onbeatIntent = slots[index * slotsPerBeat];
    if (slotsPerBeat === 2) plan.offbeatIntent = slots[index * 2 + 1];
  });
}

export function applyIntents<Intent, Plan extends BeatPlan<Intent>>(
  measure: LinearizedMeasure,
  swingAmount: number,
  timing: InstrumentTimingSetting,
  player: Pick<MeasurePlayer<Intent, Plan>, "instrument" | "makeInstructions">,
): void {
  const offbeat = offbeatPosition(swingAmount);
  measure.beats.forEach((beat, index) => {
    const plan = beatPlan<Plan>(beat, player.instrument);
    const played: PlayerInstruction[] = [];
    const play = (intent: Intent | null | undefined, shift: number) => {
      if (intent == null) return;
      // They were made for this beat alone, so they can be moved where they are.
      for (const instruction of player.makeInstructions(intent, plan)) {
        instruction.beatOffset = (instruction.beatOffset ?? 0) + shift;
        played.push(instruction);
      }
    };
    play(plan.onbeatIntent, timing.adjustmentFor(measure.timeSignature, index));
    play(plan.offbeatIntent, offbeat);
    beat.playerInstructions[player.instrument] = played;
  });
}
