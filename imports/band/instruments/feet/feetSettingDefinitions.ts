/*
 * Ties the feet's timing setting to its class and serialization key, and derives the settings type
 * from that table.
 */
import type { SettingsOf } from "../settings/InstrumentSetting";
import { InstrumentTimingSetting } from "../settings/InstrumentTimingSetting";

export const feetSettingDefinitions = {
  timing: { class: InstrumentTimingSetting, serializationKey: "f_bt" },
} as const;

export type FeetSettings = SettingsOf<typeof feetSettingDefinitions>;
