import { readdirSync, readFileSync } from "node:fs";
import path from "node:path";
import { expect, test } from "vitest";
import { buildSong } from "../testing/buildSong";
import { isRecordId } from "../../types/newRecordId";
import { checkRecord } from "../../types/schemas/checkRecord";
import { SongSchema } from "../../types/schemas/SongSchema";
import type { SerializedSong } from "../../types/SerializedSong";

const folder = path.join(import.meta.dirname, "../../content/songs");
const songs = readdirSync(folder)
  .filter((name) => name.endsWith(".json"))
  .map((name) => JSON.parse(readFileSync(path.join(folder, name), "utf8")) as SerializedSong);

test("there are at least 60, each under an id of its own", () => {
  expect(songs.length).toBeGreaterThanOrEqual(60);
  expect(new Set(songs.map(({ _id }) => _id)).size).toBe(songs.length);
});

test.each(songs.map((song) => [song.name, song] as const))(
  "%s can be stored, opened and played to its end",
  (_, data) => {
    expect(isRecordId(data._id)).toBe(true);
    const now = new Date();
    expect(checkRecord(SongSchema, { createdAt: now, updatedAt: now, ...data })).toHaveProperty("value");
    const { linearized } = buildSong("", { data });
    const played = new Set<unknown>();
    let position = linearized.firstValidPosition();
    for (let next: typeof position | undefined = position; next;) {
      position = next;
      played.add(position.cell.originalCell);
      next = linearized.getSequencerPositionAdvancedByOneBeat(position);
    }
    const cells = data.sections.flatMap(({ measures }) => measures);
    expect(played.size).toBe(cells.length);
  },
);
