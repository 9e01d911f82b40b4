/*
 * Turns a play request into a playback on a mixer channel and keeps track of the playbacks until
 * they are destroyed. Defaults and request are merged, the start is moved ahead by the preroll,
 * and the subclass makes the playback. Its events are passed on under the sample's own names, so
 * listeners needn't follow single playbacks. Loading is separate from playing and left to the
 * subclass.
 */
import { EventEmitter } from "../../../../platform/events";
import type { SampleDefinition } from "../../samples/sampleDefinitions";
import type { Channel } from "./Channel";
import type { Mixer } from "./Mixer";
import type { Playback, StopOptions } from "./Playback";
import { PlayProps } from "./PlayProps";
import type { PlayRequest } from "./PlayProps";

/** A definition with what the back end has added. */
export interface PreparedSample extends SampleDefinition {
  channel?: string;
  duration?: number;
}

/** One recorded sound. */
export abstract class Sample extends EventEmitter<{
  ready: undefined;
  playbackEnd: undefined;
  playbackStop: undefined;
  playbackDestroyed: undefined;
  destroyed: undefined;
}> {
  readonly id: string;
  readonly packageId: string;
  readonly duration: number;
  readonly preroll: number;
  readonly defaultPlayProps: PlayProps;
  readonly playbacks: Playback[] = [];
  loaded = false;
  destroyed = false;

  /**
   * The mixer comes as a function, asked at each `play`, so it needn't exist yet when samples are
   * made.
   */
  constructor(
    definition: PreparedSample,
    private readonly mixer: () => Mixer | undefined,
  ) {
    super();
    // A missing duration and 0 are both refused, so the back end must have found the length
    // beforehand.
    if (!definition.duration) throw new Error("Tried creating sample with duration " + definition.duration);
    this.id = definition.id;
    this.packageId = definition.packageId;
    this.duration = definition.duration;
    this.preroll = definition.preroll ?? 0;
    this.defaultPlayProps = new PlayProps({ channel: definition.channel });
  }

  /** Makes the audio ready in the back end and sets `loaded`. */
  protected abstract _load(): Promise<void>;
  protected abstract _createPlayback(playProps: PlayProps, channel: Channel): Playback;
  protected abstract _destroy(): void;

  /**
   * "ready" is emitted for an already loaded sample too; a failing `_load` rejects and emits
   * nothing.
   */
  async load(): Promise<void> {
    if (!this.loaded) await this._load();
    this.emit("ready");
  }

  /** Never waits for the audio: the playback starts when it is there. */
  play(request: PlayRequest): Playback {
    if (this.destroyed) throw new Error("Cannot play Sample after it has been destroyed.");
    // A fresh copy, so neither the defaults nor the request change when the time is shifted below.
    // With `atTime` 12 and a preroll of 0.1 the file starts at 11.9; without a time nothing is
    // shifted.
    const props = PlayProps.assign(this.defaultPlayProps, request);
    // The attack lies this far into the file, and it is the attack that must be in time.
    if (props.atTime) props.atTime -= this.preroll;
    if (!props.channel) throw new Error("Tried to play sample without specifying channel");
    const channel = this.mixer()?.channel(props.channel);
    if (!channel) throw new Error(`Channel ${props.channel} has not been set up.`);
    const playback = this._createPlayback(props, channel);
    this.playbacks.push(playback);
    playback.on("end", () => this.emit("playbackEnd"));
    playback.on("stopped", () => this.emit("playbackStop"));
    playback.on("destroyed", ({ target }) => {
      const index = this.playbacks.indexOf(target);
      if (index >= 0) this.playbacks.splice(index, 1);
      this.emit("playbackDestroyed");
    });
    return playback;
  }

  stop(options: StopOptions = {}): void {
    // Loops over a copy, because a playback destroyed on the way removes itself from the list.
    for (const playback of [...this.playbacks]) void playback.stop(options);
  }

  /**
   * Playbacks are told to stop, without waiting for them, before the subclass frees its part. From
   * then on `play` throws.
   */
  destroy(): void {
    this.stop();
    this.destroyed = true;
    this._destroy();
    this.emit("destroyed");
    this.removeAll();
  }
}
