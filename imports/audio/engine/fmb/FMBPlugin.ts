/*
 * Turns the callback-style functions of the native bridge into promises. Rare commands go straight
 * through send, while playing, fading and stopping notes are queued and sent as one batch by a
 * timer. The answer to a batch is matched to the waiting callers by position, so the order of the
 * queue has to be kept. Failures told as strings reach the callers as FMBPluginError.
 */
import type { NativeAudioBridge } from "../../../../platform/bridges";
import { Reports } from "../../../../platform/reports";
import type { EQBand } from "../base/EQ";
import { FMBPluginError } from "./FMBPluginError";

/**
 * A queued command with the two ends of its caller's promise, which settle or flush must call
 * later.
 */
interface Invocation {
  command: string;
  argument: object;
  resolve(answer: unknown): void;
  reject(error: unknown): void;
}

export interface NativeSampleKey {
  sampleId: string;
  packageId: string;
}

export interface NativePlay {
  sampleId: string;
  channel: string;
  /** Times are seconds of the page's clock. */
  atTime: number;
  volume: number;
  offset: number;
  playbackRate: number;
  fadeInDuration: number;
}

/**
 * The wait runs from the first queued command and isn't extended by later ones, so a command is
 * held back by about this long at most while the engine runs.
 */
const batchMs = 50;
const oldestWithEQ = 6;
/**
 * Compared with the error message in flush: this failure still rejects the callers but isn't
 * reported.
 */
const notRunning = "com.quavermill.AudioEngineNotRunning";

/**
 * The commands of the native audio plug-in. Those that come with every note are gathered, so that they cross
 * the phone's bridge together.
 */
export class FMBPlugin {
  private queue: Invocation[] = [];
  private flushTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly bridge: NativeAudioBridge) {}

  /**
   * A bridge that tells no version counts as 0 and so falls below every minimum that is checked.
   */
  get apiVersion(): number {
    return this.bridge.apiVersion ?? 0;
  }

  setup(argument: { channels: readonly { id: string; polyphonyLimit: number }[] }) {
    return this.send("setup", argument);
  }

  teardown() {
    return this.send("teardown");
  }

  /**
   * Answers with the samples whose audio the plug-in lacks; the audio itself goes through
   * storeSample.
   */
  defineSamples(samples: readonly (NativeSampleKey & { duration: number })[]) {
    return this.send("defineSamples", samples) as Promise<{ samplesThatNeedStoring: NativeSampleKey[] }>;
  }

  storeSample(argument: NativeSampleKey & { audioData: Uint8Array; duration: number }) {
    return this.send("storeSample", argument);
  }

  startEngine() {
    return this.send("startEngine");
  }

  /** What waits to be sent goes out with the next start of playback. */
  stopEngine() {
    clearTimeout(this.flushTimer);
    // Must be cleared along with the timer, or enqueue would take the old handle for a running one
    // and never start another.
    this.flushTimer = undefined;
    return this.send("stopEngine");
  }

  setMasterVolume(volume: number) {
    return this.send("setMasterVolume", { volume });
  }

  setMasterPitchShift(cents: number) {
    return this.send("setMasterPitchShift", { cents });
  }

  /** Older plug-ins have no equalisers. */
  async setMasterEQ(bands: readonly EQBand[]) {
    // Below version 6 this resolves without touching the bridge, so callers needn't check the
    // version themselves.
    if (this.apiVersion >= oldestWithEQ) await this.send("setMasterEQ", bands);
  }

  setChannelVolume(channel: string, volume: number) {
    return this.send("setChannelVolume", { channel, volume });
  }

  setChannelPan(channel: string, pan: number) {
    return this.send("setChannelPan", { channel, pan });
  }

  setChannelMuted(channel: string, muted: boolean) {
    return this.send("setChannelMuted", { channel, muted });
  }

  async setChannelEQ(channel: string, bands: readonly EQBand[]) {
    if (this.apiVersion >= oldestWithEQ) await this.send("setChannelEQ", { channel, bands });
  }

  playSample(argument: NativePlay) {
    return this.enqueue("playSample", argument) as Promise<{ playbackId?: string } | undefined>;
  }

  fadePlayback(argument: { playbackId: string; atTime: number; level: number; fadeDuration: number }) {
    return this.enqueue("fadePlayback", argument);
  }

  stopPlayback(argument: { playbackId: string; atTime: number; fadeDuration: number }) {
    return this.enqueue("stopPlayback", argument);
  }

  private send(command: string, argument?: object): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const run = this.bridge[command];
      if (typeof run !== "function") return reject(new FMBPluginError("Unknown command " + command));
      // The function is called on the bridge so that it keeps its `this`. Its last two arguments
      // are the success and the failure callback.
      run.call(this.bridge, argument, resolve, (error) => reject(FMBPluginError.from(error)));
    });
  }

  private enqueue(command: string, argument: object): Promise<unknown> {
    return new Promise((resolve, reject) => {
      this.queue.push({ command, argument, resolve, reject });
      // Only the first command of a batch starts the timer; those that follow find it set and just
      // join the queue.
      this.flushTimer ??= setTimeout(() => void this.flush(), batchMs);
    });
  }

  private async flush(): Promise<void> {
    // Timer and queue are both renewed before the wait for the answer. Commands that arrive
    // meanwhile form a batch of their own instead of slipping into one already sent.
    this.flushTimer = undefined;
    const batch = this.queue;
    this.queue = [];
    if (batch.length === 0) return;
    try {
      const answer = await this.send(
        "sendBatchedCommands",
        batch.map(({ command, argument }) => [command, argument]),
      );
      this.settle(batch, answer);
    } catch (error) {
      // Nobody may be left waiting, whatever went wrong.
      for (const { reject } of batch) reject(error);
      if (!(error instanceof FMBPluginError && error.message === notRunning))
        Reports.exception(new Error(`Error in batched command result from ZODAZ: ${String(error)}`));
    }
  }

  /**
   * The results come as a bare array or under `results`, one for each command in the order sent.
   * Where there are fewer, the remaining callers get undefined: for three commands and the results
   * [{ playbackId }, { error }], the first resolves, the second rejects and the third resolves
   * with undefined, which a playback takes as not played.
   */
  private settle(batch: readonly Invocation[], answer: unknown): void {
    const results = (Array.isArray(answer) ? answer : (answer as { results: unknown[] }).results) as (
      { error?: unknown } | undefined
    )[];
    // Checked before anything is settled, so that a mismatch makes flush reject the whole batch.
    if (results.length > batch.length)
      throw new Error("Invocation not found for " + JSON.stringify(results[batch.length]));
    batch.forEach(({ resolve, reject }, i) => {
      const result = results[i];
      if (result?.error !== undefined) reject(FMBPluginError.from(result.error));
      else resolve(result);
    });
  }
}
