import type { Database } from "./Database";

/** Which version of each song file was loaded, and the song's `updatedAt` from then: a later one was edited. */
export class SongFiles {
  constructor(private readonly database: Database) {}

  find(song: string): { hash: string; loaded: number } | undefined {
    return this.database.row("SELECT hash, loaded FROM song_files WHERE song = ?", song);
  }

  write(song: string, hash: string, loaded: number): void {
    this.database.run(
      "INSERT OR REPLACE INTO song_files (song, hash, loaded) VALUES (?, ?, ?)",
      song,
      hash,
      loaded,
    );
  }
}
