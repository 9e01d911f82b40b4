import type { SerializedBandSettings } from "./SerializedBandSettings";
import type { SongIndexRecord } from "./SongIndexRecord";

/** A song's place in a medley, with the settings it has there. */
export interface SerializedMedleySong {
  /** The song's id. */
  _id: string;
  name: string;
  key?: string;
  /** Times through the song; once when absent. */
  reps?: number;
  /** Tempo factor; 1 when absent. */
  bpmX?: number;
  skipIntros?: boolean;
  skipOutros?: boolean;
  band?: SerializedBandSettings;
  presetId?: string;
  userId?: string;
  userFirst?: string;
  userLast?: string;
  /** A medley that comes from its model carries dates as ISO text. */
  updatedAt?: Date | string;
}

export interface SerializedMedley {
  _id?: string;
  name: string;
  /** The name was typed by the user, not made of the song names. */
  customName?: boolean;
  bpm?: number;
  medleySongs: SerializedMedleySong[];
  userId?: string;
  userFirst?: string;
  userLast?: string;
  createdAt?: Date | string;
  updatedAt?: Date | string;
  /** Only on the device: not on the server yet, or changed since. */
  unsynced?: "new" | boolean;
}

/** What the library knows of a medley without opening it. */
export interface MedleyIndexRecord extends SongIndexRecord {
  medleySongs: SongIndexRecord[];
}
