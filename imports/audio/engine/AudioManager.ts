/*
 * Owns the current back end and the scheduling clock, and passes playing, mixing and timing on to
 * them. Channels and samples must be defined before initialize, which creates a back end for the
 * chosen mode; gonnaPlay then starts clock and engine, and gonnaStop halts them after the sounds
 * have died away. The state field ties these together: each stop checks it again after waiting, so
 * a play begun meanwhile wins. Definitions, mode and clock outlive a teardown, only the back end
 * is dropped.
 */
import { BackgroundTicker } from "../../../platform/audio";
import type { MakeTicker } from "../../../platform/audio";
import { device, getLocalStorageSafe } from "../../../platform/device";
import { Reports } from "../../../platform/reports/Reports";
import type { BackEnd, ChannelDefinition, CreateBackEnd } from "./BackEnd";
import type { Mixer } from "./base/Mixer";
import type { Playback } from "./base/Playback";
import type { PlayRequest } from "./base/PlayProps";
import type { PreparedSample } from "./base/Sample";
import type { SampleLibrary } from "./base/SampleLibrary";
import { SchedulingClock } from "./clock/SchedulingClock";
import { WebAudioBackEnd } from "./web/WebAudioBackEnd";
import type { WebAudioClicker } from "./web/WebAudioClicker";

export type AudioMode = "web-audio" | "native";

export type EngineState = "stopped" | "starting" | "running" | "stop-pending" | "stopping";

/**
 * What the engine is built from, so that other back ends and tickers can be put in its place.
 */
export interface EngineParts {
  backEnds: Record<AudioMode, CreateBackEnd>;
  makeTicker: MakeTicker;
}

const realParts: EngineParts = {
  backEnds: {
    "web-audio": (channels, samples) => WebAudioBackEnd.create(channels, samples),
    native: async (channels, samples) => {
      // Imported on demand, so the native system is loaded only when that mode is used.
      const { FMBSystem } = await import("./fmb/FMBSystem");
      return FMBSystem.create(channels, samples);
    },
  },
  makeTicker: (milliseconds, onTick) => new BackgroundTicker(milliseconds, onTick),
};

/**
 * In seconds. Events may be handed over up to 0.8 early with a tick every 0.2, so several ticks
 * fall within the window and a late one loses nothing.
 */
const relaxed = { toleranceEarly: 0.8, tickInterval: 0.2 };
/** While settings are turned, what is scheduled must not lie far ahead. */
const responsive = { toleranceEarly: 0.3, tickInterval: 0.06 };
/**
 * In milliseconds, unlike the clock settings above.
 */
const silencePoll = 500;
/**
 * Milliseconds the engine runs on after no playback is left.
 */
const lastRing = 1000;

/** The one way to the audio engine: starts it, plays on it, and stops it when everything has ended. */
class AudioManagerClass {
  channelDefinitions: readonly ChannelDefinition[] = [];
  sampleDefinitions: readonly PreparedSample[] = [];
  currentState: EngineState = "stopped";

  private _mode: AudioMode | undefined;
  /**
   * Kept when the back end changes, since it asks currentTime for the time on each call.
   */
  private _clock: SchedulingClock | undefined;
  private backEnd: BackEnd | undefined;
  /**
   * The wait under way, shared by all who ask; cancelling it resolves the promise with false.
   */
  private silence: { promise: Promise<boolean>; cancel: () => void } | undefined;

  constructor(private parts: EngineParts) {}

  /** Everything that plays goes on through here, but is heard elsewhere, or nowhere. */
  replaceParts(parts: EngineParts): void {
    // Ends a pending stop first, so that it can't go on to stop the new engine.
    this.cancelWaitForPlaybackToFinish();
    this._clock?.stop();
    this.parts = parts;
    this.currentState = "stopped";
    // The clock goes too because it was built with the old ticker, and the mode is chosen anew on
    // its next reading.
    this.backEnd = this._clock = this._mode = undefined;
  }

  defineChannels(definitions: readonly ChannelDefinition[]): void {
    this.channelDefinitions = definitions;
  }

  defineSamples(definitions: readonly PreparedSample[]): void {
    this.sampleDefinitions = definitions;
  }

  get mode(): AudioMode {
    return (this._mode ??= chooseMode());
  }

  set mode(mode: AudioMode) {
    this._mode = mode;
    Reports.setTags({ "audio-mode": mode });
  }

  async initialize(): Promise<void> {
    Reports.setTags({ "audio-mode": this.mode });
    breadcrumb("Initializing AudioManager with mode = " + this.mode);
    // Checked before a back end is created, as both lists are handed to it at that moment.
    if (this.channelDefinitions.length === 0)
      throw new Error("Channels not defined before AudioManager init");
    if (this.sampleDefinitions.length === 0) throw new Error("Samples not defined before AudioManager init");
    if (this.mode === "native") {
      try {
        this.backEnd = await this.createBackEnd();
        return;
      } catch (error) {
        console.error(error);
        // createBackEnd reads the mode, so it has to change before the second attempt below. The
        // change lasts, and later initialisations go straight to web audio.
        this.mode = "web-audio";
      }
    }
    this.backEnd = await this.createBackEnd();
  }

  async teardown(): Promise<void> {
    const { backEnd } = this;
    for (const playback of backEnd?.mixer.allPlaybacks() ?? []) playback.destroy();
    // Dropped before the close is awaited, so meanwhile currentTime already gives -1 and the mixer
    // is gone.
    this.backEnd = undefined;
    // An engine that fails even to end must not keep the next one from starting.
    await backEnd?.close().catch((error) => Reports.exception(error));
  }

  async gonnaPlay(): Promise<void> {
    // Calls off a pending stop before the state changes; the waiting gonnaStop then gets false and
    // leaves the engine alone.
    this.cancelWaitForPlaybackToFinish();
    this.currentState = "starting";
    this.clock.start();
    try {
      await this.backEnd?.startEngine();
    } catch (error) {
      console.error(error);
      // Back to stopped, so the state doesn't claim a start that failed; the caller still gets the
      // error.
      this.currentState = "stopped";
      throw error;
    }
    this.currentState = "running";
  }

  /** Nothing for a sample that isn't there. */
  playSample(request: PlayRequest & { id: string }): Playback | undefined {
    return this.sampleLibrary.playSample(request);
  }

  /** Stops the engine once every sound has ended; the native one only when forced. */
  async gonnaStop(force = false): Promise<void> {
    if (this.mode === "native" && !force) return;
    // Nothing to do unless running, which also makes a repeated call harmless while the first one
    // waits.
    if (this.currentState !== "running") return;
    this.currentState = "stop-pending";
    const silent = await this.waitForPlaybackToFinish();
    // The state may have changed during the wait. The cast is needed because TypeScript still
    // takes it for the value assigned above.
    if (!silent || (this.currentState as EngineState) !== "stop-pending") return;
    this.currentState = "stopping";
    this.clock.stop();
    void this.backEnd?.stopEngine();
    this.currentState = "stopped";
  }

  /** True once no sound is left; false when something is going to play after all. */
  waitForPlaybackToFinish(): Promise<boolean> {
    // A finished wait stays here as well, until cancelWaitForPlaybackToFinish clears it; gonnaPlay
    // does that before each start.
    if (this.silence) return this.silence.promise;
    if (!this.mixer) return Promise.resolve(true);
    let settle!: (silent: boolean) => void;
    const promise = new Promise<boolean>((resolve) => (settle = resolve));
    let timer: ReturnType<typeof setTimeout>;
    // Looks every 500 ms while something sounds. Once nothing does, it waits 1000 ms more without
    // looking again; only a cancel can stop it then.
    const look = () => {
      const sounding = this.mixer?.allPlaybacks().length ?? 0;
      timer = sounding === 0 ? setTimeout(() => settle(true), lastRing) : setTimeout(look, silencePoll);
    };
    timer = setTimeout(look, silencePoll);
    this.silence = {
      promise,
      cancel() {
        clearTimeout(timer);
        // Releases those who wait, who would otherwise hang once the timer is cleared. After a
        // true this has no effect, as a promise settles once.
        settle(false);
      },
    };
    return promise;
  }

  cancelWaitForPlaybackToFinish(): void {
    this.silence?.cancel();
    this.silence = undefined;
  }

  get canTearDown(): boolean {
    return !!this.backEnd?.canTearDown;
  }

  fallbackToWebAudio(): void {
    // Changes the mode only; the back end is replaced at the next initialize.
    if (this.mode === "native") this.mode = "web-audio";
  }

  /** Seconds of the back end's audio clock; -1 while there is none. */
  currentTime(): number {
    return this.backEnd?.currentTime() ?? -1;
  }

  setHighlyResponsive(on: boolean): void {
    // Alters the existing clock in place, so events already scheduled on it are kept.
    Object.assign(this.clock, on ? responsive : relaxed);
  }

  /** Seconds until what the clock says is heard. */
  get latency(): number {
    return this.backEnd?.latency() ?? 0;
  }

  get clock(): SchedulingClock {
    return (this._clock ??= new SchedulingClock({
      // A function and not a fixed back end, so the clock follows whichever one is current.
      timeFunction: () => this.currentTime(),
      toleranceLate: 1,
      makeTicker: this.parts.makeTicker,
      ...relaxed,
    }));
  }

  get mixer(): Mixer | undefined {
    return this.backEnd?.mixer;
  }

  get sampleLibrary(): SampleLibrary {
    if (!this.backEnd) throw new Error("There is no sample library before the audio system is initialised");
    return this.backEnd.sampleLibrary;
  }

  get webAudioContext(): AudioContext {
    return this.webBackEnd.context;
  }

  get webAudioScratchBuffer(): AudioBuffer {
    return this.webBackEnd.contextManager.scratchBuffer;
  }

  /** Where the recorder takes the whole mix. */
  get webAudioRecoderTap(): AudioNode {
    return this.webBackEnd.mixer.masterChannel.compressorNode;
  }

  get webAudioClicker(): WebAudioClicker {
    return this.webBackEnd.clicker;
  }

  private createBackEnd(): Promise<BackEnd> {
    return this.parts.backEnds[this.mode](this.channelDefinitions, this.sampleDefinitions);
  }

  private get webBackEnd(): WebAudioBackEnd {
    // Fails both when there is no back end and when another kind is in use, so the web-only
    // getters can't be used in native mode.
    if (!(this.backEnd instanceof WebAudioBackEnd)) throw new Error("There is no WebAudioContextManager");
    return this.backEnd;
  }
}

export const AudioManager = new AudioManagerClass(realParts);

/**
 * Picks the mode in order of precedence. Android and Mac get web audio whatever is stored; next
 * comes the stored wish, where "fmb" gives native even outside the phone app. Without a wish, the
 * phone app is native except where the user agent names OS 11, 12 or 13, as in "OS 12_4", and
 * everything else is web audio.
 */
function chooseMode(): AudioMode {
  const { isAndroid, isMac, isPhoneApp } = device();
  // The navigator may be missing outside a browser; an empty text then matches no system version.
  const userAgent = globalThis.navigator?.userAgent ?? "";
  if (isAndroid || isMac) return "web-audio";
  const asked = getLocalStorageSafe("qm.audio-mode");
  if (asked === "fmb") return "native";
  if (asked === "web-audio-2" || !isPhoneApp || /OS 1[123]_/.test(userAgent)) return "web-audio";
  return "native";
}

function breadcrumb(message: string): void {
  Reports.breadcrumb({ category: "audio", message });
}
