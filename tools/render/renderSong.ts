/*
 * Plays a song through the real playback code against a fake back end and mocked timers, then
 * mixes what was scheduled. The sounds are loaded first, since the fake needs their durations.
 * Options are applied to the loaded song before the conductor starts, and time is pushed forward
 * until it stops. The plays collected on the way go to OfflineMixer.
 */
import { mock } from "node:test";
import { nonreactive } from "../../platform/reactive";
import type { SerializedSong } from "../../types/SerializedSong";
import { AudioManager } from "../../imports/audio/engine/AudioManager";
import { BandPresets } from "../../imports/band/presets/BandPresets";
import { Conductor } from "../../imports/playback/Conductor";
import { Crnt } from "../../imports/playback/Crnt";
import { seedRandom } from "../../imports/lib/random";
import { startFakePlayback } from "../../imports/testing/startFakePlayback";
import { InputError } from "./InputError";
import { OfflineMixer } from "./OfflineMixer";
import type { StereoSound } from "./OfflineMixer";
import { readSounds } from "./readSounds";

export interface RenderOptions {
  bpm?: number;
  key?: string;
  /** Id of the band's preset. */
  preset?: string;
  /** Times through the song. */
  rounds?: number;
}

const ringSeconds = 3;

/** What the band plays from the count-in to the last note. The same song gives the same sound. */
export async function renderSong(song: SerializedSong, options: RenderOptions = {}): Promise<StereoSound> {
  const { sounds, sampleRate } = await readSounds();
  seedRandom(1);
  // setImmediate stays real: passTime awaits it after each tick, so that promises woken by the
  // timers can go on.
  mock.timers.enable({ apis: ["setTimeout", "setInterval"] });
  try {
    const fake = await startFakePlayback({
      durationOf: (id) => sounds.get(id)!.length / sampleRate,
      async passTime(milliseconds) {
        mock.timers.tick(milliseconds);
        await new Promise(setImmediate);
      },
    });
    const { band, prefs } = Crnt.loadSong({ song });
    if (options.preset) {
      const preset = BandPresets.findById(options.preset);
      // A preset that wasn't found fails this test just as one in another time signature does.
      if (preset?.timeSignature !== band.timeSignature())
        throw new InputError(`There is no preset "${options.preset}" in ${band.timeSignature()}`);
      band.loadPreset(preset);
    }
    if (options.bpm) prefs.setBpm(options.bpm);
    if (options.key) prefs.setKey(options.key);
    prefs.autoFinish.setReps(options.rounds ?? 1);
    prefs.autoFinish.enable();
    await fake.advance(1);
    fake.backEnd.time = 0;
    // Not awaited, because the mocked timers move only when they are ticked, which the loop below
    // brings about.
    void Conductor.play();
    do await fake.advance(0.5);
    while (nonreactive(() => Conductor.playing()));
    const channels = new Map(AudioManager.mixer!.channels);
    const mixer = new OfflineMixer({ sounds, sampleRate, channels });
    // The extra seconds let the last notes ring out.
    return mixer.render(fake.plays, fake.backEnd.time + ringSeconds);
  } finally {
    // Timers and random numbers are shared by the process, so they are put back even when
    // rendering throws.
    mock.timers.reset();
    seedRandom(null);
  }
}
