import type { TimeSignature } from "../../../types/TimeSignature";
import type { InstrumentCore } from "./InstrumentCore";
import type { InstrumentSetting } from "./settings/InstrumentSetting";
import type { InstrumentTimingSetting } from "./settings/InstrumentTimingSetting";

/** The one-line summary of a setting in the band settings window. */
export interface SettingRowStatus {
  prefix?: string;
  text: string;
  /** Shown dimmed. */
  gray?: boolean;
}

export interface RowStatusContext<Setting extends InstrumentSetting = any> {
  setting: Setting;
  core?: InstrumentCore;
  currentKey?: string;
  timeSignature?: TimeSignature;
  instId?: string;
}

/** Which screen edits a setting, named by its template, and how its row reads. */
export interface SettingCustomization<Setting extends InstrumentSetting = any> {
  panel: { component: string; props?: Readonly<Record<string, unknown>>; title: string };
  getRowStatus(context: RowStatusContext<Setting>): SettingRowStatus;
}

export function timingRowStatusGetter(instId: string) {
  return ({ setting, timeSignature }: RowStatusContext<InstrumentTimingSetting>): SettingRowStatus => {
    const lines = generateBandInstrumentTimingSummary({ setting, timeSignature, instId });
    return lines.length > 0 ? { text: lines.join("\n") } : { text: "No timing tweaks", gray: true };
  };
}

/** One line for each beat that is played ahead or behind. */
export function generateBandInstrumentTimingSummary({
  setting,
  timeSignature,
  instId,
}: {
  setting: InstrumentTimingSetting;
  timeSignature?: TimeSignature;
  instId?: string;
}): string[] {
  return setting.beatAdjustments.flatMap((value, beat) => {
    if (!value) return [];
    const words = `${value > 0 ? "behind" : "ahead"} ${Math.round(100 * Math.abs(value))}%`;
    if (instId === "bass") return [words[0]!.toUpperCase() + words.slice(1)];
    if (timeSignature === "3/4") return [`Beat ${beat + 1} ${words}`];
    if (timeSignature === "4/4") return [`${beat === 0 ? "Onbeats" : "Offbeats"} ${words}`];
    return [];
  });
}
