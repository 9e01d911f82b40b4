/*
 * Holds how long bass notes sound, as a fraction of their cell from 0 to 1, for 4/4 and 3/4. The
 * base class does the reading, writing and comparing; the subclasses supply the standard value and
 * decide what counts as standard.
 */
import { rounded } from "../../../../lib/numbers";
import type { InstrumentSetting } from "../../settings/InstrumentSetting";
import { numberWithin, readStored, withoutAbsent } from "../../settings/readStored";

const tolerance = 0.01;

abstract class SustainSetting implements InstrumentSetting {
  readonly sustain: number;

  constructor(stored: unknown, standard: number) {
    // `??` rather than `||`, so that a stored 0 stays 0.
    this.sustain = readStored({ v: numberWithin(0, 1) }, stored).v ?? standard;
  }

  abstract isStandard(): boolean;

  serialize() {
    return withoutAbsent({ v: this.isStandard() ? undefined : rounded(this.sustain, 3) });
  }

  closeTo(stored: unknown): boolean {
    return Math.abs(this.withStored(stored).sustain - this.sustain) <= tolerance;
  }

  withSustain(sustain: number): this {
    return this.withStored({ v: sustain });
  }

  /**
   * Builds the same subclass as this one, which requires every subclass constructor to take the
   * stored form as its only argument.
   */
  private withStored(stored: unknown): this {
    return new (this.constructor as new (stored: unknown) => this)(stored);
  }
}

/** How much of its cell a note fills in 4/4. */
export class BassOnbeatSustainSetting extends SustainSetting {
  constructor(stored?: unknown) {
    super(stored, 0.5);
  }

  override isStandard(): boolean {
    return this.sustain === 0.5;
  }
}

/** How much of its cell a note fills in 3/4. */
export class BassOnbeatWaltzSustainSetting extends SustainSetting {
  constructor(stored?: unknown) {
    super(stored, 0.666);
  }

  /**
   * The tolerance lets 2/3 count as standard, being only about 0.0007 away. Such a value is left
   * out when serialized and comes back as 0.666.
   */
  override isStandard(): boolean {
    return Math.abs(this.sustain - 0.666) < tolerance;
  }
}
