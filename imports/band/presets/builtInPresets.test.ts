/*
 * Plays the built-in presets through a real Band and checks what is heard. One test runs the
 * public songs with the presets of their meter and accepts neither unknown samples nor reports.
 * The other reduces each preset to its average loudness by place in the bar and demands that
 * presets of one meter differ clearly somewhere.
 */
import { expect, test, vi } from "vitest";
import { Reports } from "../../../platform/reports/Reports";
import { hasSample } from "../../audio/samples/sampleIds";
import { beatsPerCell } from "../../chart/beatsPerCell";
import { seedRandom } from "../../lib/random";
import { gainFromDb } from "../../lib/numbers";
import { buildSong } from "../../testing/buildSong";
import { heardSounds } from "../../testing/playBand";
import { publicSongs } from "../../testing/publicSongs";
import { Band } from "../Band";
import type { BandPreset } from "./BandPreset";
import { BandPresets } from "./BandPresets";

const services = { createBand: (of: ConstructorParameters<typeof Band>[0]) => new Band(of) };
/** Of the level of a full stroke; chance moves the average less. */
const clearlyHeard = 0.3;

test("each plays every song of its meter", () => {
  // Spied on from before the first song, so a problem that is merely reported, not thrown, fails
  // the test too.
  const complaints = [vi.spyOn(Reports, "exception"), vi.spyOn(Reports, "message")];
  for (const data of publicSongs()) {
    const song = buildSong("", { data, services });
    for (const preset of BandPresets.builtIn(song.timeSignature())) {
      song.band.loadPreset(preset);
      song.band.generatePlans();
      const unknown = heardSounds(song).filter(({ sample }) => !hasSample(sample));
      // Song and preset are part of the comparison so that a failure shows which pair caused it.
      expect([data.name, preset.id, unknown]).toEqual([data.name, preset.id, []]);
    }
  }
  for (const complaint of complaints) {
    expect(complaint.mock.calls).toEqual([]);
    complaint.mockRestore();
  }
});

/** How loud each instrument is in each eighth part of a beat of the bar, on the average of many bars. */
function feel(preset: BandPreset, seed = 1): Map<string, number> {
  const { timeSignature } = preset;
  // Eight chords 40 times make 320 cells, which at two cells a bar are 160 bars, the divisor used
  // below.
  const song = buildSong("G G C C G G D D ".repeat(40), { data: { timeSignature, key: "G" }, services });
  song.band.loadPreset(preset);
  // The seed fixes the chance choices in the plans, so the same seed gives the same feel again.
  seedRandom(seed);
  song.band.generatePlans();
  seedRandom(null);
  const bar = 2 * beatsPerCell(timeSignature);
  const levels = new Map<string, number>();
  for (const { at, db = 0, channel, sample } of heardSounds(song)) {
    // Strips digits, pluses and the letters a to f, so that sounds differing only in pitch fall
    // together.
    const kind = sample.replace(/[0-9a-f+]+/g, "");
    // Rounding comes before the remainder: in a bar of 4 beats, a sound at 3.97 becomes 4 and then
    // 0, the downbeat it belongs to, and one at 5.49 becomes 1.5.
    const slot = `${channel} ${kind} ${(Math.round(at * 8) / 8) % bar}`;
    levels.set(slot, (levels.get(slot) ?? 0) + gainFromDb(db) / 160);
  }
  return levels;
}

/** The greatest difference in any place of the bar. */
function difference(a: Map<string, number>, b: Map<string, number>): number {
  // Takes the places of both, so a sound that only one preset plays counts with its full level
  // against 0.
  const places = [...new Set([...a.keys(), ...b.keys()])];
  return Math.max(...places.map((place) => Math.abs((a.get(place) ?? 0) - (b.get(place) ?? 0))));
}

test("no two sound alike", () => {
  const feels = BandPresets.builtIn().map((preset) => ({ ...preset, levels: feel(preset) }));
  // Slicing after the index compares each pair once and no preset with itself.
  const alike = feels.flatMap((a, index) =>
    feels
      .slice(index + 1)
      .filter((b) => a.timeSignature === b.timeSignature && difference(a.levels, b.levels) < clearlyHeard)
      .map((b) => `${a.name} and ${b.name}`),
  );
  expect(alike).toEqual([]);
  // The same band, played once more, stays well below.
  for (const preset of BandPresets.builtIn("3/4"))
    expect(difference(feel(preset), feel(preset, 2))).toBeLessThan(clearlyHeard);
});
