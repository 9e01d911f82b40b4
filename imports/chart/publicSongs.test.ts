/*
 * Takes every public song through its whole use: its id, the check against SongSchema, building
 * it, and playing it beat by beat until no position follows. It passes only if each stored cell
 * was heard at least once.
 */
import { expect, test } from "vitest";
import { buildSong } from "../testing/buildSong";
import { publicSongs } from "../testing/publicSongs";
import { isRecordId } from "../../types/newRecordId";
import { checkRecord } from "../../types/schemas/checkRecord";
import { SongSchema } from "../../types/schemas/SongSchema";

const songs = publicSongs();

test("there are at least 60, each under an id of its own", () => {
  expect(songs.length).toBeGreaterThanOrEqual(60);
  expect(new Set(songs.map(({ _id }) => _id)).size).toBe(songs.length);
});

test.each(songs.map((song) => [song.name, song] as const))(
  "%s can be stored, opened and played to its end",
  (_, data) => {
    expect(isRecordId(data._id)).toBe(true);
    const now = new Date();
    // The song's data is spread last, so dates of its own would win over these.
    expect(checkRecord(SongSchema, { createdAt: now, updatedAt: now, ...data })).toHaveProperty("value");
    const { linearized } = buildSong("", { data });
    const played = new Set<unknown>();
    let position = linearized.firstValidPosition();
    for (let next: typeof position | undefined = position; next;) {
      position = next;
      // A set counts a repeated cell once: four cells played twice give 4, the number stored. A
      // cell in an ending that no repetition reaches would leave the set too small.
      played.add(position.cell.originalCell);
      next = linearized.getSequencerPositionAdvancedByOneBeat(position);
    }
    const cells = data.sections.flatMap(({ measures }) => measures);
    expect(played.size).toBe(cells.length);
  },
);
