import type { SerializedBandPreset } from "./SerializedBandPreset";

/** A list as it can be drawn before it has arrived: the lengths of its texts. */
export interface ListPreview {
  name: number;
  songs: number[];
  collapsed?: boolean;
}

/** The user's own record as the server sends it. */
export interface UserDocument {
  _id: string;
  createdAt?: Date;
  emails?: { address: string; verified: boolean }[];
  /** Signs in by mailed codes, because there is no password. */
  passwordless?: boolean;
  playedMinutes?: number;
  roles?: string[];
  milestones?: string[];
  bandPresets?: SerializedBandPreset[];
  listPreviews?: { own: ListPreview[]; shared: ListPreview[] };
  profile?: {
    firstName?: string;
    lastName?: string;
    lastSeenVersion?: string | number;
    preferences?: Record<string, unknown>;
    hiddenMessages?: string[];
    announcementsRead?: string[];
  };
}
