/** What the library knows of a song without opening it. */
export interface SongIndexRecord {
  _id: string;
  name: string;
  updatedAt?: Date;
  /** Public songs have no owner. */
  userId?: string;
  userFirst?: string;
  userLast?: string;
  /** Only on the device: not on the server yet, or changed since. */
  unsynced?: "new" | boolean;
}
