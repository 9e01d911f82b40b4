import type { TimeSignature } from "../../types/TimeSignature";
import { rounded } from "../lib/numbers";
import { UserPreferences } from "../user/UserPreferences";

interface Metre {
  timeSignature: TimeSignature;
  /** Medleys do, so that all their songs go by one definition. */
  ignoreUserPreferences?: boolean;
}

/** Songs keep ticks per minute, a tick being a beat of a chart cell; users count beats in their own way. */
export function bpmToTpm({ bpm, ...metre }: Metre & { bpm: number }): number {
  return ticksPerBeat(metre) * bpm;
}

export function tpmToBpm({ tpm, ...metre }: Metre & { tpm: number }): number {
  const bpm = rounded(tpm, 0) / ticksPerBeat(metre);
  return metre.timeSignature.endsWith("8") ? rounded(bpm, 0) : bpm;
}

function ticksPerBeat({ timeSignature, ignoreUserPreferences }: Metre): number {
  switch (timeSignature) {
    case "6/8":
    case "9/8":
      return 3;
    case "3/4":
      return ignoreUserPreferences ? 1 : (UserPreferences.get("tpbWaltzes") as number);
    case "4/4":
      return ignoreUserPreferences ? 2 : (UserPreferences.get("tpbStandard") as number);
    default:
      throw new Error("Invalid time signature: " + timeSignature);
  }
}
