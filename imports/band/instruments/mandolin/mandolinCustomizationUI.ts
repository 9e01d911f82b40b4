/*
 * Describes, for each mandolin setting, which panel edits it and how its present value reads in a
 * short status row. The keys are the setting names that the cores list, and panels are given by
 * component name. Status texts come from fixed words for the chop, and from the nearest or
 * matching presets for accents, sustain and backbeat.
 */
import { capitalize } from "../../../lib/text";
import { timingRowStatusGetter } from "../SettingCustomization";
import type { RowStatusContext, SettingCustomization } from "../SettingCustomization";
import { sustainStatusText } from "../settings/sustainCaptions";
import { patternLandscapeForMandolinCore } from "./mandolinCores";
import type { MandolinChopAccentsSetting } from "./settings/MandolinChopAccentsSetting";
import type { MandolinChopDynamicsSetting } from "./settings/MandolinChopDynamicsSetting";
import { MandolinSwingSustainSetting } from "./settings/MandolinSwingSettings";
import type { MandolinSwingBackbeatSetting } from "./settings/MandolinSwingSettings";

/**
 * Normal intensity has no word and is filtered out with its "and": intensity 1 with sustain 1
 * reads "Mostly dry", 0 with 2 "Soft and voiced".
 */
const intensities = ["soft", undefined, "loud"];
const sustains = ["dry", "mostly dry", "voiced"];

export const mandolinCustomizationUI: Readonly<Record<string, SettingCustomization>> = {
  chopDynamics: {
    panel: { component: "MandolinChopDynamicsPanel", title: "Chop Preferences" },
    getRowStatus: ({ setting }: RowStatusContext<MandolinChopDynamicsSetting>) => ({
      prefix: "Chop:",
      text: capitalize(
        [intensities[setting.intensityIndex], sustains[setting.sustainIndex]].filter(Boolean).join(" and "),
      ),
    }),
  },
  chopAccents: {
    panel: { component: "MandolinChopAccentsPanel", title: "Rhythm Accents" },
    getRowStatus({ setting, core }: RowStatusContext<MandolinChopAccentsSetting>) {
      // The presets are compared on the core's own landscape, so the setting alone is not enough.
      // A core other than the offbeat chop also throws, in the lookup below.
      if (!core) throw new Error("Core required for chopAccents's getRowStatus");
      const preset = setting.closestPresetForLandscape(patternLandscapeForMandolinCore(core));
      // Shortens only the first "with " in the name.
      return { prefix: "Accents:", text: preset.name.replace("with ", "w/") };
    },
  },
  swingSustain: {
    panel: { component: "MandolinSwingSustainPanel", title: "Sustain" },
    // Captions are looked up from both sustains together, not one by one.
    getRowStatus: ({ setting }: RowStatusContext<MandolinSwingSustainSetting>) => ({
      prefix: "Sustain:",
      text: sustainStatusText(MandolinSwingSustainSetting.presets, setting.pair),
    }),
  },
  swingBackbeat: {
    panel: { component: "MandolinSwingBackbeatPanel", title: "Backbeat" },
    getRowStatus: ({ setting }: RowStatusContext<MandolinSwingBackbeatSetting>) => ({
      prefix: "Backbeat:",
      text: setting.closestPreset.caption,
    }),
  },
  timing: {
    panel: { component: "InstrumentTimingPanel", props: { instId: "mandolin" }, title: "Timing Tweaks" },
    getRowStatus: timingRowStatusGetter("mandolin"),
  },
};
