import type { LinearizedMeasure } from "../../chart/LinearizedMeasure";
import { beatPlan } from "./beatPlans";
import type { BeatPlan } from "./beatPlans";

/** A cell with an effect sounds at most one stroke, on its first beat; its pattern is dropped. */
export function overlayEffects<Intent, Voicing>(
  measure: LinearizedMeasure,
  instrument: string,
  strokeFor: (effect: "diamond" | "stop", voicing: Voicing | null | undefined) => Intent,
): void {
  for (const beat of measure.beats) {
    const { effect } = beat.cell;
    if (!effect) continue;
    const plan = beatPlan<BeatPlan<Intent, Voicing>>(beat, instrument);
    plan.offbeatIntent = undefined;
    plan.onbeatIntent = beat.beatInCell > 0 || effect === "rest" ? undefined : strokeFor(effect, plan.chord);
  }
}
