/** A user's proposal to make a song public. */
export interface Nomination {
  _id: string;
  songId: string;
  userId?: string;
  userFirst?: string;
  userLast?: string;
  /** "public" once the song has been made public. */
  status?: string;
  createdAt: Date;
  updatedAt?: Date;
  finalizedAt?: Date;
  /** Travels with the nomination, so that strangers' songs stay out of the reader's library. */
  song?: { _id: string; name: string };
}
