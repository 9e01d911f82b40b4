/*
 * Ties context manager, mixer and sample library together into one back end. create() is the way
 * in: it awaits a context, builds the parts around it, then makes the channels and prepares the
 * samples, so whoever gets the back end finds it ready. Starting and stopping are left to the
 * context manager, while clock and latency are read straight from the context.
 */
import { Reports } from "../../../../platform/reports/Reports";
import { wait } from "../../../../platform/timing";
import type { BackEnd, ChannelDefinition } from "../BackEnd";
import type { PreparedSample } from "../base/Sample";
import { WebAudioClicker } from "./WebAudioClicker";
import { WebAudioContextManager } from "./WebAudioContextManager";
import { WebAudioMixer } from "./WebAudioMixer";
import { WebAudioSampleLibrary } from "./WebAudioSampleLibrary";

/** The browser's own audio graph. */
export class WebAudioBackEnd implements BackEnd {
  readonly mixer: WebAudioMixer;
  readonly sampleLibrary: WebAudioSampleLibrary;
  private _clicker: WebAudioClicker | undefined;

  private constructor(readonly contextManager: WebAudioContextManager) {
    this.mixer = new WebAudioMixer(contextManager.context);
    this.sampleLibrary = new WebAudioSampleLibrary({
      mixer: this.mixer,
      // Passed as a function, so the silent buffer is made when first asked for.
      scratchBuffer: () => contextManager.scratchBuffer,
    });
  }

  static async create(
    channels: readonly ChannelDefinition[],
    samples: readonly PreparedSample[],
  ): Promise<WebAudioBackEnd> {
    const backEnd = new WebAudioBackEnd(await WebAudioContextManager.create());
    backEnd.mixer.createChannels(channels);
    await backEnd.sampleLibrary.prepare(samples);
    return backEnd;
  }

  get context(): AudioContext {
    return this.contextManager.context;
  }

  get clicker(): WebAudioClicker {
    // Made on first use, because a clicker's oscillator runs from its construction on.
    return (this._clicker ??= new WebAudioClicker(this.context));
  }

  currentTime(): number {
    return this.context.currentTime;
  }

  /** Whatever the browser says of it that can be true. */
  latency(): number {
    const { context } = this;
    if (!/Firefox/i.test(navigator.userAgent)) {
      // Zero, a missing value, or 0.75 seconds and more is not believed, and the timestamp is
      // tried instead.
      if (context.outputLatency && context.outputLatency < 0.75) return context.outputLatency;
      const heard = context.getOutputTimestamp?.().contextTime ?? 0;
      const behind = context.currentTime - heard;
      // With the context at 10.0 and 9.9 just heard, the latency is 0.1. A heard time near zero
      // means that no output has been reported yet, so the difference would say nothing.
      if (heard > 0.01 && behind < 0.5) return behind;
    }
    return context.baseLatency || 0;
  }

  async startEngine(): Promise<void> {
    if (this.context.state !== "running") {
      await this.contextManager.startEngine();
      return;
    }
    const before = this.context.currentTime;
    // The context claims to run, so the caller isn't held up; the clock is compared 50 ms later,
    // in the background.
    void wait(50).then(() => {
      if (this.context.currentTime !== before)
        Reports.breadcrumb({
          category: "audio",
          level: "debug",
          message: "AudioContext resumed in background",
        });
      // It may be stuck all the same, and only a start looks after that.
      return this.contextManager.startEngine().catch((error) => Reports.exception(error));
    });
  }

  stopEngine(): Promise<void> {
    return this.contextManager.stopEngine();
  }

  async close(): Promise<void> {
    // Stopping first also pauses the silent element and the media session, which closing the
    // context alone would leave as they are.
    await this.contextManager.stopEngine();
    await this.context.close();
  }
}
