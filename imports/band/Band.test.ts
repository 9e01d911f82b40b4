/*
 * Exercises a band's choice of preset, its custom settings and the editing of presets, watching
 * what it asks to have stored. The preset manager is replaced by an array in memory, and each
 * band's persistPlease events are collected in another. The tests drive the band through its
 * public methods, then compare its visible state and the collected choices.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { nonreactive } from "../../platform/reactive";
import type { SerializedBandPreset } from "../../types/SerializedBandPreset";
import type { TimeSignature } from "../../types/TimeSignature";
import { buildSong } from "../testing/buildSong";
import { Band } from "./Band";
import type { StoredBandChoice } from "./Band";
import { createAuthorPreset } from "./presets/BandPreset";
import { BandPresets } from "./presets/BandPresets";
import { UserBandPresetManager } from "./presets/UserBandPresetManager";

let stored: StoredBandChoice[];
let records: SerializedBandPreset[];

beforeEach(() => {
  stored = [];
  records = [];
  // Reads the variable at each call, so the mock follows the fresh array that every test gets.
  vi.spyOn(UserBandPresetManager, "getPresetRecords").mockImplementation(() => records);
  vi.spyOn(UserBandPresetManager, "createPreset").mockImplementation((preset) => {
    records.push({ _id: "made", ...preset });
    return "made";
  });
  // Mirrors two cases: a known record is changed in place, while an id without a record, such as
  // that of a built-in preset, gets a new one that refers to it.
  vi.spyOn(UserBandPresetManager, "updatePreset").mockImplementation((preset, change) => {
    const record = records.find(({ _id }) => _id === preset.id);
    if (record) Object.assign(record, change);
    else records.push({ _id: "override", builtInId: preset.id, ...change });
  });
});
afterEach(() => {
  vi.restoreAllMocks();
  // Runs after the mocks are removed, so that whatever it calls on the manager is the real method.
  nonreactive(() => BandPresets.start());
});

/**
 * The listener is attached before reset, so a choice emitted during reset would be collected too.
 */
function bandIn(timeSignature: TimeSignature = "4/4"): Band {
  const band = new Band(buildSong("G C", { data: { timeSignature } }));
  band.on("persistPlease", (choice) => stored.push(choice));
  band.reset();
  return band;
}
/**
 * Reads everything outside reactive tracking and reduces it to plain values that can be compared.
 */
const state = (band: Band) =>
  nonreactive(() => ({
    preset: band.preset()?.id,
    playing: band.activeInstruments().join(" "),
    discarded: band.presetWasDiscarded(),
  }));

test("without a choice the band of the meter plays, and nothing is stored", () => {
  expect(state(bandIn("4/4"))).toEqual({
    preset: "d:4/4",
    playing: "guitar bass mandolin",
    discarded: false,
  });
  const jig = bandIn("9/8");
  jig.loadSettings({});
  expect(state(jig)).toMatchObject({ preset: "d:9/8", playing: "guitar" });
  jig.loadPreset(BandPresets.builtIn("4/4")[0]!);
  jig.persist();
  expect(state(jig).preset).toBe("d:9/8");
  // One entry for both bands shows that resetting and loading emitted nothing; only the explicit
  // persist did. Null in both fields means that the meter's default applies.
  expect(stored).toEqual([{ band: null, presetId: null }]);
});

test("a changed setting makes a band of the user's own, and there is a way back and forth", () => {
  const band = bandIn();
  const preset = BandPresets.findById("bg-midt")!;
  band.setPreset(preset);
  band.instruments.mandolin.setEnabled(false);
  expect(state(band)).toEqual({ preset: undefined, playing: "guitar bass", discarded: true });
  // Choosing the preset stores its id along with its settings. Switching the mandolin off then
  // stores the whole altered band and drops the id.
  expect(stored).toEqual([
    { band: preset.band, presetId: "bg-midt" },
    { band: { ...preset.band, m_e: false }, presetId: null },
  ]);
  band.loadPreviousPreset();
  expect(state(band)).toMatchObject({ preset: "bg-midt", playing: "guitar bass mandolin" });
  band.loadPreviousCustomBand();
  expect(state(band)).toMatchObject({ preset: undefined, playing: "guitar bass" });
});

test("a choice equal to the defaults is stored where the song would bring its own band back", () => {
  const band = bandIn();
  band.authorPreset = createAuthorPreset({ name: "Ann", timeSignature: "4/4", band: { m_e: false } });
  band.loadPreset(band.authorPreset);
  band.instruments.mandolin.setEnabled(true);
  // Mandolin on is the default, but the author's band has it off. Storing null would bring that
  // back, so the value is written out.
  expect(stored.pop()).toEqual({ band: { m_e: true }, presetId: null });
  band.setPreset(BandPresets.findById("d:4/4")!);
  expect(stored.pop()).toEqual({ band: null, presetId: "d:4/4" });
  band.authorPreset = undefined;
  // This flag alone, without an author preset, is enough to have the default's id stored instead
  // of null.
  band.songNamesBand = true;
  band.persist();
  expect(stored.pop()).toEqual({ band: null, presetId: "d:4/4" });
});

test("stored nonsense neither breaks the band nor its sound", () => {
  // The settings are parsed from JSON because that makes "__proto__" an ordinary own property; in
  // an object literal it would set the prototype.
  const band = bandIn();
  const strange = JSON.parse(
    '{"sw":"constructor","g_c":"__proto__","g_v":50,"b_v":"loud","b_p":-7,"g_bt":[9],"g_br":3,"__proto__":{"f_e":true}}',
  ) as object;
  band.loadSettings({ ...strange, m_c: "toString" });
  const { guitar, bass, feet } = band.instruments;
  const heard = nonreactive(() => [band.swing().id, guitar.customVolume(), bass.customPan(), feet.enabled()]);
  // An unknown swing falls back to 5:4, volume 50 is held to 1 and pan -7 to -1. The feet stay
  // off, so the nested f_e had no effect.
  expect(heard).toEqual(["5:4", 1, -1, false]);
  expect(nonreactive(() => bass.customVolume())).toBeUndefined();
  band.generatePlans();
  expect(nonreactive(() => BandPresets.findById("constructor"))).toBeUndefined();
  bass.setCustomVolume(50);
  expect(stored.pop()?.band).toMatchObject({ b_v: 1 });
});

test("a preset is made, edited, and left without saving", () => {
  const band = bandIn();
  band.instruments.feet.setEnabled(true);
  band.saveAsNewPreset("Mine");
  expect(state(band)).toMatchObject({ preset: "made", playing: "guitar bass mandolin feet" });

  band.enterEditPresetMode(nonreactive(() => band.preset()!));
  // Emptied after entering edit mode, so the next check covers only the change made while editing.
  stored = [];
  band.instruments.bass.setEnabled(false);
  expect(stored).toEqual([]);
  band.enterNormalPresetMode();
  expect(state(band)).toMatchObject({ preset: "made", playing: "guitar bass mandolin feet" });

  band.enterEditPresetMode(nonreactive(() => band.preset()!));
  band.instruments.bass.setEnabled(false);
  band.setPresetEditorName("Ours");
  band.savePreset();
  // Saving changes the existing record: the new name and b_e are merged in, and f_e from the first
  // save remains.
  expect(records).toEqual([
    { _id: "made", name: "Ours", timeSignature: "4/4", band: { f_e: true, b_e: false } },
  ]);
  expect(state(band)).toMatchObject({ preset: "made", playing: "guitar mandolin feet" });
  expect(() => band.saveAsNewPreset("")).toThrow("Tried to save new preset without a name");
});
