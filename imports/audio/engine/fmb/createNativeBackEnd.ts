/*
 * Builds a back end on the native plug-in and returns it once its samples are prepared. The steps
 * depend on each other: the bridge must be ready before the version can be read, the channels are
 * set up before the mixer is built on them, and the library asks the plug-in which samples it
 * lacks. Failure at any step rejects the whole creation.
 */
import { pageSeconds } from "../../../../platform/audio";
import { deviceReady } from "../../../../platform/bridges";
import { nonreactive } from "../../../../platform/reactive";
import { Reports } from "../../../../platform/reports";
import { Conductor } from "../../../playback/Conductor";
import type { BackEnd, ChannelDefinition, CreateBackEnd } from "../BackEnd";
import { FMBMixer } from "./FMBMixer";
import { FMBPlugin } from "./FMBPlugin";
import { FMBSampleLibrary } from "./FMBSampleLibrary";
import { reportedLatency } from "./reportedLatency";

const oldestUsable = 5;
/**
 * Compared in canTearDown, which tells callers whether the plug-in is new enough for close.
 */
const oldestWithTeardown = 8;

/** The phone app's own engine; fails where the plug-in is missing, too old or refuses. */
export const createNativeBackEnd: CreateBackEnd = async (channels, samples) => {
  const { nativeAudio } = await deviceReady();
  const plugin = nativeAudio && new FMBPlugin(nativeAudio);
  // A missing bridge and a version below 5 end alike; a bridge without a version counts as 0.
  if (!plugin || plugin.apiVersion < oldestUsable) throw new Error("There is no usable native audio plug-in");
  breadcrumb("Native audio plug-in, API version " + plugin.apiVersion);
  await plugin.setup({ channels }).catch((error: unknown) => {
    // Reported here, then thrown on, so that no back end is built on channels the plug-in refused.
    Reports.exception(error);
    throw error;
  });
  const backEnd = new NativeBackEnd(plugin, channels);
  await backEnd.sampleLibrary.prepare(samples);
  return backEnd;
};

class NativeBackEnd implements BackEnd {
  readonly mixer: FMBMixer;
  readonly sampleLibrary: FMBSampleLibrary;

  constructor(
    private readonly plugin: FMBPlugin,
    channels: readonly ChannelDefinition[],
  ) {
    this.mixer = new FMBMixer(plugin);
    this.mixer.createChannels(channels);
    // Called when the plug-in refuses a note, not when a sample fails to load.
    this.sampleLibrary = new FMBSampleLibrary(this.mixer, plugin, (error) => {
      // The engine has stopped by itself.
      console.error(error);
      // Read outside reactive tracking, so that a failure can't tie some running computation to
      // the conductor.
      if (nonreactive(() => Conductor.playing())) Conductor.pause();
    });
  }

  get canTearDown(): boolean {
    return this.plugin.apiVersion >= oldestWithTeardown;
  }

  /** Every time given to the plug-in is on the page's clock. */
  currentTime(): number {
    return pageSeconds();
  }

  latency(): number {
    // The first call also starts the polling, so it returns 0 whatever the phone would say.
    return reportedLatency();
  }

  async startEngine(): Promise<void> {
    await this.plugin.startEngine();
    breadcrumb("FMB engine started");
  }

  async stopEngine(): Promise<void> {
    await this.plugin.stopEngine();
    breadcrumb("FMB engine stopped");
  }

  async close(): Promise<void> {
    await this.plugin.teardown();
  }
}

function breadcrumb(message: string): void {
  Reports.breadcrumb({ category: "audio", level: "debug", message });
}
