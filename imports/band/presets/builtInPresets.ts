/*
 * Joins the genre tables into one frozen list of presets for each meter, adding to each row its
 * meter and the builtIn mark.
 */
import { timeSignatures } from "../../../types/TimeSignature";
import type { TimeSignature } from "../../../types/TimeSignature";
import type { BandPreset } from "./BandPreset";
import { bluegrassPresetDefinitions } from "./builtIn/bluegrassPresetDefinitions";
import { bluesPresetDefinitions } from "./builtIn/bluesPresetDefinitions";
import { celticPresetDefinitions } from "./builtIn/celticPresetDefinitions";
import { countryPresetDefinitions } from "./builtIn/countryPresetDefinitions";
import { jazzSwingPresetDefinitions } from "./builtIn/jazzSwingPresetDefinitions";
import { oldTimePresetDefinitions } from "./builtIn/oldTimePresetDefinitions";
import { otherTraditionalPresetDefinitions } from "./builtIn/otherTraditionalPresetDefinitions";

/**
 * The order here decides the order within a meter: in 4/4 the old-time presets come before the
 * blues one, and that before the Celtic ones.
 */
const tables = [
  bluegrassPresetDefinitions,
  oldTimePresetDefinitions,
  countryPresetDefinitions,
  bluesPresetDefinitions,
  jazzSwingPresetDefinitions,
  celticPresetDefinitions,
  otherTraditionalPresetDefinitions,
];

/**
 * A table without the meter adds nothing, as the old-time one does for 6/8. The freeze reaches the
 * outer object and each preset, but not the band inside, which is shared with the row.
 */
export const builtInPresetsArrayByMeter: Readonly<Record<TimeSignature, readonly BandPreset[]>> =
  Object.freeze(
    Object.fromEntries(
      timeSignatures.map((timeSignature) => [
        timeSignature,
        tables.flatMap((table) =>
          (table[timeSignature] ?? []).map((row) =>
            Object.freeze({ ...row, timeSignature, builtIn: true as const }),
          ),
        ),
      ]),
    ) as Record<TimeSignature, BandPreset[]>,
  );
