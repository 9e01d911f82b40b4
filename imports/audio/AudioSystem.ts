/*
 * Brings up audio in stages: channel and sample definitions go to AudioManager, the packages are
 * downloaded, the engine starts, and autoruns then copy volume, pan, mute and pitch into its
 * mixer. Promises held in the module let parallel callers share each stage. Teardown clears only
 * the engine's stage, so a restart reuses the definitions and the finished download.
 */
import { ToastAlert } from "../../platform/dialogs";
import { autorun, nonreactive, ReactiveValue } from "../../platform/reactive";
import type { Computation } from "../../platform/reactive";
import { Reports } from "../../platform/reports/Reports";
import { wait } from "../../platform/timing";
import { staticInstruments } from "../band/staticInstruments";
import type { Song } from "../chart/Song";
import { Conductor } from "../playback/Conductor";
import { Crnt } from "../playback/Crnt";
import { UserPreferences } from "../user/UserPreferences";
import type { ChannelDefinition } from "./engine/BackEnd";
import type { Channel } from "./engine/base/Channel";
import { AudioManager } from "./engine/AudioManager";
import { MasterPitch } from "./MasterPitch";
import { MasterVolume } from "./MasterVolume";
import { AudioPackageError, AudioPackageLoader, getAllAudioPackageURLs } from "./samples/AudioPackageLoader";
import { sampleDefinitionsByChannel } from "./samples/sampleDefinitions";

/**
 * The mixer's channels are looked up by these ids, so "count" and "click" must match the names
 * used in syncMixer.
 */
const channels: readonly ChannelDefinition[] = [
  { id: "count", polyphonyLimit: 12 },
  { id: "guitar", polyphonyLimit: 50 },
  { id: "bass", polyphonyLimit: 16 },
  { id: "mandolin", polyphonyLimit: 24 },
  { id: "feet", polyphonyLimit: 16 },
  { id: "click", polyphonyLimit: 4 },
];

/** Leaves room for the whole band before the compressor. */
export const instrumentHeadroom = 0.6;
/**
 * Lower bound of the count-in and click volumes before the master volume is applied: a setting of
 * 0 becomes 0.001. Silence comes from the muted flag instead.
 */
const faintest = 0.001;

let download: Promise<void> | undefined;
let setUpAndDownload: Promise<void> | undefined;
let initialization: Promise<void> | undefined;
let mixerSync: Computation | undefined;
let planGeneration: Computation | undefined;

/** Brings the audio engine up once, and keeps its mixer in step with the band that is heard. */
export const AudioSystem = {
  oneTimeSetup(): void {
    AudioManager.defineChannels(channels);
    // Flattens the lists kept by channel into one, writing the channel's name into each
    // definition.
    AudioManager.defineSamples(
      Object.entries(sampleDefinitionsByChannel).flatMap(([channel, definitions]) =>
        definitions.map((definition) => ({ ...definition, channel })),
      ),
    );
  },

  /** Never fails: whoever waits for a sample that didn't arrive goes on waiting. */
  downloadAudio(): Promise<void> {
    // The catch belongs to the stored promise, so everyone who shares the download sees it
    // resolve, and a failure is reported and shown once.
    return (download ??= AudioPackageLoader.downloadPackages(getAllAudioPackageURLs()).catch((error) => {
      Reports.exception(error);
      ToastAlert.alert(downloadFailure(error), "danger");
      // Calls within the next second still share the failed attempt and raise no second alert; a
      // later one starts a new download.
      setTimeout(() => (download = undefined), 1000);
    }));
  },

  // The first call defines and downloads; others join the same promises. The engine starts once
  // the download has settled, even if it failed. A failed start also stays stored until teardown
  // clears it.
  async initialize(): Promise<void> {
    if (!setUpAndDownload) {
      this.oneTimeSetup();
      setUpAndDownload = this.downloadAudio();
    }
    await setUpAndDownload;
    return (initialization ??= initializeEngine());
  },

  /** From now on the mixer and the band's plans keep up with what is loaded and set. */
  followMusic(): void {
    // Stops earlier computations first, so that a second call doesn't leave two sets writing to
    // the mixer.
    this.stopFollowingMusic();
    mixerSync = autorun(syncMixer, { detached: true });
    planGeneration = Crnt.automaticallyGenerateBandPlans();
  },

  stopFollowingMusic(): void {
    mixerSync?.stop();
    planGeneration?.stop();
  },

  async teardown(): Promise<void> {
    // Stops the writers before their mixer goes away. Clearing the promise lets the next
    // initialize build a new engine.
    this.stopFollowingMusic();
    initialization = undefined;
    await AudioManager.teardown();
  },

  async restart({ pause = 0.5 } = {}): Promise<void> {
    await this.teardown();
    // The pause is in seconds: 0.5 waits 500 ms.
    await wait(pause * 1000);
    await this.initialize();
  },
};

async function initializeEngine(): Promise<void> {
  // Only reports a slow start; it doesn't abort it.
  const slow = setTimeout(
    () => Reports.message("Audio not loaded even after 20 seconds", { level: "error" }),
    20_000,
  );
  try {
    await AudioManager.initialize();
  } catch (error) {
    ToastAlert.alert("The audio system could not start. Please reload the page and try again.", "danger");
    // Thrown on after the alert, so callers of initialize learn of the failure and the steps below
    // are skipped.
    throw error;
  } finally {
    clearTimeout(slow);
  }
  // Not awaited, so initialize can finish while samples are still being loaded.
  AudioManager.sampleLibrary.loadAudioIntoSamples().catch((error) => Reports.exception(error));
  AudioSystem.followMusic();
}

function downloadFailure(error: unknown): string {
  // fetch rejects with a TypeError when the network fails; a package error counts when it is
  // marked as such or mentions a 404.
  const ofNetwork =
    error instanceof TypeError ||
    (error instanceof AudioPackageError && (error.isNetworkError || error.message.includes("404 ")));
  return ofNetwork
    ? "Unable to download audio over the network. Usually this is because of an issue with your internet connection. Try reloading the page or connecting to another network if possible."
    : "An error occured while downloading Quaver Mill's audio files. Please reload the page and try again.";
}

function syncMixer(): void {
  // Holds just the song, so the instruments' autorun depends on a change of song and not on each
  // new position.
  const heardSong = new ReactiveValue<Song | undefined>(undefined);
  autorun(() => {
    // The current song wins; otherwise it is the one at the conductor's position. With no position
    // the index is -1, which finds no song.
    const song = Crnt.song() ?? Crnt.reactiveSongs()[Conductor.displayState.position()?.song() ?? -1];
    // Compared without tracking, because this autorun would otherwise depend on the value it sets
    // itself.
    if (song !== nonreactive(() => heardSong.get())) heardSong.set(song);
  });
  autorun(() => {
    // A change of master volume or song reruns this and sets up the instruments anew; their own
    // volume, pan and mute are tracked inside keepInStep. An instrument at 0.5 with master volume
    // 1 is written as 0.5 × 0.6 × 1 = 0.3. With no band, the static instruments are used.
    const masterVolume = MasterVolume.get();
    const band = heardSong.get()?.band;
    for (const instrument of Object.values(band?.reactiveInstruments() ?? staticInstruments()))
      keepInStep(instrument.id, () => ({
        volume: instrument.volume() * instrumentHeadroom * masterVolume,
        pan: instrument.pan(),
        muted: instrument.globalMute() || (!!band?.clickTrack.enabled() && band.clickTrack.mutingBand()),
      }));
  });
  keepInStep("count", () => ({
    volume: Math.max(faintest, UserPreferences.get("countInVolume") as number) * MasterVolume.get(),
    muted: !UserPreferences.get("countInEnabled"),
  }));
  keepInStep("click", () => ({
    volume: Math.max(faintest, UserPreferences.get("clickVolume") as number) * MasterVolume.get(),
    muted: !UserPreferences.get("clickEnabled"),
  }));
  autorun(() => {
    // Without a mixer the pitch isn't even read, so no later change would rerun this. That is why
    // followMusic comes after the engine's initialisation.
    if (AudioManager.mixer) AudioManager.mixer.masterChannel.pitchShift = MasterPitch.getCents();
  });
}

type Levels = Partial<Pick<Channel, "volume" | "pan" | "muted">>;

/**
 * Writes a channel's levels whenever they change. They are compared with what was written last: the channel
 * itself lags behind, and stands still while the engine is suspended.
 */
function keepInStep(channelId: string, levels: () => Levels): void {
  // Lives outside the autorun, so it remembers values from one run to the next.
  const written: Levels = {};
  autorun(() => {
    const channel = AudioManager.mixer?.channel(channelId);
    // Called even when the channel is missing, so that the settings are tracked and a later change
    // tries again.
    const next = levels();
    for (const name of Object.keys(next) as (keyof Levels)[]) {
      // A level skipped for want of a channel isn't noted as written, so the next run still writes
      // it.
      if (!channel || next[name] === written[name]) continue;
      Object.assign(channel, { [name]: next[name] });
      Object.assign(written, { [name]: next[name] });
    }
  });
}
