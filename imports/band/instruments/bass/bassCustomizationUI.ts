/*
 * Describes how the bass settings appear in the customization interface: each entry names the
 * panel to open and a function that builds the status text of its row. The on-beat notes and the
 * two sustains compute their text here from the current setting, through the two helpers, while
 * timing uses the shared getter. Nothing is stored; the texts follow from the setting passed in.
 */
import { timingRowStatusGetter } from "../SettingCustomization";
import type { RowStatusContext, SettingCustomization } from "../SettingCustomization";
import type { BassOnbeatNotesSetting } from "./settings/BassOnbeatNotesSetting";
import type {
  BassOnbeatSustainSetting,
  BassOnbeatWaltzSustainSetting,
} from "./settings/BassOnbeatSustainSetting";

/**
 * The order of the checks decides the text: root only wins over walking, and walking over leading
 * notes. Once leading notes are on, the octave choice no longer shows.
 */
function notesText(setting: BassOnbeatNotesSetting): string {
  if (setting.rootOnly)
    return { high: "Root only (high octave)", alternating: "Roots (alternating octaves)", low: "Root only" }[
      setting.rootOctaves
    ];
  if (setting.walking) return "Slow walk";
  if (setting.leadingNoteFrequency !== 0) return "Root–Fifth (plus leading notes)";
  return {
    high: "Root–Fifth (high octave)",
    low: "Root–Fifth (low octave)",
    random: "Root–Fifth (mix of octaves)",
    middle: "Root–Fifth (alternating)",
  }[setting.alternatingOctaves];
}

/**
 * Standard is tested first, so a full sustain that is also the standard would read "(standard)".
 */
function sustainText(amount: string, setting: { isStandard(): boolean; sustain: number }): string {
  return amount + (setting.isStandard() ? " (standard)" : setting.sustain === 1 ? " (full sustain)" : "");
}

export const bassCustomizationUI: Readonly<Record<string, SettingCustomization>> = {
  onbeatNotes: {
    panel: { component: "BassOnbeatNotesPanel", title: "Bass Notes" },
    getRowStatus: ({ setting }: RowStatusContext<BassOnbeatNotesSetting>) => ({
      prefix: "Notes:",
      text: notesText(setting),
    }),
  },
  onbeatSustain: {
    panel: { component: "BassOnbeatSustainPanel", title: "Sustain" },
    getRowStatus: ({ setting }: RowStatusContext<BassOnbeatSustainSetting>) => ({
      prefix: "Sustain:",
      text: sustainText(`${(100 * setting.sustain).toFixed(0)}%`, setting),
    }),
  },
  onbeatWaltzSustain: {
    panel: { component: "BassOnbeatWaltzSustainPanel", title: "Sustain" },
    // The fraction is shown as beats of a three-beat cell: the standard 0.666 gives 1.998, hence
    // "2.00 beats (standard)".
    getRowStatus: ({ setting }: RowStatusContext<BassOnbeatWaltzSustainSetting>) => ({
      prefix: "Sustain:",
      text: sustainText(
        setting.sustain === 0 ? "Almost none" : `${(3 * setting.sustain).toFixed(2)} beats`,
        setting,
      ),
    }),
  },
  timing: {
    panel: { component: "InstrumentTimingPanel", props: { instId: "bass" }, title: "Timing Tweaks" },
    getRowStatus: timingRowStatusGetter("bass"),
  },
};
