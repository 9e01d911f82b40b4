/*
 * Sets up the mandolin with its cores and settings, and has playMeasures turn measures into sample
 * instructions by way of intents. The core decides what is struck, while the callbacks given here
 * supply the mandolin's part: voicings for the chords, strokes for the held and stopped chords,
 * and the step from an intent and a voicing to instructions. The core's chord style also steers
 * the choice of voicing, so core and chord library must use the same style names.
 */
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { assignVoicings } from "../assignVoicings";
import type { BeatPlan } from "../beatPlans";
import { Instrument } from "../Instrument";
import type { InstrumentCore } from "../InstrumentCore";
import { overlayEffects } from "../overlayEffects";
import { playMeasures } from "../playMeasures";
import type { SwingOption } from "../swingOptions";
import { makeInstructionsFromMandolinIntent } from "./makeInstructionsFromMandolinIntent";
import { MandolinChordLibrary } from "./MandolinChordLibrary";
import type { MandolinChord } from "./MandolinChordLibrary";
import { ChopMandolinCore, JigChopMandolinCore, mandolinCores, WaltzChopMandolinCore } from "./mandolinCores";
import { MandolinActions } from "./MandolinIntent";
import type { MandolinIntent } from "./MandolinIntent";
import { mandolinSettingDefinitions } from "./mandolinSettingDefinitions";
import type { MandolinSettings } from "./mandolinSettingDefinitions";

/** Chops between the beats, and strokes around them. */
export class Mandolin extends Instrument<typeof mandolinSettingDefinitions> {
  constructor() {
    super({
      id: "mandolin",
      name: "Mandolin",
      shortCode: "m",
      cores: mandolinCores,
      fallbackCores: {
        "4/4": ChopMandolinCore,
        "3/4": WaltzChopMandolinCore,
        "6/8": JigChopMandolinCore,
        "9/8": JigChopMandolinCore,
      },
      settingDefinitions: mandolinSettingDefinitions,
    });
  }

  override processMeasures(
    measures: readonly LinearizedMeasure[],
    core: InstrumentCore<MandolinSettings>,
    settings: MandolinSettings,
    options: { swing: SwingOption; tpm: number },
  ): void {
    playMeasures<MandolinSettings, MandolinIntent, BeatPlan<MandolinIntent, MandolinChord>>(
      measures,
      core,
      settings,
      options,
      {
        instrument: this.id,
        // Its accents belong to the style; they stay when embellishments are off.
        noEmbellishments: false,
        // A chord with no voicing in the core's style still gets the library's first candidate;
        // undefined comes back only when there is no candidate at all.
        voiceChords: () =>
          assignVoicings(measures, this.id, (chord) =>
            MandolinChordLibrary.pickChord(chord, { style: core.chordStyle }),
          ),
        overlayEffects: (measure) => overlayEffects(measure, this.id, strokeForEffect),
        // Without a voicing there are no frets to look up, so the intent yields nothing, not even
        // its pick noise.
        makeInstructions: (intent, { chord }) =>
          chord ? makeInstructionsFromMandolinIntent(intent, chord) : [],
      },
    );
  }
}

/** A held chord rings; a stop silences every string. */
function strokeForEffect(effect: "diamond" | "stop"): MandolinIntent {
  // The downstroke has no duration and so takes the long default, ringing on. The chop's default
  // duration is 0, which leaves its pick noise and the muting of the strings; the spread then has
  // no effect.
  const options = { chordSpread: 3, db: 0 };
  return effect === "diamond" ? MandolinActions.downstroke(options) : MandolinActions.chop(options);
}
