/*
 * Picks one of two shared settings objects by meter: 6/8 and 9/8 switch on g_e alone, all else b_e
 * and m_e too. Callers get the object itself, not a copy.
 */
import type { SerializedBandSettings } from "../../../types/SerializedBandSettings";
import type { TimeSignature } from "../../../types/TimeSignature";

const inQuarters: SerializedBandSettings = { g_e: true, b_e: true, m_e: true, f_e: false };
const inEighths: SerializedBandSettings = { g_e: true, b_e: false, m_e: false, f_e: false };

/** Who plays when nothing says otherwise. */
export function defaultSettingsForTimeSignature(timeSignature: TimeSignature): SerializedBandSettings {
  return timeSignature === "6/8" || timeSignature === "9/8" ? inEighths : inQuarters;
}
