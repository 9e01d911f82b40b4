import type { InstrumentCore, InstrumentPreset } from "./InstrumentCore";
import type { InstrumentSetting } from "./settings/InstrumentSetting";

/** The preset of the style that the settings are at, if any. */
export function findMatchingInstrumentPreset(
  core: InstrumentCore,
  settings: Readonly<Record<string, InstrumentSetting>>,
): InstrumentPreset | undefined {
  return core.presets.find((preset) =>
    core.linkedSettingsKeys.every((key) => settings[key]?.closeTo(preset.settings[key])),
  );
}
