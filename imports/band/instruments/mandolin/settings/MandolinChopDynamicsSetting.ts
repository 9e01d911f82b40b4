/*
 * Holds loudness and ring of the chop as two independent three-step indices. A stored form is
 * checked on the way into the constructor and serialize returns the same shape, so a changed copy
 * is made by serializing, overriding one field and constructing again.
 */
import type { Caption } from "../../settings/closestCaption";
import type { InstrumentSetting } from "../../settings/InstrumentSetting";
import { readStored } from "../../settings/readStored";
import type { Check } from "../../settings/readStored";

export type DynamicsIndex = 0 | 1 | 2;

const index: Check<DynamicsIndex> = (value): value is DynamicsIndex =>
  value === 0 || value === 1 || value === 2;

interface Dynamics {
  /** Soft, normal, loud. */
  i: DynamicsIndex;
  /** Dry, mostly dry, voiced. */
  s: DynamicsIndex;
}

export class MandolinChopDynamicsSetting implements InstrumentSetting {
  /**
   * Must cover all nine combinations: closestPreset looks for an exact match and asserts that
   * there is one.
   */
  static readonly presets: readonly Caption<Dynamics>[] = [
    { value: { s: 0, i: 0 }, caption: "Soft and dry" },
    { value: { s: 1, i: 0 }, caption: "Soft and mostly dry" },
    { value: { s: 2, i: 0 }, caption: "Soft and voiced" },
    { value: { s: 0, i: 1 }, caption: "Dry" },
    { value: { s: 1, i: 1 }, caption: "Mostly dry" },
    { value: { s: 2, i: 1 }, caption: "Voiced" },
    { value: { s: 0, i: 2 }, caption: "Loud and dry" },
    { value: { s: 1, i: 2 }, caption: "Loud and mostly dry" },
    { value: { s: 2, i: 2 }, caption: "Loud and voiced" },
  ];

  readonly intensityIndex: DynamicsIndex;
  readonly sustainIndex: DynamicsIndex;

  constructor(stored?: unknown) {
    // One invalid field resets both: { i: 2, s: 5 } gives 1 and 1, whereas { i: 2 } gives 2 and 1.
    const { i = 1, s = 1 } = readStored({ i: index, s: index }, stored);
    this.intensityIndex = i;
    this.sustainIndex = s;
  }

  get closestPreset(): Caption<Dynamics> {
    return MandolinChopDynamicsSetting.presets.find(
      ({ value }) => value.i === this.intensityIndex && value.s === this.sustainIndex,
    )!;
  }

  serialize(): Dynamics {
    return { i: this.intensityIndex, s: this.sustainIndex };
  }

  closeTo(stored: unknown): boolean {
    const other = new MandolinChopDynamicsSetting(stored);
    return other.intensityIndex === this.intensityIndex && other.sustainIndex === this.sustainIndex;
  }

  /**
   * As arrow fields these keep their instance when passed on as bare callbacks.
   */
  withSustain = (s: DynamicsIndex) => new MandolinChopDynamicsSetting({ ...this.serialize(), s });
  withIntensity = (i: DynamicsIndex) => new MandolinChopDynamicsSetting({ ...this.serialize(), i });
}
