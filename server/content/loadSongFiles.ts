/*
 * Brings a folder of JSON song files into the store. Each file is read, checked and hashed, then
 * compared with what the store noted at its last load, which decides between inserting, updating
 * and leaving the song alone. A file that fails is logged and the rest go on.
 */
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync } from "node:fs";
import path from "node:path";
import { isRecordId } from "../../types/newRecordId";
import { SongSchema } from "../../types/schemas/SongSchema";
import { checked } from "../methods/checked";
import type { Services } from "../Services";
import type { SongContent } from "../store/Songs";
import type { Store } from "../store/Store";

interface SongFile {
  _id: string;
  /**
   * Taken from the raw text, so a change of spacing alone also makes a new version.
   */
  hash: string;
  createdAt: Date;
  content: SongContent;
}

/** Makes the songs of a folder public. Gives the number of those that are new or have changed. */
export function loadSongFiles({ store, log }: Pick<Services, "store" | "log">, folder: string): number {
  if (!existsSync(folder)) return 0;
  const names = readdirSync(folder).filter((name) => name.endsWith(".json"));
  let loaded = 0;
  for (const name of names.sort()) {
    try {
      const file = readSongFile(path.join(folder, name), store.clock.now());
      if (store.change(() => loadSong(store, file))) loaded++;
    } catch (error) {
      log.error("song file refused", error, { file: name });
    }
  }
  return loaded;
}

function readSongFile(file: string, now: number): SongFile {
  const text = readFileSync(file, "utf8");
  const record = JSON.parse(text);
  if (!isRecordId(record?._id)) throw new Error("It needs an _id of 17 letters and digits");
  // The order matters: a `createdAt` in the file wins over the current time, while an `updatedAt`
  // in it is overwritten.
  const song = checked(SongSchema, { createdAt: new Date(now), ...record, updatedAt: new Date(now) });
  const { name, tpm, key, timeSignature, sections, band, presetId, notes, createdAt } = song;
  return {
    _id: record._id,
    hash: createHash("sha256").update(text).digest("base64url"),
    createdAt,
    content: { name, tpm, key, timeSignature, sections, band, presetId, notes },
  };
}

/** Each version of a file once: not over a song that was edited since, and not again after a deletion. */
function loadSong(store: Store, { _id, hash, createdAt, content }: SongFile): boolean {
  const before = store.songFiles.find(_id);
  if (before?.hash === hash) return false;
  const song = store.songs.find(_id);
  const updatedAt = new Date(store.clock.now());
  if (!before && !song) {
    store.songs.insert({ _id, createdAt, updatedAt }, content);
    store.songFiles.write(_id, hash, updatedAt.getTime());
    return true;
  }
  // `loaded` is the `updatedAt` that the last load left on the song. If that was 5000 and the song
  // still says 5000, it is updated; after an edit at 7000 it is kept, and `loaded` stays 5000, so
  // later versions are held back too.
  const isUntouched = song !== undefined && song.updatedAt.getTime() === before?.loaded;
  const loaded = isUntouched ? store.songs.update({ ...song, updatedAt }, content).getTime() : before?.loaded;
  // The hash is noted even when nothing was loaded, so this version is not considered again. The 0
  // stands for a song that was there without ever coming from a file.
  store.songFiles.write(_id, hash, loaded ?? 0);
  return isUntouched;
}
