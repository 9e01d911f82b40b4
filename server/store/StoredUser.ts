/*
 * Describes a user as `Users` hands it out, put together from the columns for address, creation
 * time and flags and from the JSON in `doc`; whether a password exists shows only as
 * `passwordless`.
 */
import type { SerializedBandPreset } from "../../types/SerializedBandPreset";
import type { UserDocument } from "../../types/UserDocument";

/** A user as stored, without secrets: what its owner may read, complete. */
export interface StoredUser extends UserDocument {
  createdAt: Date;
  emails: { address: string; verified: boolean }[];
  passwordless: boolean;
  playedMinutes: number;
  roles: string[];
  milestones: string[];
  bandPresets: SerializedBandPreset[];
  profile: {
    firstName: string;
    lastName: string;
    lastSeenVersion?: string | number;
    preferences: Record<string, unknown>;
    hiddenMessages: string[];
    announcementsRead: string[];
  };
}
