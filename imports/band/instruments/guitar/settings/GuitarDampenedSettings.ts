/*
 * Holds the settings of the dampened guitar styles: the stroke on the beat, the sustain, the
 * backbeat, the fills and the up-strokes. Each reads its stored form in the constructor and falls
 * back on a default for what is absent. The sustain and the backbeat only hand the guitar's values
 * to shared base classes. The others are immutable, and their with-methods return new objects.
 */
import { bounded, rounded } from "../../../../lib/numbers";
import { BackbeatSetting } from "../../settings/BackbeatSetting";
import type { Caption } from "../../settings/closestCaption";
import { DampenedSustainSetting } from "../../settings/DampenedSustainSetting";
import type { InstrumentSetting } from "../../settings/InstrumentSetting";
import { numberWithin, oneOf, readStored, withoutAbsent } from "../../settings/readStored";
import { sustainCaptions } from "../../settings/sustainCaptions";
import type { SustainPair } from "../../settings/sustainCaptions";

/** What the dampened styles play on the beat: a bass note, a short strum or a full one. */
export class GuitarDampenedOnbeatsSetting implements InstrumentSetting {
  readonly spread: number;

  constructor(stored?: unknown) {
    // Without a stored spread the strum is a full one.
    this.spread = readStored({ s: numberWithin(0, 1) }, stored).s ?? 1;
  }

  get singleNote(): boolean {
    return this.spread === 0;
  }

  /**
   * Together with singleNote this splits the range in three: 0 is a single note, 0.5 a short
   * strum, and 0.8 is neither, which leaves the full strum.
   */
  get shortStrum(): boolean {
    return this.spread > 0 && this.spread <= 0.75;
  }

  serialize() {
    // Written even when it is the default, unlike the up-stroke pattern below.
    return { s: this.spread };
  }

  closeTo(stored: unknown): boolean {
    return Math.abs(new GuitarDampenedOnbeatsSetting(stored).spread - this.spread) <= 0.01;
  }

  /**
   * Bounded before it is stored, so a spread of 1.2 becomes 1.
   */
  withSpread = (spread: number) => new GuitarDampenedOnbeatsSetting({ s: bounded(spread, 0, 1) });
}

export class GuitarDampenedSustainSetting extends DampenedSustainSetting {
  static readonly presets = sustainCaptions("Super short", "Short", "Short-ish");
  static readonly combinedPresets: readonly Caption<SustainPair>[] = [
    { value: { b1: 0, b2: 0 }, caption: "Super short (all beats)" },
    { value: { b1: 1 / 3, b2: 1 / 3 }, caption: "Triplet eighths (all beats)" },
    { value: { b1: 2 / 3, b2: 2 / 3 }, caption: "Triplet quarters (all beats)" },
    { value: { b1: 1, b2: 0 }, caption: "Full / Super short" },
    { value: { b1: 1, b2: 1 / 12 }, caption: "Full / Short" },
  ];

  constructor(stored?: unknown) {
    // Read from the class, since "this" can't be used before super has returned.
    super(stored, GuitarDampenedSustainSetting.presets, GuitarDampenedSustainSetting.combinedPresets);
  }
}

export class GuitarDampenedBackbeatSetting extends BackbeatSetting {
  constructor(stored?: unknown) {
    super(stored, { reduction: 15, boost: 4 });
  }
}

/** How often up-strokes fill the end of a line. */
export class GuitarDampenedFillsSetting implements InstrumentSetting {
  readonly probability: number;

  constructor(stored?: unknown) {
    this.probability = readStored({ e: numberWithin(0, 1) }, stored).e ?? 0;
  }

  serialize() {
    // A probability of 0 is written too, so the stored form always has this field.
    return { e: rounded(this.probability, 3) };
  }

  closeTo(stored: unknown): boolean {
    // Takes in differences of up to 0.05, so 0.5 is close to 0.54 but not to 0.6.
    return Math.abs(new GuitarDampenedFillsSetting(stored).probability - this.probability) <= 0.05;
  }

  withEagerness = (e: number) => new GuitarDampenedFillsSetting({ e });
}

export type UpstrokePattern = "n" | "m" | "lp";

export class GuitarDampenedUpstrokePatternSetting implements InstrumentSetting {
  readonly pattern: UpstrokePattern;

  constructor(stored?: unknown) {
    this.pattern = readStored({ p: oneOf("n", "m", "lp") }, stored).p ?? "n";
  }

  serialize() {
    // The default "n" is left out, and an absent field reads as "n" again.
    return withoutAbsent({ p: this.pattern === "n" ? undefined : this.pattern });
  }

  closeTo(stored: unknown): boolean {
    return new GuitarDampenedUpstrokePatternSetting(stored).pattern === this.pattern;
  }

  withUpstrokePattern = (p: UpstrokePattern) => new GuitarDampenedUpstrokePatternSetting({ p });
}
