/*
 * Lists the bass settings, pairing each with the class that holds its value and with a short
 * serialization key.
 */
import type { SettingsOf } from "../settings/InstrumentSetting";
import { InstrumentTimingSetting } from "../settings/InstrumentTimingSetting";
import { BassOnbeatNotesSetting } from "./settings/BassOnbeatNotesSetting";
import { BassOnbeatSustainSetting, BassOnbeatWaltzSustainSetting } from "./settings/BassOnbeatSustainSetting";

export const bassSettingDefinitions = {
  onbeatNotes: { class: BassOnbeatNotesSetting, serializationKey: "b_on" },
  onbeatSustain: { class: BassOnbeatSustainSetting, serializationKey: "b_os" },
  onbeatWaltzSustain: { class: BassOnbeatWaltzSustainSetting, serializationKey: "b_osw" },
  timing: { class: InstrumentTimingSetting, serializationKey: "b_bt" },
} as const;

/**
 * Derived from the table, so a new entry there extends this type too; `as const` keeps the exact
 * classes and keys visible to it.
 */
export type BassSettings = SettingsOf<typeof bassSettingDefinitions>;
