/** Calls back at a fixed interval until it is stopped. */
export interface Ticker {
  stop(): void;
}

export type MakeTicker = (milliseconds: number, onTick: () => void) => Ticker;
