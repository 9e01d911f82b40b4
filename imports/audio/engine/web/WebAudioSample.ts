/*
 * Fetches one sample's decoded audio through the injected getBuffer, keeps it on the instance, and
 * hands the instance with the shared surroundings to every playback it makes.
 */
import type { Channel } from "../base/Channel";
import { Sample } from "../base/Sample";
import type { PreparedSample } from "../base/Sample";
import type { PlayProps } from "../base/PlayProps";
import type { WebAudioChannel } from "./WebAudioChannel";
import { WebAudioPlayback } from "./WebAudioPlayback";
import type { PlaybackSurroundings } from "./WebAudioPlayback";

export class WebAudioSample extends Sample {
  audioBuffer: AudioBuffer | undefined;
  private _loadPromise: Promise<void> | undefined;

  constructor(
    definition: PreparedSample,
    private readonly surroundings: PlaybackSurroundings,
    private readonly getBuffer: (id: string) => Promise<AudioBuffer>,
  ) {
    // The mixer is looked up when the base class asks for it, not at construction.
    super(definition, () => surroundings.mixer);
  }

  protected override _load(): Promise<void> {
    // The promise is stored before it settles, so calls that overlap share one request to
    // getBuffer.
    return (this._loadPromise ??= this.getBuffer(this.id).then((buffer) => {
      this.audioBuffer = buffer;
      this.loaded = true;
    }));
  }

  protected override _createPlayback(playProps: PlayProps, channel: Channel): WebAudioPlayback {
    return new WebAudioPlayback(this, channel as WebAudioChannel, playProps, this.surroundings);
  }

  protected override _destroy(): void {
    this.audioBuffer = undefined;
  }
}
