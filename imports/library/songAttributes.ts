/*
 * Holds a user's song settings in an upload queue, with the song's id as key, until the server has
 * them. Saving adds to the queue, sending begins with the start call, and readers can look up what
 * is still waiting.
 */
import { Account, callServerMethodWithoutRetry } from "../../platform/connection";
import { UploadQueue } from "../../platform/queue";
import { nonreactive } from "../../platform/reactive";
import type { SongUserAttributes } from "../../types/SongUserAttributes";

const changes = new UploadQueue<Partial<SongUserAttributes>>({
  databases: "qm-sua-updates",
  send: {
    update: (attributes, songId) =>
      callServerMethodWithoutRetry("songUserAttributes.set", { songId, attributes }),
    // Resolves at once, without a call to the server.
    remove: () => Promise.resolve(),
  },
  // Changes to one song become one record; for a member in both, the later value wins.
  merge: (queued, next) => ({ ...queued, ...next }),
  pause: [1, 5],
});

export function startSendingSongAttributes(): void {
  changes.start();
}

/** Keeps what a user chose for a song, and sends it when it can. */
export function saveSongAttributes(songId: string, attributes: Partial<SongUserAttributes>): void {
  // Without a signed-in user the change is dropped, not queued.
  if (nonreactive(() => Account.userId())) void changes.add("update", songId, attributes);
}

/** What hasn't reached the server yet. */
export function unsentSongAttributes(songId: string): Partial<SongUserAttributes> {
  return nonreactive(() => changes.get(songId)?.record) ?? {};
}
