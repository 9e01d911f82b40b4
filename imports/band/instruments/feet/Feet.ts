/*
 * Defines the foot percussion instrument and runs its cores over the measures. For each measure
 * the core first writes taps onto the beats, then the timing setting shifts those that sit on the
 * beat. The downbeat core is the fallback in every meter.
 */
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { safeCallback } from "../../../lib/safeCallback";
import { Instrument } from "../Instrument";
import type { InstrumentCore } from "../InstrumentCore";
import type { SwingOption } from "../swingOptions";
import { DownbeatFeetCore, feetCores } from "./feetCores";
import { feetSettingDefinitions } from "./feetSettingDefinitions";
import type { FeetSettings } from "./feetSettingDefinitions";

/** Foot percussion: stomps, flams and toe taps. */
export class Feet extends Instrument<typeof feetSettingDefinitions> {
  constructor() {
    super({
      id: "feet",
      name: "Feet",
      shortCode: "f",
      cores: feetCores,
      fallbackCores: {
        "4/4": DownbeatFeetCore,
        "3/4": DownbeatFeetCore,
        "6/8": DownbeatFeetCore,
        "9/8": DownbeatFeetCore,
      },
      settingDefinitions: feetSettingDefinitions,
    });
  }

  override processMeasures(
    measures: readonly LinearizedMeasure[],
    core: InstrumentCore<FeetSettings>,
    settings: FeetSettings,
    { swing, tpm }: { swing: SwingOption; tpm: number },
  ): void {
    // At a tpm of 120 a beat lasts 60 / 120 = 0.5.
    const context = { swing: swing.formula(tpm), beatDuration: 60 / tpm };
    const play = safeCallback((measure: LinearizedMeasure) => {
      // Must come before the shift, because the core replaces the taps of the beats it plays and
      // the shift works on what it finds there.
      core.processMeasure(measure, settings, context);
      shiftTaps(measure, settings);
    }, undefined);
    measures.forEach((measure) => play(measure));
  }
}

/** Taps on the beat follow the timing setting like everybody's on-beat strokes. */
function shiftTaps(measure: LinearizedMeasure, { timing }: FeetSettings): void {
  measure.beats.forEach((beat, index) => {
    const shift = timing.adjustmentFor(measure.timeSignature, index);
    if (shift === 0) return;
    // Only taps without an offset are moved; an offbeat tap already carries its swung position and
    // keeps it. Beats without feet are passed over.
    for (const tap of beat.playerInstructions.feet ?? []) tap.beatOffset ??= shift;
  });
}
