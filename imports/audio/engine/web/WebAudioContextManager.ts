/*
 * Takes one audio context through its life and keeps starts and stops from crossing. startEngine
 * tells the media session and the silent element, resumes the context, plays a silent frame to
 * unlock the audio, then checks in the background whether the clock moves. stopEngine undoes the
 * first two and suspends. Two flags, _suspending and _resumeAfterSuspend, carry a start that
 * arrives during a suspension over to its end.
 */
import { makeAudioContext } from "../../../../platform/audio";
import { device } from "../../../../platform/device";
import { Reports } from "../../../../platform/reports/Reports";
import { wait } from "../../../../platform/timing";
import { stuckContextMessage } from "../audioIssueMessages";
import { showAudioIssueNotice } from "../showAudioIssueNotice";
import { SilentTagAudioPlayer } from "./SilentTagAudioPlayer";

const usualSampleRate = 44100;
/** Without a gesture a resume may never settle. Whoever starts the beat then finds that the clock stands still. */
const longestResume = 500;

/** Owns the audio context: starts and suspends it, and works around what platforms do to it. */
export class WebAudioContextManager {
  /**
   * May be replaced while create() runs, but not afterwards, so a context taken from a finished
   * manager stays the right one.
   */
  private __context: AudioContext;
  private __scratchBuffer: AudioBuffer | undefined;
  private _audioUnlocked = false;
  private _suspending = false;
  private _resumeAfterSuspend = false;

  private constructor() {
    this.__context = makeContext();
  }

  static async create(): Promise<WebAudioContextManager> {
    const manager = new WebAudioContextManager();
    // Must come before the next fix, which patches the context object itself and would be lost if
    // that were replaced.
    await manager._applySafariSampleRateFix();
    manager._applySamsungA32Fix();
    if (device().isIOS) SilentTagAudioPlayer.init();
    return manager;
  }

  get context(): AudioContext {
    return this.__context;
  }

  /** One frame of silence. */
  get scratchBuffer(): AudioBuffer {
    return (this.__scratchBuffer ??= this.__context.createBuffer(1, 1, usualSampleRate));
  }

  async startEngine(): Promise<void> {
    breadcrumb(`gonnaPlay called (currentTime: ${this.__context.currentTime})`, "debug");
    setPlaybackState("playing");
    // Called before the first await, so that the element's play still falls within the gesture
    // that caused the start.
    SilentTagAudioPlayer.setActivelyPlaying(true);
    await this._resumeContext();
    this._unlockWAA();
    // Not awaited, since it takes at least 550 ms and the band shouldn't wait for it.
    this._checkForStuckContext().catch((error) => Reports.exception(error));
  }

  async stopEngine(): Promise<void> {
    breadcrumb(`gonnaStop called (currentTime: ${this.__context.currentTime})`, "debug");
    setPlaybackState("paused");
    SilentTagAudioPlayer.setActivelyPlaying(false);
    await this._suspendContext();
  }

  /** A context that says it runs while its clock stands still is restarted once; then the user is told. */
  async _checkForStuckContext(): Promise<void> {
    await wait(50);
    const stuckAt = this.__context.currentTime;
    await wait(500);
    // A healthy clock that read 5.0 now reads about 5.5; reading exactly 5.0 again means that it
    // is stuck.
    if (!this.isStuckAt(stuckAt)) return;
    breadcrumb(`Restarting stuck context (stuck at ${stuckAt})`, "info");
    await this.__context
      .suspend()
      .then(() => this._resumeContext())
      .catch(() => this._resumeContext());
    await wait(100);
    const stillAt = this.__context.currentTime;
    await wait(2000);
    if (!this.isStuckAt(stillAt)) return;
    Reports.message(`Audio context is stuck (${device().isApple ? "iOS" : "not iOS"})`, { level: "error" });
    showAudioIssueNotice({ message: stuckContextMessage(), action: "reload" });
  }

  private isStuckAt(time: number): boolean {
    // A suspended context stands still too, and rightly so; hence the look at the state.
    return this.__context.currentTime === time && this.__context.state === "running";
  }

  /** Some contexts open at a rate at which everything crackles; the second one doesn't. */
  private async _applySafariSampleRateFix(): Promise<void> {
    const old = this.__context;
    if (!device().isIOS || old.sampleRate === usualSampleRate) return;
    breadcrumb(`Fixing iOS sample rate (was ${old.sampleRate})`, "info");
    const source = old.createBufferSource();
    source.buffer = old.createBuffer(1, 1, usualSampleRate);
    source.connect(old.destination);
    // One silent frame at the usual rate is played in the old context before it is closed. If
    // closing fails, that is just reported, and the new context is made all the same.
    source.start(0);
    source.disconnect();
    await old
      .close()
      .catch(() =>
        Reports.message("Failed to close old context while fixing sample rate", { level: "warning" }),
      );
    this.__context = makeContext();
  }

  /** This phone never comes back from a suspended context. */
  private _applySamsungA32Fix(): void {
    if (!navigator.userAgent.includes("SM-A32")) return;
    breadcrumb("Patching Samsung A32 AudioContext suspend bug", "info");
    // Stopping then goes through as usual, but the context keeps running and its clock moves on.
    this.__context.suspend = () => Promise.resolve();
  }

  private _unlockWAA(): void {
    // Set when the silent frame has ended, not when it was started, so later starts try again
    // until one has really been played.
    if (this._audioUnlocked) return;
    const source = this.__context.createBufferSource();
    source.buffer = this.scratchBuffer;
    source.connect(this.__context.destination);
    source.onended = () => {
      breadcrumb("WAA context unlocked", "info");
      source.disconnect();
      this._audioUnlocked = true;
    };
    breadcrumb("Resuming context (second time)", "debug");
    this.__context.resume().catch((error) => Reports.exception(error));
    breadcrumb("Playing buffer to unlock WAA audio", "debug");
    source.start(0);
  }

  private async _resumeContext(): Promise<void> {
    const context = this.__context;
    if (context.state === "closed") return;
    if (this._suspending) {
      // The state may still read "running" here, so returning without a note would let the
      // suspension silence the new start.
      this._resumeAfterSuspend = true;
      return;
    }
    if (context.state === "running") return;
    const resumed = context.resume().then(() => breadcrumb("AudioContext resumed", "info"));
    // After the time limit the start goes on, but the resume stays pending and can still succeed
    // with a later gesture.
    await Promise.race([resumed, wait(longestResume)]);
  }

  private async _suspendContext(): Promise<void> {
    this._suspending = true;
    // A refused suspension is swallowed, so that the flag below is cleared and later starts don't
    // wait for an end that never comes.
    await this.__context.suspend().catch(() => undefined);
    breadcrumb("AudioContext suspended", "info");
    this._suspending = false;
    if (!this._resumeAfterSuspend) return;
    // Cleared before resuming, so that one start during a suspension leads to one resume.
    this._resumeAfterSuspend = false;
    await this._resumeContext();
  }
}

/** Also to be found in the developer tools. */
function makeContext(): AudioContext {
  const page = globalThis as { dev?: Record<string, unknown> };
  const audioContext = makeAudioContext();
  (page.dev ??= {}).audioContext = audioContext;
  return audioContext;
}

function breadcrumb(message: string, level: "debug" | "info"): void {
  Reports.breadcrumb({ category: "audio", level, message });
}

function setPlaybackState(state: MediaSessionPlaybackState): void {
  if ("mediaSession" in navigator) navigator.mediaSession.playbackState = state;
}
