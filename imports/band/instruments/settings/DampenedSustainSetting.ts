/*
 * Keeps two ring lengths from 0 to 1 beat and names them, singly or as a pair, by the nearest
 * caption that the subclass hands in. Changes rebuild the subclass from a plain pair, leaving the
 * current object as it was.
 */
import { rounded } from "../../../lib/numbers";
import { closestCaption } from "./closestCaption";
import type { Caption } from "./closestCaption";
import type { InstrumentSetting } from "./InstrumentSetting";
import { numberWithin, readStored } from "./readStored";
import { closestSustainPair } from "./sustainCaptions";
import type { SustainPair } from "./sustainCaptions";

const share = numberWithin(0, 1);

/** How long dampened strokes ring, in beats: those on the beat and those between them. */
export abstract class DampenedSustainSetting implements InstrumentSetting {
  readonly onbeatSustain: number;
  readonly offbeatSustain: number;

  constructor(
    stored: unknown,
    private readonly captions: readonly Caption[],
    private readonly pairs: readonly Caption<SustainPair>[],
  ) {
    // By default strokes on the beat ring in full and the others not at all. One invalid share
    // resets both: { b1: 0.5, b2: 2 } gives 1 and 0.
    const { b1 = 1, b2 = 0 } = readStored({ b1: share, b2: share }, stored);
    this.onbeatSustain = b1;
    this.offbeatSustain = b2;
  }

  get closestOnbeatPreset(): Caption {
    return closestCaption(this.captions, this.onbeatSustain);
  }

  get closestOffbeatPreset(): Caption {
    return closestCaption(this.captions, this.offbeatSustain);
  }

  get closestCombinedPreset(): Caption<SustainPair> {
    // With the mandolin's pairs, 0.9 and 0.1 give "Full / Mostly dry", whose differences add up to
    // about 0.12.
    return closestSustainPair(this.pairs, this.pair);
  }

  get pair(): SustainPair {
    return { b1: this.onbeatSustain, b2: this.offbeatSustain };
  }

  serialize(): SustainPair {
    return { b1: rounded(this.onbeatSustain, 2), b2: rounded(this.offbeatSustain, 2) };
  }

  closeTo(stored: unknown): boolean {
    const other = this.withStored(stored);
    // Each share has its own tolerance, so a pair that is off by 0.04 in both still matches.
    return (
      Math.abs(other.onbeatSustain - this.onbeatSustain) <= 0.05 &&
      Math.abs(other.offbeatSustain - this.offbeatSustain) <= 0.05
    );
  }

  withOnbeatSustain(b1: number): this {
    return this.withStored({ ...this.pair, b1 });
  }

  withOffbeatSustain(b2: number): this {
    return this.withStored({ ...this.pair, b2 });
  }

  private withStored(stored: unknown): this {
    return new (this.constructor as new (stored: unknown) => this)(stored);
  }
}
