/*
 * Checks how BandPresets finds presets by id and how it sorts stored records into custom presets,
 * customized defaults and rejects. The records are faked at
 * UserBandPresetManager.getPresetRecords, and the entries are then rebuilt from them by
 * BandPresets.start.
 */
import { afterEach, expect, test, vi } from "vitest";
import { nonreactive } from "../../../platform/reactive";
import { Reports } from "../../../platform/reports/Reports";
import type { SerializedBandPreset } from "../../../types/SerializedBandPreset";
import { BandPresets } from "./BandPresets";
import { legacyPresetsById } from "./legacyPresets";
import { UserBandPresetManager } from "./UserBandPresetManager";

afterEach(() => {
  // The mocks must go before the restart; otherwise the faked records would be read again and stay
  // in the shared entries for the next test.
  vi.restoreAllMocks();
  BandPresets.start();
});

/**
 * The spy has to be in place before start, which reads the records.
 */
function withRecords(...records: SerializedBandPreset[]): void {
  vi.spyOn(UserBandPresetManager, "getPresetRecords").mockReturnValue(records);
  BandPresets.start();
}

test("every id leads to its own preset, and old ones to a successor in the same meter", () => {
  for (const preset of BandPresets.all()) expect(BandPresets.findById(preset.id)).toBe(preset);
  // The id stands in both arrays so that a failure names the preset concerned.
  for (const [id, { timeSignature }] of legacyPresetsById)
    expect([id, BandPresets.findById(id)?.timeSignature]).toEqual([id, timeSignature]);
});

test("the user's records become presets, default bands or nothing", () => {
  const reported = vi.spyOn(Reports, "message").mockImplementation(() => {});
  const band = { m_e: false };
  // Record 3 has no meter and gets 4/4 from the old preset "bg". Record 5 has an empty band and so
  // leaves the 4/4 default alone. Record 6 names a property that plain objects inherit, which must
  // not pass for a known preset.
  withRecords(
    { _id: "1", name: "Zither", timeSignature: "4/4", band },
    { _id: "2", name: "autumn", timeSignature: "4/4", band: { b_bt: 0.02 } },
    { _id: "3", name: "My grass", builtInId: "bg", band },
    { _id: "4", builtInId: "d:3/4", band },
    { _id: "5", builtInId: "d:4/4", band: {} },
    { _id: "6", builtInId: "constructor", band },
    { _id: "7", name: "No meter", band },
  );
  nonreactive(() => {
    const mine = BandPresets.custom();
    expect(mine.map(({ name }) => name)).toEqual(["autumn", "My grass", "Zither"]);
    expect(mine[0]!.band).toEqual({ b_bt: [0.02] });
    // The user's customization wins over the successor "bg-s".
    expect(BandPresets.findById("bg")?.id).toBe("3");
    expect(BandPresets.findById("d:3/4")).toMatchObject({
      ...{ name: "Default Band", default: true, customizedDefault: true, overrideRecordId: "4", band },
    });
    expect(BandPresets.defaultForTimeSignature("4/4").customizedDefault).toBeUndefined();
  });
  // Only the part before the colon is compared, as the rest holds the id or the whole record. The
  // order is that of records 6 and 7.
  expect(reported.mock.calls.map(([message]) => message.split(":")[0])).toEqual([
    "Unknown legacy preset",
    "Preset has no time signature",
  ]);
});
