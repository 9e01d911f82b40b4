/*
 * Turns one note into commands for the native plug-in and follows it until it ends. Construction
 * enters the playback in its channel and at once begins loading the sample and asking for
 * playback; fades and stops wait for the id that comes out of this. The plug-in sends no word when
 * a note ends, so timers on the page work out the end and destroy the playback. The destroyed flag
 * is what keeps later fades, stops and timers from acting twice.
 */
import { pageSeconds } from "../../../../platform/audio";
import { Playback } from "../base/Playback";
import type { StopOptions } from "../base/Playback";
import type { PlayProps } from "../base/PlayProps";
import type { FMBChannel } from "./FMBMixer";
import type { FMBPlugin } from "./FMBPlugin";
import type { FMBSample } from "./FMBSample";

const semitone = 1.059463;
const ringSeconds = 0.25;
const defaultFade = 0.01;

/** A handle on what the plug-in plays. */
export class FMBPlayback extends Playback {
  /** Nothing when nothing is played. */
  readonly playbackIdPromise: Promise<string | undefined>;

  constructor(
    sample: FMBSample,
    channel: FMBChannel,
    private readonly playProps: PlayProps,
    private readonly plugin: FMBPlugin,
    private readonly onFailure: (error: unknown) => void,
  ) {
    super({ sample, channel, playProps, currentTime: pageSeconds() });
    channel.addPlayback(this);
    this.playbackIdPromise = this.start(sample);
  }

  override async fade({ to, at, duration }: { to: number; at?: number; duration: number }): Promise<void> {
    const playbackId = await this.playbackIdPromise;
    if (!playbackId || this.destroyed) return;
    // The plug-in takes a level relative to the note's own volume: fading a note of volume 0.5 to
    // 0.25 gives 0.5. A silent note gets 0, as there is nothing to divide by.
    const level = this.volume === 0 ? 0 : to / this.volume;
    await this.plugin
      .fadePlayback({ playbackId, atTime: at ?? pageSeconds(), level, fadeDuration: duration })
      .catch(() => {});
  }

  override async stop({ atTime, fadeDuration = defaultFade }: StopOptions = {}): Promise<void> {
    const playbackId = await this.playbackIdPromise;
    if (!playbackId || this.destroyed) return;
    const time = atTime ?? pageSeconds();
    // Only an earlier stop may replace one already planned: after a stop at 3 s, others at 3 s and
    // 4 s are dropped, while one at 2 s goes through.
    if (this.scheduledStopTime !== undefined && this.scheduledStopTime <= time) return;
    this.scheduledStopTime = time;
    this.plugin.stopPlayback({ playbackId, atTime: time, fadeDuration }).catch(() => {});
    await this.endAfter(time + 1.8 * fadeDuration - pageSeconds(), true);
  }

  protected override _destroy(): void {
    this.emit("end");
  }

  private async start(sample: FMBSample): Promise<string | undefined> {
    try {
      await sample.load();
    } catch {
      // The sample could not be loaded. This ends the one note and leaves onFailure alone, which
      // is kept for a refused playSample.
      this.destroy();
      return undefined;
    }
    const { pitchShift, fadeInDuration } = this.playProps;
    try {
      const answer = await this.plugin.playSample({
        sampleId: this.sampleId,
        channel: this.channel.id,
        atTime: this.startTime,
        volume: this.volume,
        offset: this.offset,
        playbackRate: pitchShift === 0 ? 1 : semitone ** pitchShift,
        fadeInDuration,
      });
      const playbackId = answer?.playbackId || undefined;
      // With 2 s to play and a start 1 s ahead, the timer runs 2 + 1 + 0.25 = 3.25 s.
      if (playbackId) void this.endAfter(this.playDuration + (this.startTime - pageSeconds()) + ringSeconds);
      else this.destroy();
      return playbackId;
    } catch (error) {
      this.onFailure(error);
      this.destroy();
      return undefined;
    }
  }

  private async endAfter(seconds: number, isStop = false): Promise<void> {
    await new Promise((resolve) => setTimeout(resolve, Math.max(0, seconds) * 1000));
    // The natural end and several stops may each have a timer running; the first to fire ends the
    // playback and the others find it destroyed.
    if (this.destroyed) return;
    if (isStop) this.emit("stopped");
    this.destroy();
  }
}
