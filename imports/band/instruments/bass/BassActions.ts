import { bassStrings, dropDFret } from "./BassIntent";
import type { BassGhostIntent, BassNoteIntent, BassString } from "./BassIntent";

type Options = { db?: number; omitAboveTpm?: number };

/** A note is named by its string and fret ("a3"), or "drop-d"; a length of 0 rings on. */
export function pluck(
  note: string | { string: number; fret: number },
  beatDuration: number,
  options?: Options,
): BassNoteIntent {
  const place =
    typeof note === "string"
      ? {
          string: bassStrings.indexOf(note[0] as BassString) + 1,
          fret: note === "drop-d" ? dropDFret : Number(note[1]),
        }
      : note;
  return { action: "note", ...place, beatDuration, db: 0, ...options };
}

/** A dead note. */
export function ghost(string: BassString, options?: Options): BassGhostIntent {
  return { action: "ghost", string, db: 0, ...options };
}
