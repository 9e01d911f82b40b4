import type { SerializedBandSettings } from "./SerializedBandSettings";
import type { TimeSignature } from "./TimeSignature";

/** A band preset of a user, as it stands in the user's record. */
export interface SerializedBandPreset {
  /** "d:" and a time signature for the user's own default band. */
  _id: string;
  name?: string;
  timeSignature?: TimeSignature;
  band?: SerializedBandSettings;
  /** What the user has customised: "d:" and a time signature, or the id of an old built-in preset. */
  builtInId?: string;
}
