/*
 * Plays one sample on one channel, from loading to clean-up. The constructor registers with the
 * channel and starts the source once the sample is loaded; outputNodePromise then gives the
 * channel the gain node to connect. fade and stop first wait for that start and work on the same
 * gain node. A natural end, a stop and a failed load all lead to destroy, which releases the
 * nodes.
 */
import { device } from "../../../../platform/device";
import { Playback } from "../base/Playback";
import type { StopOptions } from "../base/Playback";
import type { PlayProps } from "../base/PlayProps";
import type { WebAudioChannel } from "./WebAudioChannel";
import type { WebAudioMixer } from "./WebAudioMixer";
import type { WebAudioSample } from "./WebAudioSample";

const semitone = 1.059463;
const lateFadeIn = 0.01;
const defaultFade = 0.01;

/** What a playback needs beside its channel. */
export interface PlaybackSurroundings {
  mixer: WebAudioMixer;
  /** A frame of silence, given to finished sources where the platform would keep their sound in memory. */
  scratchBuffer?: () => AudioBuffer;
}

export class WebAudioPlayback extends Playback {
  buffer: AudioBuffer | undefined;
  sourceNode: AudioBufferSourceNode | undefined;
  gainNode: GainNode | undefined;
  /** Settles when the playback has started; never for one that is destroyed before. */
  readonly outputNodePromise: Promise<AudioNode>;
  private readonly started: Promise<void>;
  private readonly context: BaseAudioContext;

  constructor(
    sample: WebAudioSample,
    channel: WebAudioChannel,
    private readonly playProps: PlayProps,
    private readonly surroundings: PlaybackSurroundings,
  ) {
    super({ sample, channel, playProps, currentTime: channel.currentTime });
    this.context = channel.context;
    let startedWith!: (node: AudioNode) => void;
    // The executor runs at once, so startedWith is set before it can be used. The promise must
    // exist before addPlayback, as the channel reads it to link the playback.
    this.outputNodePromise = new Promise((resolve) => (startedWith = resolve));
    channel.addPlayback(this);
    this.started = sample.load().then(
      () => {
        // Destroyed while loading: nothing is started and the output promise stays open, so the
        // channel connects nothing.
        if (this.destroyed) return;
        if (!sample.audioBuffer) throw new Error("AudioBuffer should be loaded, but isn't");
        startedWith(this.start(sample.audioBuffer));
      },
      () => this.destroy(),
    );
  }

  override async fade({ to, at, duration }: { to: number; at?: number; duration: number }): Promise<void> {
    await this.started;
    // The duration divided by three is the time constant, so about 95% of the way is done when it
    // is over.
    this.gainNode?.gain.setTargetAtTime(to, at ?? this.now, duration / 3);
  }

  override async stop({ atTime, fadeDuration = defaultFade }: StopOptions = {}): Promise<void> {
    await this.started;
    const gain = this.gainNode?.gain;
    if (this.destroyed || !gain) return;
    const { now } = this;
    let wait: number;
    if (atTime) {
      // The earliest stop wins: with one planned for 10, another for 12 is ignored, while one for
      // 8 replaces it.
      if (this.scheduledStopTime !== undefined && this.scheduledStopTime <= atTime) return;
      this.scheduledStopTime = atTime;
      gain.setTargetAtTime(0, atTime, fadeDuration / 3);
      // Two fade lengths are six time constants, which leaves about 0.25% of the level. With now
      // 5, atTime 7 and a fade of 0.3, that is 2.6 seconds.
      wait = atTime - now + 2 * fadeDuration;
    } else {
      this.scheduledStopTime = now;
      gain.cancelScheduledValues(now);
      // The ramp starts from the last scheduled value, so the present one is pinned here;
      // otherwise the level could jump.
      gain.setValueAtTime(gain.value, now);
      gain.linearRampToValueAtTime(0, now + fadeDuration);
      wait = fadeDuration + 0.005;
    }
    await new Promise((resolve) => setTimeout(resolve, wait * 1000));
    // Another stop or the sample's own end may have come first during the wait.
    if (this.destroyed) return;
    this.emit("stopped");
    this.destroy();
  }

  protected override _destroy(): void {
    const { sourceNode } = this;
    if (sourceNode) {
      // Taken off before stop(), whose ended event would otherwise call destroy again.
      sourceNode.onended = null;
      sourceNode.stop();
    }
    this.emit("end");
    if (sourceNode) {
      sourceNode.disconnect();
      this.releaseBuffer(sourceNode);
    }
    this.gainNode?.disconnect();
    this.sourceNode = this.gainNode = this.buffer = undefined;
  }

  private get now(): number {
    return (this.channel as WebAudioChannel).currentTime;
  }

  private start(buffer: AudioBuffer): AudioNode {
    const { context, playProps, now } = this;
    this.buffer = buffer;
    const source = (this.sourceNode = context.createBufferSource());
    source.buffer = buffer;
    source.onended = () => this.destroy();
    const lateness = Math.max(0, now - this.startTime);
    // A playback due at 10.00 that starts at 10.05 skips its first 0.05 seconds and so stays in
    // time with the others.
    this.offset += lateness;
    // Starting in the middle of a wave would click, so a late start gets a short fade even if none
    // was asked for.
    const fadeIn = playProps.fadeInDuration || (lateness > 0 ? lateFadeIn : 0);
    const rate =
      this.surroundings.mixer.masterChannel.masterPlaybackRate *
      (playProps.pitchShift === 0 ? 1 : semitone ** playProps.pitchShift);
    if (rate !== 1) source.playbackRate.value = rate;
    const gain = (this.gainNode = context.createGain());
    gain.gain.value = fadeIn ? 0 : this.volume;
    source.connect(gain);
    // A time already past starts at once, but a negative one would throw.
    source.start(Math.max(0, this.startTime), this.offset, this.playDuration);
    if (fadeIn) gain.gain.setTargetAtTime(this.volume, Math.max(this.startTime, now), fadeIn / 3);
    return gain;
  }

  private releaseBuffer(source: AudioBufferSourceNode): void {
    // Elsewhere dropping the references in _destroy is left to do the job.
    if (!this.surroundings.scratchBuffer || !(device().isIOS || "webkitAudioContext" in globalThis)) return;
    try {
      source.buffer = this.surroundings.scratchBuffer();
    } catch {
      // Some platforms allow one buffer a source; then there is nothing to free either.
    }
  }
}
