/*
 * Holds each scheduled snapshot in a set and hands it to its callback when its beat is heard.
 * Until then `updateRound` and `updateFootOut` change the waiting objects in place, so the
 * callback receives the corrected state.
 */
import { TimerGroup } from "../../platform/timing";
import type { PlayerStateInfo } from "../../types/PlayerStateInfo";

/** Keeps what the sequencer has scheduled until it is heard. */
export class PlayerStateDelayedUpdater {
  private readonly timerGroup = new TimerGroup();
  private readonly states = new Set<PlayerStateInfo>();

  constructor(private readonly audio: () => { currentTime(): number; readonly latency: number }) {}

  addStateUpdate(at: number, state: PlayerStateInfo, callback: (state: PlayerStateInfo) => void): void {
    this.states.add(state);
    this.addCallback(at, () => {
      this.states.delete(state);
      callback(state);
    });
  }

  addCallback(at: number, callback: () => void): void {
    const { latency } = this.audio();
    // Audio seconds become a delay in milliseconds: for a beat at 10.5, a clock at 10.2 and a
    // latency of 0.05, the callback is due in 350 ms.
    this.timerGroup.schedule(callback, (at - this.audio().currentTime() + latency) * 1000);
  }

  /** A change of round reaches the ticks already scheduled. */
  updateRound(from: number, to: number): void {
    for (const { position, startingPosition } of this.states)
      for (const place of [position, startingPosition]) if (place?.round === from) place.round = to;
  }

  updateFootOut(footOut: boolean): void {
    for (const state of this.states) state.footOut = footOut;
  }

  clear(): void {
    // Timers and snapshots go together, so no callback fires for a dropped state.
    this.timerGroup.clear();
    this.states.clear();
  }
}
