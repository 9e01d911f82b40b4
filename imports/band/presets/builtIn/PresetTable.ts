/*
 * Gives the shape of the built-in preset tables: rows grouped by meter, where a meter without
 * presets may be left out.
 */
import type { SerializedBandSettings } from "../../../../types/SerializedBandSettings";
import type { TimeSignature } from "../../../../types/TimeSignature";

export interface BuiltInPresetRow {
  id: string;
  name: string;
  genreId: string;
  genreCategoryId: string;
  description: string;
  band: SerializedBandSettings;
}

export type PresetTable = Partial<Record<TimeSignature, BuiltInPresetRow[]>>;
