/*
 * Turns the name of a package and the id of a sound into samples by handing both, with the shared
 * bank, to one instrument. The instrument is chosen by how the package's name starts.
 */
import { renderBass } from "./instruments/bass";
import { renderClick } from "./instruments/click";
import { renderCount } from "./instruments/count";
import { renderFeet } from "./instruments/feet";
import { renderGuitar } from "./instruments/guitar";
import { renderMandolin } from "./instruments/mandolin";
import type { SoundBank } from "./SoundBank";

/**
 * Tried from top to bottom, so a prefix that begins another one would have to stand below it.
 */
const instruments: [prefix: string, render: (id: string, bank: SoundBank) => Float32Array][] = [
  ["count", renderCount],
  ["bass", renderBass],
  ["newguitar", renderGuitar],
  ["newmando", renderMandolin],
  ["feet", renderFeet],
  ["click", renderClick],
];

/** One sound of a package, one channel at 44,100 samples a second. */
export function renderSample(packageId: string, id: string, bank: SoundBank): Float32Array {
  const render = instruments.find(([prefix]) => packageId.startsWith(prefix))?.[1];
  if (!render) throw new Error("Nobody plays the package " + packageId);
  return render(id, bank);
}
