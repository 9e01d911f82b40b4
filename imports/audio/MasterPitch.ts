/*
 * Keeps the tuning pitch in hertz in a reactive value backed by local storage, and converts it to
 * cents for the mixer. Storage is read on the first get; after that the reactive value answers.
 */
import { getLocalStorageSafe, setLocalStorageSafe } from "../../platform/device";
import { nonreactive, ReactiveValue } from "../../platform/reactive";
import { bounded } from "../lib/numbers";

const standard = 440;
const storageKey = "qm.masterChannel.pitch";
const reactiveValue = new ReactiveValue<number | undefined>(undefined);

/** The pitch of the note A that everything is tuned to, on this device. */
export const MasterPitch = {
  minHertz: 415,
  maxHertz: 466,

  get(): number {
    const known = reactiveValue.get();
    if (known !== undefined) return known;
    const stored = inRange(Number(getLocalStorageSafe(storageKey) ?? standard));
    reactiveValue.set(stored);
    return stored;
  },

  getCents(): number {
    // Distance from 440 Hz: 440 gives 0, 415 about -101 and 466 about 99 cents.
    return 1200 * Math.log2(this.get() / standard);
  },

  shifted(): boolean {
    return this.get() !== standard;
  },

  set(hertz: unknown): void {
    // Anything but a number, even the text "442", resets to 440.
    const pitch = typeof hertz === "number" ? inRange(hertz) : standard;
    if (pitch !== nonreactive(() => reactiveValue.get())) setLocalStorageSafe(storageKey, String(pitch));
    reactiveValue.set(pitch);
  },
};

function inRange(hertz: number): number {
  // NaN is caught first, since comparing it with the limits can't bring it into range.
  return Number.isNaN(hertz) ? standard : bounded(hertz, MasterPitch.minHertz, MasterPitch.maxHertz);
}
