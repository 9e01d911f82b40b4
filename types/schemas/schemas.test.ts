/*
 * Tests the schemas through `checkRecord`, as callers meet them: what a valid record looks like
 * after cleaning, and which sentence refuses a broken one. The song cases lay a few changed
 * members over one valid `song`, so that a result can be traced to the change. The last table does
 * the same job for medleys, lists and links with nearly bare records.
 */
import { describe, expect, test } from "vitest";
import type { SerializedSong } from "../SerializedSong";
import { checkRecord } from "./checkRecord";
import { MedleySchema } from "./MedleySchema";
import { SongListSchema } from "./SongListSchema";
import { SongReferenceUrlSchema } from "./SongReferenceSchema";
import { SongSchema } from "./SongSchema";

const now = new Date(1_700_000_000_000);
const song = {
  name: "Cluck Old Hen",
  key: "Am",
  sections: [{ repetitions: 2, lineLengths: [4], measures: [{ chord: "Am" }] }],
  createdAt: now,
  updatedAt: now,
} satisfies SerializedSong;

/**
 * Throws the refusal, so a case that should have passed fails with the sentence that explains why.
 */
function cleaned(record: object) {
  const checked = checkRecord(SongSchema, { ...song, ...record });
  if (checked.refusal !== undefined) throw new Error(checked.refusal);
  return checked.value;
}

const cleanedCell = (cell: object) => cleaned({ sections: [{ measures: [cell] }] }).sections[0]!.measures[0];
/**
 * The empty `measures` satisfies the structural check, and stands before the spread so that a case
 * may replace it.
 */
const cleanedSection = (section: object) => cleaned({ sections: [{ measures: [], ...section }] }).sections[0];

describe("SongSchema", () => {
  test("keeps a chart as the editor made it, but for unknown members and the way flats are written", () => {
    const section = { name: "A part", type: "o", outroEarly: 2, repetitions: 3, lineLengths: [4, 4] };
    const measures = [
      { chord: "G", half: true, volta: [1, 2], timeSig: "3/4", effect: "stop" },
      { chord: "D7", split: true, beat2: { chord: "A-" }, beat3: { effect: "rest" } },
    ];
    // The band's unknown member is expected to survive: a band is only checked to be a plain
    // record of limited size, not cleaned.
    const record = { ...song, band: { g_c: "x", unknown: [1] }, sections: [{ ...section, measures }] };
    // Adds unknown members at two levels, the song and its section; all of them must be gone from
    // the result.
    const ids = { _id: "s", sections: [{ _id: "x", more: 1, ...section, measures }], unsynced: true };
    expect(cleaned({ ...record, ...ids })).toEqual(record);
  });

  // "12/8" is kept because a cell's signature is tested by its pattern, not against the song's
  // list of signatures. "3-4" fails the pattern and leaves an empty cell. Beats without `split`
  // are dropped, and a `split` of 1 is stored as true.
  test.each([
    [{ chord: "Bb/F" }, { chord: "B-/F" }],
    [{ chord: "C/Bb" }, { chord: "C/Bb" }],
    [{ chord: "Ebm/G", _id: "x" }, { chord: "E-m/G" }],
    [{ chord: "G", effect: "fade" }, { chord: "G" }],
    [{ timeSig: "12/8" }, { timeSig: "12/8" }],
    [{ timeSig: "3-4" }, {}],
    [{ chord: "G", beat2: { chord: "C" }, beat3: { chord: "D" } }, { chord: "G" }],
    [
      { split: 1, beat2: { chord: "Eb" } },
      { split: true, beat2: { chord: "E-" } },
    ],
  ])("stores the cell %j as %j", (given, stored) => expect(cleanedCell(given)).toEqual(stored));

  // "12" is cut to 8, while "x" and 0 are raised to 1. An `outroEarly` on an intro vanishes, as
  // does an empty name.
  test.each([
    [{ repetitions: "12" }, { repetitions: 8 }],
    [{ repetitions: "x" }, { repetitions: 1 }],
    [{ repetitions: 0, name: "" }, { repetitions: 1 }],
    [
      { type: "i", outroEarly: 2 },
      { type: "i", repetitions: 1 },
    ],
  ])("stores the section %j as %j", (given, stored) =>
    expect(cleanedSection(given)).toEqual({ measures: [], ...stored }),
  );

  // 184.6 is rounded to 185, the ISO text turns back into an equal `Date`, and the null `notes`
  // leaves no member behind.
  test("rounds a tempo between two ticks, reads dates from JSON, takes null for absent", () => {
    const record = cleaned({ tpm: 184.6, createdAt: now.toISOString(), notes: null });
    expect(record).toEqual({ ...song, tpm: 185 });
  });

  // The numeric cases lie one step past their limits. "yesterday" turns into an invalid `Date`,
  // which is a value, so it is called not valid instead of required. `key` and `createdAt` have no
  // title and show the label made from the field's name.
  test.each([
    [{ name: undefined }, "Song name is required"],
    [{ name: "" }, "Song name is required"],
    [{ notes: "x".repeat(141) }, "About text can have 140 characters at most"],
    [{ timeSignature: "5/4" }, "Time signature is not valid"],
    [{ timeSignature: "3/4 or so" }, "Time signature is not valid"],
    [{ tpm: 601 }, "Tempo can be 600 at most"],
    [{ tpm: 29 }, "Tempo must be 30 at least"],
    [{ key: "H" }, "Key is not valid"],
    [{ createdAt: "yesterday" }, "Created at is not valid"],
    [{ sections: [{ type: "x", measures: [] }] }, "Chart is not valid"],
    [{ sections: [{ measures: ["G"] }] }, "Chart is not valid"],
    [{ sections: undefined }, "Chart is required"],
    [{ band: "loud" }, "Band is not valid"],
  ])("refuses a song with %j", (members, refusal) =>
    expect(checkRecord(SongSchema, { ...song, ...members })).toEqual({ refusal }),
  );
});

// These records lack several fields, and the schema's field order decides which one is named: a
// medley's `name` comes before its dates. Both bad links parse as URLs, so it is the scheme that
// refuses them. `%#` titles a case by its index.
test.each([
  [MedleySchema, {}, "Medley name is required"],
  [MedleySchema, { name: "M", medleySongs: [{ _id: "s" }] }, "Song name is required"],
  [SongListSchema, { ownerId: "u", ownerName: { first: "Ann" } }, "Name of song list is required"],
  [SongReferenceUrlSchema, { songId: "s", type: "r", url: "javascript:alert(1)" }, "Link is not valid"],
  [
    SongReferenceUrlSchema,
    { songId: "s", type: "r", url: "https://example.org", alternates: ["file:///etc/passwd"] },
    "Link is not valid",
  ],
])("names the field that refuses a record: %#", (schema, record, refusal) =>
  expect(checkRecord(schema, record)).toEqual({ refusal }),
);
