import type { ChartPosition } from "./ChartPosition";

export interface CountInState {
  /** The count tick, -1 before the first. */
  index: number;
  /** The number last spoken. */
  label: string;
}

/** What the interface shows of the sequencer at one tick. */
export interface PlayerStateInfo {
  playing: boolean;
  footOut: boolean | undefined;
  countIn: CountInState | undefined;
  startingPosition: ChartPosition | undefined;
  position: ChartPosition | undefined;
}
