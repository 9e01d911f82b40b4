export interface EQBand {
  /** Absent and "peak" both mean a peaking filter. */
  type?: string;
  freq: number;
  q: number;
  gain: number;
}

/** Flat until somebody changes it. */
export const defaultEQBands: readonly EQBand[] = [
  { type: "lowshelf", freq: 60, q: 2, gain: 0 },
  { freq: 120, q: 2, gain: 0 },
  { freq: 400, q: 2, gain: 0 },
  { freq: 900, q: 2, gain: 0 },
  { type: "highshelf", freq: 12000, q: 2, gain: 0 },
];

/** A channel's equaliser: always five bands. */
export abstract class EQ {
  protected _bands: readonly EQBand[];

  constructor(bands: readonly EQBand[] = defaultEQBands) {
    this._bands = bands;
  }

  /** Stores the bands and applies them. */
  abstract _set(bands: readonly EQBand[]): void;

  get bands(): readonly EQBand[] {
    return this._bands;
  }

  set(bands: readonly EQBand[]): void {
    if (bands.length !== 5) throw new Error(`Tried to set EQ with ${bands.length} bands`);
    this._set(bands);
  }

  setBandAt(index: number, changes: Partial<EQBand>): void {
    this._set(this._bands.map((band, i) => (i === index ? { ...band, ...changes } : band)));
  }
}
