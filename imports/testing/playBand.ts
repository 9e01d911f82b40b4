import type { PlayerInstruction } from "../../types/PlayerInstruction";
import type { SerializedBandSettings } from "../../types/SerializedBandSettings";
import type { SerializedSong } from "../../types/SerializedSong";
import { Band } from "../band/Band";
import type { Song } from "../chart/Song";
import { seedRandom } from "../lib/random";
import { beatDuration } from "../playback/beatDuration";
import { buildSong } from "./buildSong";

export interface HeardSound extends PlayerInstruction {
  sample: string;
  /** In beats from the start of the chart. */
  at: number;
}

export interface PlayBandOptions {
  data?: Partial<SerializedSong>;
  /** The same number, the same playing. */
  seed?: number;
  /** Before the band makes its plans. */
  prepare?(song: Song): void;
}

/** What the band plays once through a chart written as text, in the order of the beats. */
export function playBand(
  chart: string,
  settings: SerializedBandSettings,
  { data, seed = 1, prepare }: PlayBandOptions = {},
): HeardSound[] {
  const song = buildSong(chart, { data, services: { createBand: (of) => new Band(of) } });
  song.band.loadSettings(settings);
  prepare?.(song);
  song.recalculateSectionsToSkip({ currentRound: 0 });
  beatDuration.set(60 / song.tpm());
  seedRandom(seed);
  try {
    song.band.generatePlans();
  } finally {
    seedRandom(null);
  }
  return heardSounds(song);
}

export function heardSounds({ linearized }: Song): HeardSound[] {
  const beats = linearized.measuresInPlay.flatMap((measure) => measure.beats);
  return beats.flatMap(({ playerInstructions }, index) =>
    Object.values(playerInstructions)
      .flat()
      .flatMap(({ sample, ...rest }) =>
        rest.type === "play" && sample ? [{ ...rest, sample, at: index + (rest.beatOffset ?? 0) }] : [],
      ),
  );
}
