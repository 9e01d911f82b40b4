import type { Channel } from "./Channel";
import type { Playback } from "./Playback";

/** What all channels go through. */
export interface MasterChannel {
  /** Linear. */
  volume: number;
  /** Cents, within a semitone. */
  pitchShift: number;
}

const widestPitchShift = 100;

/** A pitch shift as it may be set: anything that is no number means none. */
export function boundedPitchShift(cents: unknown): number {
  const shift = typeof cents === "number" && !Number.isNaN(cents) ? cents : 0;
  return Math.max(-widestPitchShift, Math.min(widestPitchShift, shift));
}

export abstract class Mixer {
  readonly channels = new Map<string, Channel>();
  abstract readonly masterChannel: MasterChannel;

  /** A new channel, already connected to the master. */
  protected abstract _createChannel(id: string): Channel;

  channel(id: string): Channel | undefined {
    return this.channels.get(id);
  }

  createChannels(definitions: readonly { id: string }[]): void {
    for (const { id } of definitions) this.createChannel(id);
  }

  createChannel(id: string): Channel {
    if (this.channels.has(id)) throw new Error("Channel exists: " + id);
    const channel = this._createChannel(id);
    this.channels.set(id, channel);
    return channel;
  }

  async stopAllPlaybacks(): Promise<void> {
    await Promise.all([...this.channels.values()].map((channel) => channel.stopAll()));
  }

  allPlaybacks(): Playback[] {
    return [...this.channels.values()].flatMap((channel) => channel.playbacks);
  }
}
