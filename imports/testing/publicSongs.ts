/*
 * Reads each JSON file in the songs folder synchronously and afresh on every call, so a caller may
 * change the songs it gets.
 */
import { readdirSync, readFileSync } from "node:fs";
import path from "node:path";
import type { SerializedSong } from "../../types/SerializedSong";

const folder = path.join(import.meta.dirname, "../../content/songs");

/** The songs that a new library begins with. */
export function publicSongs(): SerializedSong[] {
  return readdirSync(folder)
    .filter((name) => name.endsWith(".json"))
    .map((name) => JSON.parse(readFileSync(path.join(folder, name), "utf8")) as SerializedSong);
}
