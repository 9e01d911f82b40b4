/*
 * Ties each adjustable mandolin parameter to the class that holds its value and to its short
 * storage key, and derives the settings type from that map, so a new entry reaches both.
 */
import type { SettingsOf } from "../settings/InstrumentSetting";
import { InstrumentTimingSetting } from "../settings/InstrumentTimingSetting";
import { MandolinChopAccentsSetting } from "./settings/MandolinChopAccentsSetting";
import { MandolinChopDynamicsSetting } from "./settings/MandolinChopDynamicsSetting";
import { MandolinSwingBackbeatSetting, MandolinSwingSustainSetting } from "./settings/MandolinSwingSettings";

/**
 * Preset values are looked up by property name, such as chopDynamics, so renaming a property
 * detaches presets that use it.
 */
export const mandolinSettingDefinitions = {
  chopDynamics: { class: MandolinChopDynamicsSetting, serializationKey: "m_cd" },
  chopAccents: { class: MandolinChopAccentsSetting, serializationKey: "m_ca" },
  swingSustain: { class: MandolinSwingSustainSetting, serializationKey: "m_ds" },
  swingBackbeat: { class: MandolinSwingBackbeatSetting, serializationKey: "m_db" },
  timing: { class: InstrumentTimingSetting, serializationKey: "m_bt" },
} as const;

export type MandolinSettings = SettingsOf<typeof mandolinSettingDefinitions>;
