import type { PlayerInstruction } from "../../../types/PlayerInstruction";

type PlayOptions = Partial<Omit<PlayerInstruction, "allowedStrings" | "fadeDuration">>;
type MuteOptions = Partial<PlayerInstruction>;

/** The instructions of one channel; options given win over the fixed fields. */
export class PlayerInstructionsArray extends Array<PlayerInstruction> {
  // Lists derived with `map` or `filter` are ordinary ones: their constructor gets a length, not a channel.
  static override get [Symbol.species]() {
    return Array;
  }

  constructor(readonly channel: string) {
    super();
  }

  playSample(sample: string, options?: PlayOptions): void {
    this.push({ type: "play", channel: this.channel, sample, ...options });
  }

  muteSample(sample: string, options?: MuteOptions): void {
    this.push({ type: "mute", channel: this.channel, sample, ...options });
  }

  muteUnmatchedStrings(allowedStrings: string, options?: MuteOptions): void {
    this.push({ type: "mute", channel: this.channel, allowedStrings, ...options });
  }
}
