/*
 * Supplies the choices and wording for the key-change settings. Major and minor songs get the same
 * four key choices with different examples, while the interval and repetition lists serve both.
 */
import type { ModulationKeys } from "./AutoModulateSettings";

/** A text that may end in a chord, which is drawn as one. */
export interface TextWithChord {
  text: string;
  chord?: string;
}

export interface ModulationKeysOption {
  value: ModulationKeys;
  /** Within the sentence that describes the setting. */
  caption: TextWithChord;
  /** In the menu. */
  label: TextWithChord;
}

/**
 * The chord in oneMore stands apart from the text so that it can be drawn. It has to agree with
 * the extra key that keysByInterval admits: Bb for major, F# for minor.
 */
function keyOptions(naturalKeys: string, oneMore: string): ModulationKeysOption[] {
  return [
    { value: "a", caption: { text: "all 12 keys" }, label: { text: "All 12 keys" } },
    { value: "n", caption: { text: "the natural keys" }, label: { text: `Natural keys (${naturalKeys})` } },
    {
      value: "n+",
      caption: { text: "the natural keys + ", chord: oneMore },
      label: { text: "Natural keys + ", chord: oneMore },
    },
    { value: "c", caption: { text: "a custom sequence:" }, label: { text: "Custom sequence" } },
  ];
}

export const autoModulateOptionsForMajorKeys = keyOptions("C D E F G A B", "Bb");
export const autoModulateOptionsForMinorKeys = keyOptions("Am Bm Cm...Gm", "F#m");

export const autoModulateOptionsForInc = [
  { value: 1, label: "up a key" },
  { value: -1, label: "down a key" },
  { value: 5, label: "to the relative fourth" },
  { value: 7, label: "to the relative fifth" },
] as const;

/**
 * Offers 1 to 9, the range that the setting accepts; index 2 reads "every 3 reps".
 */
export const autoModulateOptionsForReps = Array.from({ length: 9 }, (_, index) => ({
  value: index + 1,
  label: index === 0 ? "every repetition" : `every ${index + 1} reps`,
}));
