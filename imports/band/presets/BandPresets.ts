/*
 * Keeps one reactive table of presets by meter and answers all lookups from it. Rebuilding starts
 * from the fixed default and built-in presets and then files each of the user's records as a
 * custom preset or as a replacement for a default. Edits go to UserBandPresetManager first and are
 * followed by a rebuild, so a lookup right after an edit already sees it. Until start has been
 * called, the table has no presets of the user.
 */
import { autorun, nonreactive, ReactiveValue } from "../../../platform/reactive";
import { Reports } from "../../../platform/reports/Reports";
import type { SerializedBandPreset } from "../../../types/SerializedBandPreset";
import type { SerializedBandSettings } from "../../../types/SerializedBandSettings";
import { timeSignatures } from "../../../types/TimeSignature";
import type { TimeSignature } from "../../../types/TimeSignature";
import {
  createCustomizedDefaultPreset,
  createDefaultPresetForTimeSignature,
  createUserPreset,
  createUserPresetLegacyCustomization,
} from "./BandPreset";
import type { BandPreset } from "./BandPreset";
import { builtInPresetsArrayByMeter } from "./builtInPresets";
import { legacyPresetsById } from "./legacyPresets";
import { UserBandPresetManager } from "./UserBandPresetManager";

interface Entry {
  default: BandPreset;
  builtIn: readonly BandPreset[];
  custom: BandPreset[];
}

type Entries = Record<TimeSignature, Entry>;

/**
 * Made once and reused by every rebuild, so an uncustomized default stays the same object and can
 * be compared by identity.
 */
const defaultPresets = new Map(
  timeSignatures.map((timeSignature) => [timeSignature, createDefaultPresetForTimeSignature(timeSignature)]),
);

const entries = new ReactiveValue<Entries>(freshEntries());

/** Every preset there is: the default bands, the built-in ones and the user's own. */
export const BandPresets = {
  /** Follows the signed-in user and their records from now on. */
  start(): void {
    // The autorun repeats the rebuild when reactive data read by getPresetRecords changes, such as
    // the signed-in user.
    autorun(rebuild, { detached: true });
  },

  // Goes meter by meter in the order of timeSignatures; within a meter the default comes first,
  // then the built-in presets, then the user's by name.
  all: (timeSignature?: TimeSignature): BandPreset[] =>
    entriesOf(timeSignature).flatMap((entry) => [entry.default, ...entry.builtIn, ...entry.custom]),

  builtIn: (timeSignature?: TimeSignature): BandPreset[] =>
    entriesOf(timeSignature).flatMap((entry) => entry.builtIn),

  custom: (timeSignature?: TimeSignature): BandPreset[] =>
    entriesOf(timeSignature).flatMap((entry) => entry.custom),

  defaultForTimeSignature: (timeSignature: TimeSignature): BandPreset => entries.get()[timeSignature].default,

  /** Old built-in ids lead to the user's customization of that preset, else to its successor. */
  findById(id: string): BandPreset | undefined {
    // Old ids are looked up first. With "ot", a custom preset whose originalPresetId is "ot" is
    // taken if there is one, else the built-in "ot-s". A customized preset also has its record's
    // id, by which the plain search finds it.
    const legacy = legacyPresetsById.get(id);
    if (!legacy) return this.all().find((preset) => preset.id === id);
    return (
      this.custom().find((preset) => preset.originalPresetId === id) ??
      this.builtIn().find((preset) => preset.id === legacy.newPresetId)
    );
  },

  create(preset: { name: string; timeSignature: TimeSignature; band: SerializedBandSettings }): BandPreset {
    const id = UserBandPresetManager.createPreset(preset);
    // Rebuilds at once rather than waiting for the autorun, since the next line looks for the new
    // preset. Being nonreactive, it doesn't tie a calling computation to the records.
    nonreactive(rebuild);
    const created = nonreactive(() => this.custom(preset.timeSignature)).find((one) => one.id === id);
    if (!created) throw new Error("New preset vanished!");
    return created;
  },

  delete(preset: BandPreset): void {
    // A customized default has the id "d:4/4" or the like, which need not be its record's id,
    // hence overrideRecordId first. Once that record is gone, the rebuild brings the original
    // default back.
    UserBandPresetManager.deletePreset(preset.overrideRecordId ?? preset.id);
    nonreactive(rebuild);
  },

  update(preset: BandPreset, band: SerializedBandSettings): void {
    this.updateAndRename(preset, band, preset.name);
  },

  updateAndRename(preset: BandPreset, band: SerializedBandSettings, name: string): void {
    UserBandPresetManager.updatePreset(preset, { band, name });
    nonreactive(rebuild);
  },

  rename(preset: BandPreset, name: string): void {
    UserBandPresetManager.updatePreset(preset, { name });
    nonreactive(rebuild);
  },
};

function entriesOf(timeSignature?: TimeSignature): Entry[] {
  const all = entries.get();
  return timeSignature ? [all[timeSignature]] : timeSignatures.map((one) => all[one]);
}

function freshEntries(): Entries {
  // The entry objects and custom arrays are new on each call, because addRecord replaces defaults
  // and pushes into the arrays. The built-in arrays are shared and must not be changed.
  return Object.fromEntries(
    timeSignatures.map((timeSignature) => [
      timeSignature,
      {
        default: defaultPresets.get(timeSignature)!,
        builtIn: builtInPresetsArrayByMeter[timeSignature],
        custom: [],
      },
    ]),
  ) as unknown as Entries;
}

/**
 * Fills a separate table and sets it in one go, so readers don't see a half-built one.
 */
function rebuild(): void {
  const next = freshEntries();
  for (const record of UserBandPresetManager.getPresetRecords()) addRecord(next, record);
  // localeCompare puts "autumn" before "Zither", where a plain comparison of character codes would
  // put capitals first.
  for (const entry of Object.values(next)) entry.custom.sort((a, b) => a.name.localeCompare(b.name));
  entries.set(next);
}

function addRecord(next: Entries, record: SerializedBandPreset): void {
  const { builtInId, timeSignature } = record;
  if (!builtInId) {
    // hasOwn admits only real meters as keys; an inherited name such as "constructor" would
    // otherwise lead to something that isn't an entry.
    if (timeSignature && Object.hasOwn(next, timeSignature))
      next[timeSignature].custom.push(createUserPreset(record));
    else Reports.message("Preset has no time signature: " + JSON.stringify(record), { level: "error" });
    return;
  }
  // A record that customizes nothing is skipped without a report, and the preset it names stays as
  // it was.
  if (!record.band || Object.keys(record.band).length === 0) return;
  // "d:3/4" gives "3/4". The cast proves nothing, so hasOwn checks the result; an unknown meter
  // falls through to the legacy lookup and is reported there unless it is found.
  const meter = builtInId.startsWith("d:") ? (builtInId.slice(2) as TimeSignature) : null;
  if (meter && Object.hasOwn(next, meter)) {
    // Builds on the original default, not on next[meter].default, so if two records customize the
    // same meter, the later one wins whole.
    next[meter].default = createCustomizedDefaultPreset(record, defaultPresets.get(meter)!);
    return;
  }
  const legacy = legacyPresetsById.get(builtInId);
  if (legacy)
    next[legacy.timeSignature].custom.push(
      createUserPresetLegacyCustomization(record, { id: builtInId, ...legacy }),
    );
  else Reports.message("Unknown legacy preset: " + builtInId, { level: "error" });
}
