/*
 * Connects the guitar to the shared playing code. The constructor hands its cores, a fallback core
 * for each of four time signatures and its setting definitions to the base class. Choosing a style
 * goes out as one updatedData event, while playing passes the measures to playMeasures together
 * with callbacks that voice the chords, overlay effects and turn intents into instructions.
 */
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { Instrument } from "../Instrument";
import type { InstrumentCore } from "../InstrumentCore";
import { playMeasures } from "../playMeasures";
import type { SwingOption } from "../swingOptions";
import { assignGuitarChords } from "./assignGuitarChords";
import { BoomChuckGuitarCore, BoomChuckWaltzGuitarCore } from "./cores/boomChuckCores";
import { CelticJigGuitarCore, CelticSlipJigGuitarCore } from "./cores/celticCores";
import { guitarCores } from "./guitarCores";
import type { GuitarIntent } from "./GuitarIntent";
import type { GuitarBeatPlan } from "./GuitarPlans";
import { guitarSettingDefinitions } from "./guitarSettingDefinitions";
import type { GuitarSettings } from "./guitarSettingDefinitions";
import { makeInstructionsFromGuitarIntent } from "./makeInstructionsFromGuitarIntent";
import { overlayMeasureEffectsForGuitar } from "./overlayMeasureEffectsForGuitar";

/** The rhythm guitar. */
export class Guitar extends Instrument<typeof guitarSettingDefinitions> {
  constructor() {
    super({
      id: "guitar",
      name: "Guitar",
      shortCode: "g",
      cores: guitarCores,
      fallbackCores: {
        "4/4": BoomChuckGuitarCore,
        "3/4": BoomChuckWaltzGuitarCore,
        "6/8": CelticJigGuitarCore,
        "9/8": CelticSlipJigGuitarCore,
      },
      settingDefinitions: guitarSettingDefinitions,
    });
  }

  /** A style of another feel brings its own swing for the whole band, if the guitar plays at all. */
  override loadCoreAndPreset(core: InstrumentCore, presetSettings: Readonly<Record<string, unknown>>): void {
    // A missing category counts as "none" on both sides, so going from no core at all to a core
    // without a category is no change and leaves the band's swing alone.
    const swingChanges = (core.swingCategory ?? "none") !== (this.core()?.swingCategory ?? "none");
    // Core, settings and swing travel in one event, so a listener does not see the new style with
    // the old swing. The swing key is left out, not sent empty, when it should stay as it is.
    this.emit("updatedData", {
      g_c: core.id,
      ...this.serializePresetSettings(presetSettings),
      ...(this.enabled() && swingChanges && core.defaultSwing ? { sw: core.defaultSwing.id } : {}),
    });
  }

  override processMeasures(
    measures: readonly LinearizedMeasure[],
    core: InstrumentCore<GuitarSettings>,
    settings: GuitarSettings,
    options: { swing: SwingOption; tpm: number },
  ): void {
    const { openVoicings } = settings;
    playMeasures<GuitarSettings, GuitarIntent, GuitarBeatPlan>(measures, core, settings, options, {
      instrument: this.id,
      noEmbellishments: this.noEmbellishments(),
      voiceChords: () => assignGuitarChords({ measures, openVoicings, chordStyle: core.chordStyle }),
      overlayEffects: overlayMeasureEffectsForGuitar,
      // A beat without a chord yields an empty list, so an intent planned there stays silent.
      makeInstructions: (intent, { chord }) => (chord ? makeInstructionsFromGuitarIntent(intent, chord) : []),
    });
  }
}
