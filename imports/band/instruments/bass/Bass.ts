/*
 * Binds the bass styles and their settings to the shared playing routine. The constructor hands
 * the base class the styles, a fallback for each meter and the setting definitions;
 * processMeasures then passes the chosen style to playMeasures, together with the function that
 * turns bass intents into instructions.
 */
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { Instrument } from "../Instrument";
import type { InstrumentCore } from "../InstrumentCore";
import { playMeasures } from "../playMeasures";
import type { SwingOption } from "../swingOptions";
import { BasicBassCore, BasicJigBassCore, BasicWaltzBassCore, bassCores } from "./bassCores";
import { bassSettingDefinitions } from "./bassSettingDefinitions";
import type { BassSettings } from "./bassSettingDefinitions";
import { makeInstructionsFromBassIntent } from "./makeInstructionsFromBassIntent";

/** The upright bass. Its styles read rests, stops and held chords themselves. */
export class Bass extends Instrument<typeof bassSettingDefinitions> {
  /**
   * The jig style lists only 6/8 but also serves as the 9/8 fallback: it builds its slots from
   * whatever cells and beats a measure has, so a longer bar fits.
   */
  constructor() {
    super({
      id: "bass",
      name: "Bass",
      shortCode: "b",
      cores: bassCores,
      fallbackCores: {
        "4/4": BasicBassCore,
        "3/4": BasicWaltzBassCore,
        "6/8": BasicJigBassCore,
        "9/8": BasicJigBassCore,
      },
      settingDefinitions: bassSettingDefinitions,
    });
  }

  override processMeasures(
    measures: readonly LinearizedMeasure[],
    core: InstrumentCore<BassSettings>,
    settings: BassSettings,
    options: { swing: SwingOption; tpm: number },
  ): void {
    playMeasures(measures, core, settings, options, {
      instrument: this.id,
      noEmbellishments: this.noEmbellishments(),
      makeInstructions: makeInstructionsFromBassIntent,
    });
  }
}
