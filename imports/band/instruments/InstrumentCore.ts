import type { TimeSignature } from "../../../types/TimeSignature";
import type { LinearizedMeasure } from "../../chart/LinearizedMeasure";
import type { PatternViz } from "./PatternVizCommand";
import type { SwingOption } from "./swingOptions";

/** A preset names only the settings it sets: setting key to stored form. */
export interface InstrumentPreset {
  name: string;
  settings: Readonly<Record<string, unknown>>;
}

export type SwingCategory = "none" | "normal" | "jazz" | "celtic" | "pop" | "latin";

export interface PlayingContext {
  /** The swing amount at the playing tempo. */
  swing: number;
  /** Seconds. */
  beatDuration: number;
}

/** A measure's intents: two slots a beat in meters of quarters (the beat and its "and"), one in meters of eighths. */
export type IntentSlots<Intent> = (Intent | null | undefined)[];

/** One playing style: a constant record. */
export interface InstrumentCore<Settings = any, Intent = any> {
  id: string;
  title?: string;
  timeSignatures: readonly TimeSignature[];
  /** What to play instead in another meter. A function, since such styles name each other. */
  equivilantCoresInOtherTimeSignatures?: () => Partial<Record<TimeSignature, InstrumentCore>>;
  /** The settings that the style's presets set; they decide which preset is shown as chosen. */
  linkedSettingsKeys: readonly string[];
  otherSettingsKeys: readonly string[];
  /** The family of voicings, for instruments that play chords. */
  chordStyle?: string;
  /** A style without one counts as "none". */
  swingCategory?: SwingCategory;
  defaultSwing?: SwingOption;
  presets: readonly InstrumentPreset[];
  /** Marks cell plans before the measures are played. */
  measurePreprocessing?(
    measures: readonly LinearizedMeasure[],
    settings: Settings,
    options: { noEmbellishments: boolean },
  ): void;
  processMeasure(
    measure: LinearizedMeasure,
    settings: Settings,
    context: PlayingContext,
  ): IntentSlots<Intent>;
  measurePostprocessing?(measures: readonly LinearizedMeasure[], settings: Settings): void;
  /** The style's rhythm picture: the same for the same settings. */
  generateViz(settings: Settings): PatternViz;
}
