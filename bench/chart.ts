/*
 * Times a single chord edit in a long chart and the construction of a song from its serialized
 * form, and prints the median of 200 runs of each. A median above its limit is marked in the
 * output but doesn't stop the run.
 */
import { Song } from "../imports/chart/Song";
import { buildSong } from "../imports/testing/buildSong";

export const name = "Chart";

const rounds = 200;

function median(times: number[]): number {
  return times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!;
}

function measure(label: string, limit: number, run: (round: number) => void): void {
  const times = Array.from({ length: rounds }, (_, round) => {
    const start = performance.now();
    // Nothing is awaited, so only synchronous work counts.
    run(round);
    return performance.now() - start;
  });
  const time = median(times);
  console.log(`${label}: ${time.toFixed(2)} ms (at most ${limit} ms)${time > limit ? " TOO SLOW" : ""}`);
}

export async function run(): Promise<void> {
  const line = "G Em7 | C D7/F# | G G7 | C (Cm G) ";
  const long = buildSong(`${`${line.repeat(5)} || x2 `.repeat(10)}`, { editMode: true });
  const cells = long.sections.flatMap((section) => [...section.cells]);
  measure(`One chord edit in a chart of ${cells.length} cells`, 5, (round) => {
    // Each round edits another cell, so the chart needs at least 200 of them.
    long.focus.setToSingleCell(cells[round]);
    long.withFocused().setChord(round % 2 ? "Am" : "D");
  });

  const songData = buildSong(`${line.repeat(2)} || x2 ${line.repeat(2)} || x2`).serialize();
  measure("Opening a song of 32 cells", 2, () => void new Song({ songData }));
}
