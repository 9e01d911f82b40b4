import type { SerializedBandSettings } from "./SerializedBandSettings";

/** What a user has chosen for a song without changing the song. Null says: cleared by the user. */
export interface SongUserAttributes {
  /** Ticks a minute. */
  tpm?: number | null;
  key?: string | null;
  capoFret?: number | null;
  /** The notepad's text. */
  notes?: string | null;
  notesVisible?: boolean | null;
  band?: SerializedBandSettings | null;
  presetId?: string | null;
  afOn?: boolean | null;
  afReps?: number | null;
  /** Old records say so that auto finish is on; no longer written. */
  autoFinishReps?: number | null;
  amOn?: boolean | null;
  amKeys?: string | null;
  amSeq?: string | null;
  amInc?: number | null;
  amReps?: number | null;
  asOn?: boolean | null;
  asDeltaT?: number | null;
  asReps?: number | null;
  asMaxT?: number | null;
}

/** The stored attributes of a song: `_id` and `songId` are the song's id. */
export interface SongUserAttributesRecord extends SongUserAttributes {
  _id: string;
  songId: string;
  updatedAt?: Date;
}
