import type { SongUserAttributes } from "../../types/SongUserAttributes";
import type { Band } from "../band/Band";
import type { BandPreset } from "../band/presets/BandPreset";
import type { Song } from "./Song";

/** What the chart asks of the rest of the application. Start-up provides it, tests provide stand-ins. */
export interface ChartServices {
  createBand(song: Song): Band;
  findBandPreset(id: string): BandPreset | undefined;
  createMedleySongPrefs(song: Song, medley: object): MedleySongPrefs;

  /** The song, or the songs of the medley, that playback goes through. */
  loadedSongs(): readonly Song[];
  /** The current list goes on to its next song by itself. Reactive. */
  listAutoAdvances(): boolean;

  signedInUser(): { id: string; first?: string; last?: string } | undefined;
  /** Not waited for: the library queues what it can't send. */
  saveSongAttributes(songId: string, attributes: Partial<SongUserAttributes>): void;
  recordMilestone(name: ChartMilestone): void;

  /** Sounds the focused chord, if the user likes to hear what they write. */
  hearFocusedChord(): void;
  clientVersion(): string;
}

export type ChartMilestone = "LOOP_SET" | "LOOP_CANCEL" | "CHORD_SET" | "ADD_REMOVE_CELL_2024";

/** What a medley sets for one of its songs, in place of the user's own preferences. */
export interface MedleySongPrefs {
  readonly band: Band;
  key(): string | undefined;
  setKey(key: string): void;
  reps(): number;
  /** Times the medley's tempo. */
  bpmX(): number;
  skippingIntros(): boolean;
  skippingOutros(): boolean;
}

let services: ChartServices | undefined;

export function provideChartServices(provided: ChartServices): void {
  services = provided;
}

export function chartServices(): ChartServices {
  if (!services) throw new Error("A song was made before its services were provided");
  return services;
}
