/*
 * Wires the real band and conductor to a fake audio engine. Chart services and conductor parts are
 * provided first, then the audio is started, and last the audio system is told to follow the
 * music; the handle returned moves the clock and lists what was played.
 */
import { AudioSystem } from "../audio/AudioSystem";
import { Band } from "../band/Band";
import { BandPresets } from "../band/presets/BandPresets";
import { provideChartServices } from "../chart/ChartServices";
import { provideConductorParts } from "../playback/Conductor";
import type { ConductorParts } from "../playback/Conductor";
import { Crnt } from "../playback/Crnt";
import { standardConductorParts } from "../playback/standardConductorParts";
import { startFakeAudio } from "./startFakeAudio";
import type { FakeAudio, FakeAudioOptions } from "./startFakeAudio";
import { stubChartServices } from "./stubChartServices";

/** The real band, count-in and conductor over an engine without sound. Load music with `Crnt`. */
export async function startFakePlayback(
  options?: FakeAudioOptions,
  parts: Partial<ConductorParts> = {},
): Promise<FakeAudio> {
  provideChartServices(
    stubChartServices({
      createBand: (song) => new Band(song),
      findBandPreset: (id) => BandPresets.findById(id),
      loadedSongs: () => Crnt.songs(),
    }),
  );
  provideConductorParts({
    ...standardConductorParts,
    // The call of startFakeAudio below initializes the audio. A test can still replace this, since
    // its own parts are spread last.
    initializeAudio: () => Promise.resolve(),
    watchTimeDilation: () => {},
    ...parts,
  });
  const fake = await startFakeAudio(options);
  AudioSystem.followMusic();
  return fake;
}
