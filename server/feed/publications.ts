/*
 * Gathers the publications for a feed, which finds them by name and goes through them in this
 * order when sending changes.
 */
import { announcements } from "./announcements";
import { medleys, privateSongs, publicSongs, songLists, songUserAttributes } from "./music";
import { nominations } from "./nominations";
import { ownRecord } from "./ownRecord";
import type { Publication } from "./Publication";

export const publications: Publication[] = [
  ownRecord,
  publicSongs,
  privateSongs,
  medleys,
  songLists,
  songUserAttributes,
  nominations,
  announcements,
];
