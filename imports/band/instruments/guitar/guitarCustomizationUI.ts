/*
 * Describes, for each guitar setting, which panel edits it and how its current value is summed up
 * in a short status row. The table at the end ties a setting key to a panel component and a
 * getRowStatus function. Those functions only read the setting, plus the core or the current key
 * where the wording depends on it. Numeric settings are turned into words through the small lookup
 * tables at the top, and several others borrow the caption of their closest preset.
 */
import { capitalize, decapitalize } from "../../../lib/text";
import { timingRowStatusGetter } from "../SettingCustomization";
import type { RowStatusContext, SettingCustomization, SettingRowStatus } from "../SettingCustomization";
import { sustainStatusText } from "../settings/sustainCaptions";
import { patternLandscapeForGuitarCore } from "./patternLandscapes";
import type { GuitarBassNotesSetting } from "./settings/GuitarBassNotesSetting";
import type { GuitarBassRunsSetting } from "./settings/GuitarBassRunsSetting";
import type { GuitarBoomChuckBalanceSetting } from "./settings/GuitarBoomChuckBalanceSetting";
import type { GuitarBrushinessSetting } from "./settings/GuitarBrushinessSetting";
import type { GuitarCircularStrumShapeSetting } from "./settings/GuitarCircularStrumShapeSetting";
import { GuitarDampenedSustainSetting } from "./settings/GuitarDampenedSettings";
import type {
  GuitarDampenedBackbeatSetting,
  GuitarDampenedFillsSetting,
  GuitarDampenedOnbeatsSetting,
  GuitarDampenedUpstrokePatternSetting,
} from "./settings/GuitarDampenedSettings";
import type { GuitarOpenVoicingsSetting } from "./settings/GuitarOpenVoicingsSetting";
import type { GuitarSyncopatedLeadingNotesSetting } from "./settings/GuitarSyncopatedLeadingNotesSetting";

/**
 * Indexed by eagerness in quarters. The blank first entry keeps the index aligned, as zero is
 * answered before the lookup.
 */
const runAmounts = ["", "A few", "Some", "Many", "Tons of"];
const leadingNoteAmounts = ["", "few", "some", "many", "tons of"];
/**
 * Limits are exclusive and must stay in ascending order, because the first one above the
 * probability wins: 0.25 is already Occasional.
 */
const fillAmounts: [below: number, text: string][] = [
  [0.25, "Rare"],
  [0.45, "Occasional"],
  [0.65, "Some"],
  [0.85, "Many"],
];
/**
 * The keys must cover the values that the setting's pattern can take, or the row would have no
 * text.
 */
const upstrokePatterns = { n: "None", m: "Muted", lp: "La Pompe" };

function bassRunsStatus({ setting }: RowStatusContext<GuitarBassRunsSetting>): SettingRowStatus {
  if (setting.eagerness === 0) return { text: "No bass runs" };
  // Needs eagerness to be a multiple of 0.25, since nothing is rounded: 0.75 gives index 3, Many.
  const amount = runAmounts[setting.eagerness * 4]!;
  // Eagerness 0.5 with the bluesy feel reads "Some bluesy bass runs".
  return { text: [amount, ...(setting.majorFeel === "b" ? ["bluesy"] : []), "bass runs"].join(" ") };
}

function feelStatus({ setting, core }: RowStatusContext<GuitarCircularStrumShapeSetting>): SettingRowStatus {
  // The closest preset is sought in the landscape of a particular core, so without a core there is
  // no meaningful name to show.
  if (!core) throw new Error("Core required for circularStrumShape's getRowStatus");
  const name = setting
    .closestPresetForLandscape(patternLandscapeForGuitarCore(core))
    .name.replace("with ", "w/");
  const { polarR } = setting;
  // From 0.8 up the name gets Very, and strictly between 0.2 and 0.5 Slightly. Everything else,
  // including 0.2 and below, shows the bare name.
  const adverb = polarR >= 0.8 ? "Very" : polarR > 0.2 && polarR < 0.5 ? "Slightly" : undefined;
  return { prefix: "Feel:", text: adverb ? `${adverb} ${decapitalize(name)}` : name };
}

function balanceStatus({ setting }: RowStatusContext<GuitarBoomChuckBalanceSetting>): SettingRowStatus {
  return { prefix: "Balance:", text: setting.closestPreset.caption };
}

function bassNotesStatus({ setting }: RowStatusContext<GuitarBassNotesSetting>): SettingRowStatus {
  // The order sets priority: rootOnly hides walking, and walking hides the leading-note frequency.
  if (setting.rootOnly) return { text: "Root bass notes only" };
  if (setting.walking) return { text: "Walking bass lines" };
  if (setting.leadingNoteFrequency === 0) return { text: "Alternating bass notes" };
  return { text: `Alternating w/${leadingNoteAmount(setting.leadingNoteFrequency)} leading notes` };
}

function leadingNoteAmount(frequency: number): string {
  // Rounds to the nearest quarter, so 0.6 becomes 2.4, then 2, "some". The frequency must lie
  // between 0 and 1 to stay inside the table.
  return leadingNoteAmounts[Math.round(4 * frequency)]!;
}

function openVoicingsStatus({
  setting,
  currentKey,
}: RowStatusContext<GuitarOpenVoicingsSetting>): SettingRowStatus {
  // Without a key no position can be worked out, so this must come before the key is used.
  if (!currentKey) return { text: "No key set", gray: true };
  // Any "m" in the key name is taken as minor.
  if (currentKey.includes("m")) return { text: "N/A in minor keys", gray: true };
  const { shape, capo } = setting.positionToUseForKey(currentKey);
  const inD = shape === "D";
  // The sus2 voicing changes the chord name itself, while the other variants are added as a detail
  // after it.
  const name = inD && setting.voicingForD === "D2" ? "Dsus2" : shape;
  const position = `${capo === 0 ? "open" : "capoed"} ${name} position`;
  // At most one detail is shown, and Drop-D tuning takes precedence over the power-chord shape
  // when both are set.
  const detail =
    inD && setting.dropD
      ? " in Drop-D tuning"
      : shape === "G" && setting.voicingForG === "G"
        ? " (w/open B string)"
        : inD && setting.voicingForD === "D5"
          ? " (power D shape)"
          : "";
  // Shape D with a capo and the D2 voicing, without Drop-D, reads "Capoed Dsus2 position".
  return { text: capitalize(position + detail) };
}

function fillsStatus({
  setting: { probability },
}: RowStatusContext<GuitarDampenedFillsSetting>): SettingRowStatus {
  // Probabilities under 0.05 count as none and are grayed out, though they need not be exactly
  // zero.
  if (probability < 0.05) return { prefix: "Fills:", text: "None", gray: true };
  // No limit matches from 0.85 up, which leaves the fallback Tons.
  const text = fillAmounts.find(([below]) => probability < below)?.[1] ?? "Tons";
  return { prefix: "Fills:", text };
}

/**
 * Keys match those of guitarSettingDefinitions, but the string-keyed type does not enforce it, so
 * a misspelled or forgotten key compiles without an error.
 */
export const guitarCustomizationUI: Readonly<Record<string, SettingCustomization>> = {
  bassRuns: { panel: { component: "GuitarBassRunsPanel", title: "Bass Runs" }, getRowStatus: bassRunsStatus },
  circularStrumShape: {
    panel: { component: "GuitarCircularStrumShapePanel", title: "Feel" },
    getRowStatus: feelStatus,
  },
  boomChuckBalance: {
    panel: { component: "GuitarBoomChuckBalancePanel", title: "Boom/Chuck Balance" },
    getRowStatus: balanceStatus,
  },
  boomChuckWaltzBalance: {
    panel: { component: "GuitarBoomChuckWaltzBalancePanel", title: "Boom/Chuck Balance" },
    getRowStatus: balanceStatus,
  },
  bassNotes: {
    panel: { component: "GuitarBassNotesPanel", title: "Bass Notes" },
    getRowStatus: bassNotesStatus,
  },
  syncopatedLeadingNotes: {
    panel: { component: "GuitarSyncopatedLeadingNotesPanel", title: "Leading Notes" },
    // A frequency of zero takes the second text, so the amount lookup is skipped.
    getRowStatus: ({ setting }: RowStatusContext<GuitarSyncopatedLeadingNotesSetting>) => ({
      text: setting.frequency
        ? `${capitalize(leadingNoteAmount(setting.frequency))} leading notes`
        : "No leading notes",
    }),
  },
  brushiness: {
    panel: { component: "GuitarBrushinessPanel", title: "Pick-Strum Balance" },
    getRowStatus: ({ setting }: RowStatusContext<GuitarBrushinessSetting>) => ({
      prefix: "Pick-Strum:",
      text: setting.closestPreset.caption.replace("with ", "w/"),
    }),
  },
  openVoicings: {
    panel: { component: "GuitarOpenVoicingsPanel", title: "Chord Voicings" },
    getRowStatus: openVoicingsStatus,
  },
  dampenedOnbeats: {
    panel: { component: "GuitarDampenedOnbeatsPanel", title: "Onbeats" },
    // singleNote is checked first, the same precedence as in the pattern's glyphs.
    getRowStatus: ({ setting }: RowStatusContext<GuitarDampenedOnbeatsSetting>) => ({
      prefix: "Onbeats:",
      text: setting.singleNote ? "Bass note" : setting.shortStrum ? "Short strum" : "Strum",
    }),
  },
  dampenedSustain: {
    panel: { component: "GuitarDampenedSustainPanel", title: "Sustain" },
    // Reads the static presets of the setting class, which is why that class is imported as a
    // value while the other settings are imported as types.
    getRowStatus: ({ setting }: RowStatusContext<GuitarDampenedSustainSetting>) => ({
      prefix: "Sustain:",
      text: sustainStatusText(GuitarDampenedSustainSetting.presets, setting.pair),
    }),
  },
  dampenedBackbeat: {
    panel: { component: "GuitarDampenedBackbeatPanel", title: "Backbeat" },
    getRowStatus: ({ setting }: RowStatusContext<GuitarDampenedBackbeatSetting>) => ({
      prefix: "Backbeat:",
      text: setting.closestPreset.caption,
    }),
  },
  dampenedUpstrokePattern: {
    panel: { component: "GuitarDampenedUpstrokePatternPanel", title: "Upstroke Pattern" },
    getRowStatus: ({ setting }: RowStatusContext<GuitarDampenedUpstrokePatternSetting>) => ({
      prefix: "Upstroke Pattern:",
      text: upstrokePatterns[setting.pattern],
    }),
  },
  dampenedFills: {
    panel: { component: "GuitarDampenedFillsPanel", title: "Upstroke Fills" },
    getRowStatus: fillsStatus,
  },
  timing: {
    panel: { component: "InstrumentTimingPanel", props: { instId: "guitar" }, title: "Timing Tweaks" },
    getRowStatus: timingRowStatusGetter("guitar"),
  },
};
