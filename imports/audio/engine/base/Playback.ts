/*
 * Holds what every back end's playback shares: the values fixed when it is made, and the way it
 * ends. The back end's subclass supplies fading, stopping and `_destroy`, while `destroy` here
 * wraps the latter so that it takes effect once. The "destroyed" event is what makes the owning
 * `Channel` and `Sample` drop the playback from their lists.
 */
import { EventEmitter } from "../../../../platform/events";
import { dbFromGain } from "../../../lib/numbers";
import type { Channel } from "./Channel";
import type { PlayProps } from "./PlayProps";
import type { Sample } from "./Sample";

export interface StopOptions {
  atTime?: number;
  fadeDuration?: number;
}

/** One sounding sample. */
export abstract class Playback extends EventEmitter<{
  end: undefined;
  stopped: undefined;
  destroyed: { target: Playback };
}> {
  readonly sampleId: string;
  readonly channel: Channel;
  startTime: number;
  readonly volume: number;
  offset: number;
  readonly playDuration: number;
  readonly db: number;
  destroyed = false;
  /** The earliest stop so far. */
  scheduledStopTime: number | undefined;

  constructor({
    sample,
    channel,
    playProps,
    currentTime,
  }: {
    sample: Sample;
    channel: Channel;
    playProps: PlayProps;
    currentTime: number;
  }) {
    super();
    this.sampleId = sample.id;
    this.channel = channel;
    // `??` keeps an `atTime` of 0 as a real time; only an absent one means now.
    this.startTime = playProps.atTime ?? currentTime;
    this.volume = playProps.volume;
    this.offset = playProps.offset;
    // A 3 s sample with offset 0.5 and no requested duration gives 2.5; an offset beyond the end
    // gives 0, not a negative length.
    this.playDuration = Math.max(0, (playProps.playDuration ?? sample.duration ?? 0) - playProps.offset);
    this.db = dbFromGain(this.volume);
  }

  abstract fade(options: { to: number; at?: number; duration: number }): Promise<void>;
  abstract stop(options?: StopOptions): Promise<void>;
  /** Silences the sound, frees what it holds, emits "end". */
  protected abstract _destroy(): void;

  fadeOut({ at, duration }: { at?: number; duration: number }): Promise<void> {
    return this.fade({ to: 0, at, duration });
  }

  /**
   * Later calls do nothing. The event goes out before `removeAll`, so that the lists holding this
   * playback still hear of it.
   */
  destroy(): void {
    if (this.destroyed) return;
    this._destroy();
    this.destroyed = true;
    this.emit("destroyed", { target: this });
    this.removeAll();
  }
}
