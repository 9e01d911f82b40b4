/*
 * Reads and changes the stored band presets of the signed-in user. Changes go into an upload
 * queue, and getPresetRecords lays the queued entries over the account's records, so an edit shows
 * before the server has it. Creating, updating and deleting throw when nobody is signed in, while
 * reading then gives an empty list.
 */
import { Account, callServerMethodWithoutRetry } from "../../../platform/connection";
import { UploadQueue } from "../../../platform/queue";
import { nonreactive } from "../../../platform/reactive";
import { newRecordId } from "../../../types/newRecordId";
import type { SerializedBandPreset } from "../../../types/SerializedBandPreset";
import type { SerializedBandSettings } from "../../../types/SerializedBandSettings";
import type { BandPreset } from "./BandPreset";

/** The members that were changed; the server keeps the others. */
type PresetChange = SerializedBandPreset;

const changes = new UploadQueue<PresetChange>({
  databases: "qm-users-band-presets",
  send: {
    update: (record) => callServerMethodWithoutRetry("user.bandPresets.upsert", record),
    remove: (presetId) => callServerMethodWithoutRetry("user.bandPresets.delete", { presetId }),
  },
  // A later change overrides only the members it names: a queued band followed by a rename is sent
  // as one record with both.
  merge: (queued, next) => ({ ...queued, ...next }),
  pause: [2, 20],
  toast: "Error while syncing user data to the cloud. Will try again in 20 seconds.",
});

/** The signed-in user's band presets: those of their record, with what this device has changed since. */
export const UserBandPresetManager = {
  startUploading(): void {
    changes.start();
  },

  getPresetRecords(): SerializedBandPreset[] {
    if (!Account.userId()) return [];
    // Keyed by id so that each queued change finds its record.
    const records = new Map(
      (Account.user("bandPresets")?.bandPresets ?? []).map((record) => [record._id, record]),
    );
    // An update is spread over the known record, as it may hold only a few members. For a preset
    // the account doesn't have yet, it becomes the record by itself.
    for (const { kind, id, record } of changes.entries())
      if (kind === "remove") records.delete(id);
      else records.set(id, { ...records.get(id), ...record });
    return [...records.values()];
  },

  findById(id: string): SerializedBandPreset | undefined {
    return this.getPresetRecords().find((record) => record._id === id);
  },

  /** Gives the id of the new preset. */
  createPreset(preset: {
    name: string;
    timeSignature: BandPreset["timeSignature"];
    band: SerializedBandSettings;
  }): string {
    // Only the check trims; the name is stored as given.
    if (!preset.name.trim()) throw new Error("Non-whitespace preset name");
    requireUser("Can't create new preset if not logged in!");
    // The id is made here and not by the server, so the preset can be used before the upload is
    // through.
    const _id = newRecordId();
    void changes.add("update", _id, { _id, ...preset });
    return _id;
  },

  deletePreset(id: string): void {
    requireUser("Can't delete preset if not logged in!");
    void changes.add("remove", id, { _id: id });
  },

  updatePreset(preset: BandPreset, change: { band?: SerializedBandSettings; name?: string }): void {
    requireUser("Can't update preset if not logged in!");
    // The first change to a default has no record yet, so it is stored under the default's own id,
    // such as "d:4/4". Later changes reach the same record through overrideRecordId.
    const _id = preset.overrideRecordId ?? preset.id;
    void changes.add("update", _id, {
      _id,
      ...(preset.default && { builtInId: preset.id }),
      timeSignature: preset.timeSignature,
      ...change,
    });
  },
};

function requireUser(refusal: string): void {
  // Nonreactive, so that an edit made inside a computation doesn't make it depend on the user id.
  if (!nonreactive(() => Account.userId())) throw new Error(refusal);
}
