import type { Mixer } from "./base/Mixer";
import type { PreparedSample } from "./base/Sample";
import type { SampleLibrary } from "./base/SampleLibrary";

export interface ChannelDefinition {
  id: string;
  /** How many sounds may be heard at once; only the native engine asks. */
  polyphonyLimit: number;
}

export type CreateBackEnd = (
  channels: readonly ChannelDefinition[],
  samples: readonly PreparedSample[],
) => Promise<BackEnd>;

/** An engine that plays samples, with a clock of its own. */
export interface BackEnd {
  readonly mixer: Mixer;
  readonly sampleLibrary: SampleLibrary;
  /** Seconds. */
  currentTime(): number;
  /** From the clock's time to the speakers, in seconds. */
  latency(): number;
  startEngine(): Promise<void>;
  stopEngine(): Promise<void>;
  /** Whether closing really gives a new engine a chance; old app shells keep theirs. */
  readonly canTearDown?: boolean;
  /** Ends the engine for good. */
  close(): Promise<void>;
}
