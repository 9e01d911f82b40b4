/** A part in square brackets is left out on narrow screens. */
export interface PreferenceSetting {
  /**
   * Optional, because some entries, such as the muted ones, have none.
   */
  label?: string;
  help?: string;
  /** For a user who never set it. */
  default: unknown;
  /** Stands in place of `default` where that follows from other preferences. */
  defaultFunc?: (get: (key: string) => unknown) => unknown;
  /**
   * The three numbers describe a slider. `UserPreferences.set` does not hold a value against them,
   * so a caller that sets one directly must keep to the range itself.
   */
  min?: number;
  max?: number;
  step?: number;
  /** The text beside a slider. */
  displayFunc?: (value: number) => string;
}

/**
 * Rounding takes off what floating point leaves behind: 0.55 * 100 comes out slightly above 55 and
 * still reads "55%".
 */
const percent = (value: number) => `${Math.round(value * 100)}%`;

/**
 * The sign picks the side and the distance from zero gives the percent: 0.3 is "30% R" and -1 is
 * "100% L". Only an exact zero is "center"; 0.004 would read "0% R".
 */
function sideOfPan(value: number): string {
  return value === 0 ? "center" : `${Math.round(Math.abs(value) * 100)}% ${value > 0 ? "R" : "L"}`;
}

/**
 * Shared by the instruments and the count-in, so a change here reaches them all. The range ends at
 * 0.1, not at silence; `clickVolume` copies the object and lowers that end to 0.
 */
const volume = { label: "Volume", default: 1, min: 0.1, max: 1, step: 0.05, displayFunc: percent };
/**
 * The numeric default matters beyond its value: it is what makes `UserPreferences.set` turn a
 * slider's text such as "-0.3" into a number.
 */
const pan = { label: "Pan", default: 0, min: -1, max: 1, step: 0.1, displayFunc: sideOfPan };
/**
 * One object stands behind four keys, and the freeze below does not reach into it, so writing to
 * it would change all four.
 */
const muted = { default: false };

/**
 * `satisfies` checks each entry against `PreferenceSetting` but keeps the exact keys and the types
 * of the defaults, from which the types further down are derived. The type of a default also
 * counts at run time, since text is converted to a number only where the default is one. Changing
 * a default from "2" to 2 would therefore change what gets stored.
 */
export const preferenceSettings = Object.freeze({
  chordSystem: { label: "Show chords as:", default: "letters" },
  chordRepeatedColor: { label: "Shading [for repeated chords]", default: "darkgray" },
  chordRepeatedSlash: {
    label: "Use slashes",
    help: "Only write the chord in when it changes, otherwise use a slash.",
    default: false,
  },
  chordRepeatedOnePerBar: {
    label: "One chord per bar [(if possible)]",
    help: "Offers a cleaner look by leaving out the second chord in each bar (unless there’s a chord change).",
    default: false,
  },
  countInEnabled: {
    label: "Enable count-ins",
    help: "Turns on/off the “1, 2, 3, 4” count-in you hear when you first hit play.",
    default: true,
  },
  countInEveryTime: {
    label: "Count [into] every repetition",
    help: "Do a count-in every time the song or looped section repeats.",
    default: false,
  },
  countInSpeak: { label: "Spoken count", help: "E.g., “1, 2, 3, 4...”", default: true },
  countInDampenedStrum: {
    label: "Dampened strum",
    help: "Strum with strings dampened during the count-in.",
    default: true,
  },
  countInDouble: {
    label: "Double-length count[-in]",
    help: "Extend the count-in so that you have more time to get ready before the strumming starts.",
    default: false,
  },
  countInVolume: volume,
  guitarVolume: volume,
  bassVolume: volume,
  mandolinVolume: volume,
  feetVolume: volume,
  guitarPan: pan,
  bassPan: pan,
  mandolinPan: pan,
  feetPan: pan,
  guitarMuted: muted,
  bassMuted: muted,
  mandolinMuted: muted,
  feetMuted: muted,
  clickFeaturePreview: {
    label: "Metronome feature preview",
    help:
      "Adds a “Metronome” option to the right-side menu on song pages, which lets you toggle a click track or " +
      "metronome that is heard with song playback. This is an early feature preview, subject to change.",
    default: false,
  },
  clickEnabled: { label: "Enable metronome w/playback", default: false },
  clickFreqStd: {
    label: "Clicks per measure",
    help:
      'The number of clicks in each measure. "Follow band swing" uses the "Upstroke swing" setting from ' +
      "Band Settings.",
    default: "2",
    // Runs at each read for which nothing is stored, so the answer changes with the tempo unit
    // until the user picks a number of clicks. With nothing stored for the unit either, its
    // default of 2 leads to "2"; any other unit leads to "4". The comparison with a number also
    // holds for a unit set as text, because `UserPreferences.set` converts it.
    defaultFunc: (get) => (get("tpbStandard") === 2 ? "2" : "4"),
  },
  clickFreqWaltz: {
    label: "Clicks per measure",
    help:
      'The number of clicks in each measure of 3/4 time. "Follow band swing" uses the "Upstroke swing" setting ' +
      "from Band Settings.",
    default: "3",
    // The default unit of 1 gives "3" clicks; a unit of 3 gives "1".
    defaultFunc: (get) => (get("tpbWaltzes") === 3 ? "1" : "3"),
  },
  clickFreqJig: {
    label: "Clicks per measure",
    help: "The number of clicks in each measure. This setting only applies when in 6/8 time.",
    default: "2",
  },
  clickFreqSlipJig: {
    label: "Clicks per measure",
    help: "The number of clicks in each measure. This setting only applies when in 9/8 time.",
    default: "3",
  },
  clickSound: { label: "Sound", default: "block" },
  clickVolume: { ...volume, min: 0 },
  clickMuteBand: { label: "Mute the band", default: false },
  recorder: {
    label: "Backing track recorder",
    help:
      "Adds a “Download” option to the right-side menu on song pages, where you can record Quaver Mill's output " +
      "(not your mic) and download to MP3. Only available in the web browser, not the mobile apps.",
    default: undefined,
  },
  footOutShortcut: {
    label: '"Foot out" shortcut',
    help:
      'Gives the spacebar double duty as a "Foot out" key. Tapping it during playback tells the app to finish ' +
      "the song at the end of the current rep. (Tap again to end immediately)",
    default: false,
  },
  asReset: {
    label: "Auto-Speedup BPM reset",
    help: "Set the tempo back to the starting speed after ending a song when Auto-Speedup is enabled.",
    default: false,
  },
  amReset: {
    label: "Auto-Modulate key reset",
    help: "Set the key back to the original key after ending a song when Auto-Modulate is enabled.",
    default: false,
  },
  haye: { label: "Hear As You Edit", help: "", default: false },
  tpbStandard: { label: "Show standard time BPMs as", default: 2 },
  tpbWaltzes: { label: "Show waltz BPMs as", default: 1 },
  monospaceNotepad: {
    label: "Notepad editor monospace font",
    help:
      "Renders all text in each song’s Notepad in a monospace font. You can also make a certain block monospace " +
      "by putting three backticks (```) on their own line before and after the area you want to be monospace.",
    default: false,
  },
  doubleTapPlayFromHere: {
    label: "Two taps on chord to start playing",
    help:
      "By default, you can tap on any chord to start playing from that point. Turning this on requires you to " +
      "double-tap on the chord to start playing when using a touchscreen or mobile device. This makes it less " +
      "likely that you will accidentally start playback.",
    default: false,
  },
  expandedChordTypeGroups: { label: "Expanded chord type groups", default: [] as readonly string[] },
  notesPosition: { label: "Notes position", default: undefined },
} satisfies Record<string, PreferenceSetting>);

/**
 * Derived from the object, so a new setting becomes a valid key just by being added there.
 */
export type PreferenceKey = keyof typeof preferenceSettings;

/** A click code names how many clicks a measure gets; 2 and "2" are the same code. */
type ClickCode = string | number;

/**
 * Keys whose default says too little about their values. A default of undefined would allow
 * nothing but undefined, and clicks have text as their default but may be stored as numbers.
 */
interface SpecialValues {
  clickFreqStd: ClickCode;
  clickFreqWaltz: ClickCode;
  clickFreqJig: ClickCode;
  clickFreqSlipJig: ClickCode;
  recorder: boolean | null | undefined;
  notesPosition: "top" | "side" | "bottom" | null | undefined;
}

/**
 * The table above goes first and the default's type is used otherwise: `recorder` may be a boolean
 * or null, while `guitarVolume` is a number because its default is 1.
 */
export type PreferenceValue<Key extends PreferenceKey> = Key extends keyof SpecialValues
  ? SpecialValues[Key]
  : (typeof preferenceSettings)[Key]["default"];

/**
 * Narrows an unknown value, so that it can be passed on as a key without a cast. `Object.hasOwn`
 * refuses inherited names such as "toString", which `in` would accept.
 */
export function isPreferenceKey(key: unknown): key is PreferenceKey {
  return typeof key === "string" && Object.hasOwn(preferenceSettings, key);
}
