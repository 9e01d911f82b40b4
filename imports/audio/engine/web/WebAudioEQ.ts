/*
 * Turns a list of equaliser bands into a chain of biquad filters, one per band. The chain is fixed
 * at construction; _set later changes the settings of the filters, not their number.
 */
import { EQ } from "../base/EQ";
import type { EQBand } from "../base/EQ";

/** Five filters in a row. Everything is mixed down to mono here. */
export class WebAudioEQ extends EQ {
  readonly biquadFilterNodes: readonly BiquadFilterNode[];

  constructor(context: BaseAudioContext, bands?: readonly EQBand[]) {
    super(bands);
    this.biquadFilterNodes = this._bands.map(() => {
      const filter = context.createBiquadFilter();
      filter.channelCount = 1;
      filter.channelCountMode = "explicit";
      return filter;
    });
    // Connects each filter to the one after it and hands that on as the next start. With no bands
    // at all, reduce would throw.
    this.biquadFilterNodes.reduce((before, filter) => {
      before.connect(filter);
      return filter;
    });
    this._set(this._bands);
  }

  get inputNode(): BiquadFilterNode {
    return this.biquadFilterNodes[0]!;
  }

  get outputNode(): BiquadFilterNode {
    return this.biquadFilterNodes.at(-1)!;
  }

  override _set(bands: readonly EQBand[]): void {
    this._bands = bands;
    bands.forEach(({ type, freq, q, gain }, index) => {
      const filter = this.biquadFilterNodes[index];
      // Reached when more bands are given than the equaliser was built with.
      if (!filter) throw new Error(`No biquad filter node found for index ${index}`);
      // A band without a type counts as "peak", which Web Audio calls "peaking"; other names are
      // passed on unchanged.
      filter.type = !type || type === "peak" ? "peaking" : (type as BiquadFilterType);
      filter.frequency.value = freq;
      filter.Q.value = q;
      filter.gain.value = gain;
    });
  }
}
