/*
 * Times how long a band takes to rebuild its plans for a long song, once for each 4/4 preset with
 * its instruments switched on. Each preset gives the median of several runs, and from those
 * medians come the middle value and the slowest preset by name. The limit is only printed next to
 * the result; exceeding it fails nothing.
 */
import { Band } from "../imports/band/Band";
import { BandPresets } from "../imports/band/presets/BandPresets";
import { UserPreferences } from "../imports/user/UserPreferences";
import { buildSong } from "../imports/testing/buildSong";

export const name = "Band";

const most = 30;
const rounds = 15;

/** Plans are rebuilt while the song plays, in the tick that starts a repetition. */
export async function run(): Promise<void> {
  // Both click keys read as true and other keys as undefined, while set stores nothing.
  UserPreferences.keepIn({
    get: (key) => /^click(FeaturePreview|Enabled)$/.test(key) || undefined,
    set() {},
  });
  const line = "G G C C | D7 D7 G G | Em Em C G/B | Am D7 G G ";
  const song = buildSong(`${line.repeat(25)}`, { services: { createBand: (of) => new Band(of) } });
  const bars = song.linearized.measures.length;
  let [slowest, slowestName] = [0, ""];
  const medians: number[] = [];
  for (const preset of BandPresets.all("4/4")) {
    song.band.loadPreset(preset);
    for (const instrument of Object.values(song.band.instruments)) instrument.setEnabled(true);
    const times = Array.from({ length: rounds }, () => {
      const start = performance.now();
      song.band.generatePlans();
      return performance.now() - start;
    }).sort((a, b) => a - b);
    // Of 15 sorted times this is index 7, so one slow first run doesn't distort the result.
    const median = times[Math.floor(rounds / 2)]!;
    medians.push(median);
    if (median > slowest) [slowest, slowestName] = [median, preset.name];
  }
  medians.sort((a, b) => a - b);
  const middle = medians[Math.floor(medians.length / 2)]!;
  console.log(
    `Plans for ${bars} bars, click included: ${middle.toFixed(1)} ms in the middle of ${medians.length} presets, ` +
      `${slowest.toFixed(1)} ms for "${slowestName}" (at most ${most} ms)`,
  );
}
