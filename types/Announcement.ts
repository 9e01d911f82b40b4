/** A message to selected users. Every condition may be absent. */
export interface Announcement {
  _id: string;
  title?: string;
  /** Markup, with places for the reader's name and address. */
  message: string;
  postedAt?: Date;
  showAt?: Date;
  hideAt?: Date;
  joinedBefore?: Date;
  joinedAfter?: Date;
  /** Major versions of the client. */
  minVersion?: number;
  maxVersion?: number;
  minPlayedMinutes?: number;
  /** "only-" or "not-" and the name of a platform. */
  filters?: string[];
  fullScreen?: boolean;
  /** Commit ids of client builds. */
  excludeRelease?: string;
  onlyRelease?: string;
}
