/*
 * Maps the key timing to a titled timing panel bound to the feet and a getter for its row's
 * status.
 */
import { timingRowStatusGetter } from "../SettingCustomization";
import type { SettingCustomization } from "../SettingCustomization";

export const feetCustomizationUI: Readonly<Record<string, SettingCustomization>> = {
  timing: {
    panel: { component: "InstrumentTimingPanel", props: { instId: "feet" }, title: "Timing Tweaks" },
    getRowStatus: timingRowStatusGetter("feet"),
  },
};
