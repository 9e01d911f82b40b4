/*
 * Turns taps into a tempo and hands each result to `onTempo`; the end of the entry reports the
 * last one to the event tracker, once and only if there was one.
 */
import { useState } from "react";
import { nonreactive } from "../../../platform/reactive";
import { eventTracker } from "../../analytics/eventTracker";
import { TapTempoCalculator } from "../../control-bar/TapTempoCalculator";

/** Counts taps while a tempo is being entered. */
export function useTapTempo(onTempo: (bpm: number) => void) {
  // Lives as long as the component and changes without a redraw; only `taps` causes one.
  const [state] = useState(() => ({ calculator: new TapTempoCalculator(), hasTapped: false }));
  const [taps, setTaps] = useState(0);
  const tempo = () => nonreactive(() => state.calculator.calculatedBpm());
  return {
    taps,
    tap() {
      state.calculator.tap();
      setTaps((count) => count + 1);
      const bpm = tempo();
      if (bpm === undefined) return;
      state.hasTapped = true;
      onTempo(bpm);
    },
    /** The entry has ended. */
    end() {
      setTaps(0);
      if (state.hasTapped) eventTracker.bpmTap({ bpm: tempo() });
      state.hasTapped = false;
    },
  };
}
