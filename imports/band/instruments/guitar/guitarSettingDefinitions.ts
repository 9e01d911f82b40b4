/*
 * Lists the guitar settings in one table that pairs each setting's name with the class
 * implementing it and a short key for its serialized form. The type of a full set of guitar
 * settings is derived from this table, so the pattern cores and the table cannot drift apart
 * unnoticed. The classes are imported as values because the table holds the constructors
 * themselves.
 */
import type { SettingsOf } from "../settings/InstrumentSetting";
import { InstrumentTimingSetting } from "../settings/InstrumentTimingSetting";
import { GuitarBassNotesSetting } from "./settings/GuitarBassNotesSetting";
import { GuitarBassRunsSetting } from "./settings/GuitarBassRunsSetting";
import {
  GuitarBoomChuckBalanceSetting,
  GuitarBoomChuckWaltzBalanceSetting,
} from "./settings/GuitarBoomChuckBalanceSetting";
import { GuitarBrushinessSetting } from "./settings/GuitarBrushinessSetting";
import { GuitarCircularStrumShapeSetting } from "./settings/GuitarCircularStrumShapeSetting";
import {
  GuitarDampenedBackbeatSetting,
  GuitarDampenedFillsSetting,
  GuitarDampenedOnbeatsSetting,
  GuitarDampenedSustainSetting,
  GuitarDampenedUpstrokePatternSetting,
} from "./settings/GuitarDampenedSettings";
import { GuitarOpenVoicingsSetting } from "./settings/GuitarOpenVoicingsSetting";
import { GuitarSyncopatedLeadingNotesSetting } from "./settings/GuitarSyncopatedLeadingNotesSetting";

/**
 * Serialization keys must stay distinct, and they do not always follow the property name: timing
 * uses g_bt and brushiness g_bcbr. Renaming a property leaves the serialized key alone, whereas
 * changing a key means data written under the old one no longer matches.
 */
export const guitarSettingDefinitions = {
  bassRuns: { class: GuitarBassRunsSetting, serializationKey: "g_br" },
  circularStrumShape: { class: GuitarCircularStrumShapeSetting, serializationKey: "g_ss" },
  openVoicings: { class: GuitarOpenVoicingsSetting, serializationKey: "g_ov" },
  bassNotes: { class: GuitarBassNotesSetting, serializationKey: "g_bn" },
  syncopatedLeadingNotes: { class: GuitarSyncopatedLeadingNotesSetting, serializationKey: "g_sln" },
  boomChuckBalance: { class: GuitarBoomChuckBalanceSetting, serializationKey: "g_bcb" },
  boomChuckWaltzBalance: { class: GuitarBoomChuckWaltzBalanceSetting, serializationKey: "g_bcwb" },
  brushiness: { class: GuitarBrushinessSetting, serializationKey: "g_bcbr" },
  dampenedOnbeats: { class: GuitarDampenedOnbeatsSetting, serializationKey: "g_dot" },
  dampenedSustain: { class: GuitarDampenedSustainSetting, serializationKey: "g_dss" },
  dampenedBackbeat: { class: GuitarDampenedBackbeatSetting, serializationKey: "g_db" },
  dampenedUpstrokePattern: { class: GuitarDampenedUpstrokePatternSetting, serializationKey: "g_dup" },
  dampenedFills: { class: GuitarDampenedFillsSetting, serializationKey: "g_df" },
  timing: { class: InstrumentTimingSetting, serializationKey: "g_bt" },
} as const;

/**
 * Computed from the table, so a new entry there also extends the settings that processMeasure and
 * generateViz receive.
 */
export type GuitarSettings = SettingsOf<typeof guitarSettingDefinitions>;
