/*
 * Adds up scheduled playbacks into one stereo buffer, faster or slower than real time. For each
 * play, render looks up its channel's levels and add resamples its sound into the shared mix,
 * frame by frame, while a FadingLevel supplies the playback's own changing volume. Once everything
 * is summed, the mix is compressed in place.
 */
import { panGains } from "../../imports/audio/mixer/panGains";
import type { ScheduledPlay } from "../../imports/audio/mixer/ScheduledPlay";
import { compress } from "./compress";

export interface ChannelLevels {
  volume: number;
  pan: number;
  muted: boolean;
}

export interface StereoSound {
  left: Float32Array;
  right: Float32Array;
  sampleRate: number;
}

export interface OfflineMixerOptions {
  /** Decoded samples by id, one channel each. */
  sounds: ReadonlyMap<string, Float32Array>;
  sampleRate: number;
  /** By channel id; a channel that isn't there sounds in the middle at full volume. */
  channels: ReadonlyMap<string, ChannelLevels>;
}

const middle: ChannelLevels = { volume: 1, pan: 0, muted: false };

/** Mixes a performance without a browser: levels, pan and compressor as the page's own mixer has them. */
export class OfflineMixer {
  constructor(private readonly options: OfflineMixerOptions) {}

  render(plays: readonly ScheduledPlay[], seconds: number): StereoSound {
    const { channels, sampleRate } = this.options;
    const frames = Math.ceil(seconds * sampleRate);
    const mix = { left: new Float32Array(frames), right: new Float32Array(frames), sampleRate };
    for (const play of plays) {
      const { volume, pan, muted } = channels.get(play.channel) ?? middle;
      const [left, right] = panGains(pan);
      if (!muted) this.add(play, mix, volume * left, volume * right);
    }
    // Comes after the loop because the compressor follows the peaks of the whole mix, not those of
    // single plays.
    compress(mix.left, mix.right, sampleRate);
    return mix;
  }

  private add(play: ScheduledPlay, mix: StereoSound, left: number, right: number): void {
    const { sounds, sampleRate } = this.options;
    const sound = sounds.get(play.sampleId);
    if (!sound) throw new Error("There is no sound for " + play.sampleId);
    const { stop, offset, playbackRate } = play;
    const start = Math.round(play.startTime * sampleRate);
    // The earliest of three ends counts: the mix's, the sound's and the stop's. A sound of 48000
    // samples at playbackRate 2 lasts 24000 frames. A stop at 2 s with a fade of 0.1 s ends at 2.2
    // s, when about 0.25 % of the level is left.
    const end = Math.min(
      mix.left.length,
      start + Math.floor((sound.length - offset * sampleRate) / playbackRate),
      stop ? Math.round((stop.at + 2 * stop.fadeDuration) * sampleRate) : Infinity,
    );
    const level = new FadingLevel(play, sampleRate);
    // A play that starts before the mix enters at frame 0, already partway into its sound, as the
    // read position still counts from start.
    for (let frame = Math.max(0, start); frame < end; frame++) {
      const at = (frame - start) * playbackRate + offset * sampleRate;
      const whole = Math.floor(at);
      // Interpolates between neighbouring samples: position 1.5 gives the mean of samples 1 and 2.
      // After the last sample it leans towards silence.
      const [here, next] = [sound[whole]!, sound[whole + 1] ?? 0];
      const sample = (here + (next - here) * (at - whole)) * level.next(frame);
      mix.left[frame]! += sample * left;
      mix.right[frame]! += sample * right;
    }
  }
}

/** A playback's own volume, which each fade bends towards another. */
class FadingLevel {
  private level: number;
  private target: number;
  private step = 0;
  private readonly fades: { from: number; to: number; step: number }[];

  constructor({ volume, fades, stop }: ScheduledPlay, sampleRate: number) {
    this.level = this.target = volume;
    // A stop is a fade to 0. The step leaves e^-3, about 5 %, of the distance after one duration;
    // a duration of 0 gives step 1, an immediate jump. The sort is stable, so a stop on the same
    // frame as another fade comes later and wins.
    this.fades = [...fades, ...(stop ? [{ at: stop.at, to: 0, duration: stop.fadeDuration }] : [])]
      .map(({ at, to, duration }) => ({
        from: Math.round(at * sampleRate),
        to,
        step: 1 - Math.exp(-3 / (duration * sampleRate)),
      }))
      .sort((a, b) => a.from - b.from);
  }

  /**
   * Must be called once a frame in rising order: due fades are removed from the list, and each
   * call moves the level one step. Until the first fade the step is 0, so the volume holds.
   */
  next(frame: number): number {
    while (this.fades[0] && this.fades[0].from <= frame) {
      const { to, step } = this.fades.shift()!;
      this.target = to;
      this.step = step;
    }
    return (this.level += (this.target - this.level) * this.step);
  }
}
