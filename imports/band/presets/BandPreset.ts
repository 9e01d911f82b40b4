/*
 * Builds the preset objects that the rest of the band code passes around, one factory for each
 * origin: the default band of a meter, a user's change to that default, a user's own preset, a
 * customized old built-in and a song author's settings. Stored bands go through
 * migrateSerializedBandSettings on the way in, so a preset made from a record holds settings in
 * their current form. The optional flags tell later code which origin a preset has and which
 * record to write to.
 */
import type { SerializedBandPreset } from "../../../types/SerializedBandPreset";
import type { SerializedBandSettings } from "../../../types/SerializedBandSettings";
import type { TimeSignature } from "../../../types/TimeSignature";
import { migrateSerializedBandSettings } from "../settings/migrateSerializedBandSettings";

/** A named band for one time signature. Frozen. */
export interface BandPreset {
  readonly id: string;
  readonly name: string;
  readonly timeSignature: TimeSignature;
  readonly band: SerializedBandSettings;
  /** The default band of its time signature, also when the user has customized it. */
  readonly default?: true;
  readonly customizedDefault?: true;
  /** The user's stored record that holds a customized default band. */
  readonly overrideRecordId?: string;
  readonly builtIn?: true;
  readonly genreId?: string;
  readonly genreCategoryId?: string;
  readonly description?: string;
  readonly settingsFromAuthor?: true;
  readonly wasCustomizedBuiltIn?: true;
  /** The old built-in preset that this one was a customization of. */
  readonly originalPresetId?: string;
}

/**
 * Shared by all author presets, so this id alone doesn't tell which author's settings are meant.
 */
export const authorPresetId = "author_settings";

/**
 * Gives "d:3/4" for "3/4". BandPresets.addRecord parses this prefix back into a meter, so the two
 * must change together.
 */
export function defaultPresetId(timeSignature: TimeSignature): string {
  return `d:${timeSignature}`;
}

export function createDefaultPresetForTimeSignature(timeSignature: TimeSignature): BandPreset {
  // For 6/8 and 9/8 the default band sets g_e alone; the other meters also set b_e and m_e.
  const inEighths = timeSignature === "6/8" || timeSignature === "9/8";
  return Object.freeze({
    id: defaultPresetId(timeSignature),
    name: "Default Band",
    timeSignature,
    band: inEighths ? { g_e: true } : { g_e: true, b_e: true, m_e: true },
    default: true,
  });
}

export function createCustomizedDefaultPreset(
  record: SerializedBandPreset,
  defaultPreset: BandPreset,
): BandPreset {
  // The spread comes first so that the record's band replaces the default one. Id and name remain
  // those of the default, whatever name the record has.
  return Object.freeze({
    ...defaultPreset,
    overrideRecordId: record._id,
    customizedDefault: true,
    band: migrateSerializedBandSettings(record.band ?? {}),
  });
}

export function createUserPreset(record: SerializedBandPreset): BandPreset {
  // A preset without a meter can't be filed under one, so callers check for it first, as addRecord
  // does.
  if (!record.timeSignature) throw new Error("Null time signature on BandPreset instantiation");
  return Object.freeze({
    id: record._id,
    name: record.name ?? "Untitled Preset",
    timeSignature: record.timeSignature,
    band: migrateSerializedBandSettings(record.band ?? {}),
  });
}

export function createUserPresetLegacyCustomization(
  record: SerializedBandPreset,
  original: { id: string; name: string; timeSignature: TimeSignature },
): BandPreset {
  // The meter comes from the old preset, not from the record, which may lack one. A record without
  // a name takes the old preset's.
  return Object.freeze({
    id: record._id,
    name: record.name ?? original.name,
    timeSignature: original.timeSignature,
    band: migrateSerializedBandSettings(record.band ?? {}),
    wasCustomizedBuiltIn: true,
    originalPresetId: original.id,
  });
}

export function createAuthorPreset(author: {
  band?: SerializedBandSettings | null;
  timeSignature: TimeSignature;
  name: string;
}): BandPreset {
  return Object.freeze({
    id: authorPresetId,
    name: `${author.name}'s settings`,
    timeSignature: author.timeSignature,
    band: migrateSerializedBandSettings(author.band ?? {}),
    settingsFromAuthor: true,
  });
}
