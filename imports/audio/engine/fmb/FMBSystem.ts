/*
 * Puts the native engine together and offers it as a back end. The bridge is looked up once, and
 * the promise of that is shared by available and create. Creation then runs in a fixed order: set
 * up the channels, build mixer and library, prepare the samples. After that the system mostly
 * hands calls on to the plug-in, and a refused note pauses the conductor.
 */
import { pageSeconds } from "../../../../platform/audio";
import { deviceReady } from "../../../../platform/bridges";
import { device } from "../../../../platform/device";
import { nonreactive, ReactiveValue } from "../../../../platform/reactive";
import { Reports } from "../../../../platform/reports";
import { Conductor } from "../../../playback/Conductor";
import type { BackEnd, ChannelDefinition } from "../BackEnd";
import type { PreparedSample } from "../base/Sample";
import { FMBMixer } from "./FMBMixer";
import { FMBPlugin } from "./FMBPlugin";
import { FMBSampleLibrary } from "./FMBSampleLibrary";
import { NativeLatency } from "./NativeLatency";

/**
 * Plug-ins below this version are treated as missing.
 */
const oldestUsable = 5;
const oldestWithTeardown = 8;

interface Native {
  /** Absent where the app has none, or one too old. */
  plugin?: FMBPlugin;
  latency?: NativeLatency;
}

const isAvailable = new ReactiveValue<boolean | undefined>(undefined);
/**
 * Keeping the promise means one lookup for the page, and with it one plug-in queue and one latency
 * poll.
 */
let found: Promise<Native> | undefined;

function findNative(): Promise<Native> {
  return (found ??= deviceReady().then(({ nativeAudio, nativeExtras }) => {
    const plugin = nativeAudio && new FMBPlugin(nativeAudio);
    const usable = !!plugin && plugin.apiVersion >= oldestUsable;
    isAvailable.set(usable);
    // Made whether or not the plug-in is usable, as it rests on a bridge of its own.
    const latency = nativeExtras && new NativeLatency(nativeExtras);
    return { plugin: usable ? plugin : undefined, latency };
  }));
}

/** The phone app's own engine. */
export class FMBSystem implements BackEnd {
  readonly mixer: FMBMixer;
  readonly sampleLibrary: FMBSampleLibrary;

  private constructor(
    private readonly plugin: FMBPlugin,
    private readonly nativeLatency: NativeLatency | undefined,
    channels: readonly ChannelDefinition[],
  ) {
    // The library hands the mixer to its samples, so the mixer and its channels come first.
    this.mixer = new FMBMixer(plugin);
    this.mixer.createChannels(channels);
    this.sampleLibrary = new FMBSampleLibrary(this.mixer, plugin, (error) => {
      // The engine has stopped by itself.
      console.error(error);
      // The state is read without making a reactive caller depend on it, and nothing is paused
      // when nothing plays.
      if (nonreactive(() => Conductor.playing())) Conductor.pause();
    });
  }

  /** Whether the app has a usable engine; reactive, nothing while that isn't known. */
  static available(): boolean | undefined {
    // Starts the lookup if need be. The first call returns undefined, and setting the value later
    // wakes whoever read it reactively.
    void findNative();
    return isAvailable.get();
  }

  /** Fails where the plug-in is missing, too old or refuses. */
  static async create(
    channels: readonly ChannelDefinition[],
    samples: readonly PreparedSample[],
  ): Promise<FMBSystem> {
    // Elsewhere the device would never be ready.
    const { plugin, latency }: Native = device().isPhoneApp ? await findNative() : {};
    // Covers a browser, where nothing was looked up, as well as an app whose plug-in is absent or
    // below version 5.
    if (!plugin) throw new Error("FMB audio engine unavailable");
    breadcrumb("FMB engine, API version " + plugin.apiVersion);
    // The failure is reported here and thrown on, so the caller still learns that there is no
    // engine.
    await plugin.setup({ channels }).catch((error: unknown) => {
      Reports.exception(error);
      throw error;
    });
    const system = new FMBSystem(plugin, latency, channels);
    // Until this is done the library has no samples to play.
    await system.sampleLibrary.prepare(samples);
    return system;
  }

  get canTearDown(): boolean {
    return this.plugin.apiVersion >= oldestWithTeardown;
  }

  /** Every time given to the plug-in is on the page's clock. */
  currentTime(): number {
    return pageSeconds();
  }

  latency(): number {
    // Without the extras bridge the latency counts as 0.
    return this.nativeLatency?.seconds ?? 0;
  }

  async startEngine(): Promise<void> {
    // The breadcrumb is left only once the plug-in has agreed; a refusal goes to the caller.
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
