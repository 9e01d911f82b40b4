/*
 * Keeps the master volume in a reactive value, filled from local storage on the first get, with 1
 * as the fallback.
 */
import { getLocalStorageSafe, setLocalStorageSafe } from "../../platform/device";
import { nonreactive, ReactiveValue } from "../../platform/reactive";
import { toNumberOr } from "../lib/numbers";

const storageKey = "qm.masterChannel.volume";
const reactiveValue = new ReactiveValue<number | undefined>(undefined);

/** How loud everything is on this device: a linear factor. */
export const MasterVolume = {
  get(): number {
    const known = reactiveValue.get();
    if (known !== undefined) return known;
    const stored = toNumberOr(getLocalStorageSafe(storageKey), 1);
    reactiveValue.set(stored);
    return stored;
  },

  set(volume: number): void {
    // Writes storage only on a change, and reads without tracking so that a caller's autorun
    // doesn't come to depend on the volume.
    if (volume !== nonreactive(() => reactiveValue.get())) setLocalStorageSafe(storageKey, String(volume));
    reactiveValue.set(volume);
  },
};
