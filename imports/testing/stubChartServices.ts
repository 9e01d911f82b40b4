/*
 * Builds a full set of chart services from inert defaults. What the caller passes is spread last,
 * so it wins key by key, even where its value is undefined.
 */
import type { Band } from "../band/Band";
import type { ChartServices } from "../chart/ChartServices";

/** A chart with nothing around it: nobody is signed in, nothing is kept, no band plays. */
export function stubChartServices(services: Partial<ChartServices> = {}): ChartServices {
  return {
    createBand: silentBand,
    findBandPreset: () => undefined,
    createMedleySongPrefs: () => {
      throw new Error("This test has no medleys");
    },
    loadedSongs: () => [],
    listAutoAdvances: () => false,
    signedInUser: () => undefined,
    saveSongAttributes: () => {},
    recordMilestone: () => {},
    hearFocusedChord: () => {},
    clientVersion: () => "1.0",
    ...services,
  };
}

function silentBand(): Band {
  // Only these methods exist: the cast hides from the type checker that another method of Band is
  // undefined here.
  const band: Partial<Band> = {
    on: () => band as Band,
    reset: () => {},
    loadPreset: () => {},
    loadSettings: () => {},
    serializeSettings: () => ({}),
    preset: () => undefined,
  };
  return band as Band;
}
