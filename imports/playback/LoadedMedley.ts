import type { Song } from "../chart/Song";

/** What playback needs of a medley. */
export interface LoadedMedley {
  id(): string | undefined;
  setId(id: string): void;
  name(): string | undefined;
  userFirst(): string | undefined;
  userLast(): string | undefined;
  bpm(): number;
  /** Reactive. */
  songs(): readonly Song[];
}
