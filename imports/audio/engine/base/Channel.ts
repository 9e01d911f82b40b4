import type { EQ } from "./EQ";
import type { Playback } from "./Playback";

/** One instrument's way through the mixer. */
export abstract class Channel {
  readonly playbacks: Playback[] = [];
  abstract readonly eq: EQ;
  /** Linear. */
  abstract volume: number;
  abstract muted: boolean;
  /** Steps back while another instrument is being set. */
  abstract attenuate: boolean;
  /** -1 (left) to 1 (right). */
  abstract pan: number;

  constructor(readonly id: string) {}

  abstract canPan(): boolean;
  /** Routes a new playback's sound into the channel. */
  protected abstract _linkPlaybackToChannel(playback: Playback): void;

  addPlayback(playback: Playback): void {
    this._linkPlaybackToChannel(playback);
    this.playbacks.push(playback);
    playback.on("destroyed", ({ target }) => {
      const index = this.playbacks.indexOf(target);
      if (index >= 0) this.playbacks.splice(index, 1);
    });
  }

  async stopAll(): Promise<void> {
    await Promise.all([...this.playbacks].map((playback) => playback.stop()));
  }

  destroyAll(): void {
    for (const playback of [...this.playbacks]) playback.destroy();
  }
}
