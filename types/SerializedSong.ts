import type { SerializedBandSettings } from "./SerializedBandSettings";
import type { TimeSignature } from "./TimeSignature";

export type CellEffect = "rest" | "stop" | "diamond";

/** First time only, last time only, not the first time, not the last time. */
export type SectionType = "i" | "o" | "sf" | "sl";

export interface SerializedBeat {
  chord?: string;
  effect?: CellEffect;
}

export interface SerializedCell {
  _id?: string;
  /** Flats are read as "b" and as "-". */
  chord?: string;
  effect?: CellEffect;
  /** The repetitions in which the cell is played. */
  volta?: number[];
  /** Set where the time signature changes. */
  timeSig?: TimeSignature;
  half?: boolean;
  split?: boolean;
  beat2?: SerializedBeat;
  beat3?: SerializedBeat;
}

export interface SerializedSection {
  _id?: string;
  name?: string;
  type?: SectionType;
  outroEarly?: number;
  repetitions?: number;
  /** In bars. */
  lineLengths?: number[];
  measures: SerializedCell[];
}

/** A whole song: what the editor saves, the server stores and the device keeps. */
export interface SerializedSong {
  _id?: string;
  name: string;
  /** Ticks a minute. */
  tpm?: number;
  key: string;
  timeSignature?: TimeSignature;
  sections: SerializedSection[];
  band?: SerializedBandSettings;
  presetId?: string;
  /** The about text. */
  notes?: string;
  /** Public songs have no owner. */
  userId?: string;
  userFirst?: string;
  userLast?: string;
  /** A song that comes from the chart carries its date as ISO text. */
  createdAt?: Date | string;
  updatedAt?: Date | string;
  /** Only on the device: not on the server yet, or changed since. */
  unsynced?: "new" | boolean;
}
