/** Recording, lesson, lyrics, other; old records have capitals. */
export type SongReferenceType = "r" | "l" | "w" | "o" | "R" | "L" | "W" | "O";

/** A link that a user has attached to a song. */
export interface SongReference {
  _id: string;
  songId: string;
  /** Absent on public references. */
  userId?: string;
  url: string;
  type: SongReferenceType;
  /** The same music elsewhere. */
  alternates?: string[];
  title?: string;
  artist?: string;
  instrument?: string;
  description?: string;
}
