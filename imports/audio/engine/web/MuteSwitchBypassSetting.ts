/*
 * Holds the user's choice about the ringer switch as a reactive value that is written back to
 * local storage. The value is built on first use, by a get or by an accepted set.
 */
import { getLocalStorageSafe, setLocalStorageSafe } from "../../../../platform/device";
import { autorun, ReactiveValue } from "../../../../platform/reactive";

/** How hard to keep the ringer switch from muting the band. */
export type MuteSwitchBypass = "off" | "mild" | "aggressive";

const choices: readonly unknown[] = ["off", "mild", "aggressive"];
const storageKey = "quaver_mill_mute_switch_bypassing";

let value: ReactiveValue<MuteSwitchBypass> | undefined;

export const MuteSwitchBypassSetting = {
  get: (): MuteSwitchBypass => reactiveValue().get(),

  set(choice: unknown): void {
    // An unknown choice such as "loud" is dropped and the former value stays.
    if (choices.includes(choice)) reactiveValue().set(choice as MuteSwitchBypass);
  },
};

function reactiveValue(): ReactiveValue<MuteSwitchBypass> {
  if (value) return value;
  const stored = getLocalStorageSafe(storageKey);
  // Applies when nothing usable is stored; outside a browser the user agent counts as empty, which
  // gives "off".
  const standard = /iPhone|iPad/i.test(globalThis.navigator?.userAgent ?? "") ? "aggressive" : "off";
  const kept = (value = new ReactiveValue<MuteSwitchBypass>(
    choices.includes(stored) ? (stored as MuteSwitchBypass) : standard,
  ));
  autorun(() => setLocalStorageSafe(storageKey, kept.get()), { detached: true });
  return kept;
}
