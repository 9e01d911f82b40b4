import { describe, expect, test, vi } from "vitest";
import type { Band } from "../band/Band";
import { buildSong } from "../testing/buildSong";
import type { BuildSongOptions } from "../testing/buildSong";

function build(options: BuildSongOptions = {}) {
  const saved: object[] = [];
  // The id is there by default because nothing is saved without one. The options are spread later,
  // so a test can override it, even with undefined.
  const song = buildSong("C", {
    ...options,
    data: { _id: "song", ...options.data },
    services: { saveSongAttributes: (_id, attributes) => saved.push(attributes), ...options.services },
  });
  return { song, prefs: song.prefs, saved };
}

// From C on fret 3, D is 2 semitones up and gives 5, the highest allowed. Bb, A and B would give
// 13, 12 and 14, so the capo comes off.
test.each([
  ["D", 5],
  ["Bb", 0],
  ["A", 0],
  ["B", 0],
])("with the capo on 3, going from C to %s puts it on %i", (key, capo) => {
  const { prefs, saved } = build({ songPrefs: { capoFret: 3 } });
  prefs.setKey(key);
  expect(prefs.capo()).toBe(capo);
  expect(saved).toEqual([{ key }, { capoFret: capo }]);
});

test("frets and tempi are held within bounds, and what is no number does no harm", () => {
  const error = vi.spyOn(console, "error").mockImplementation(() => {});
  const { prefs, saved } = build();
  for (const fret of ["14", "x", -2]) prefs.setCapo(fret);
  // "14" is cut to 11, "x" keeps the 11 already set, and -2 is raised to 0.
  expect(saved).toEqual([{ capoFret: 11 }, { capoFret: 11 }, { capoFret: 0 }]);
  for (const [timeSignature, tpm, bounded] of [
    ["6/8", 700, 600],
    ["3/4", 700, 300],
    ["4/4", 10, 40],
  ] as const) {
    const { prefs } = build({ data: { timeSignature } });
    prefs.setTpm(tpm);
    expect(prefs.tpm()).toBe(bounded);
  }
  prefs.setBpm("fast");
  prefs.setTpm(NaN);
  // "fast" falls back to 80 and logs once; the NaN given to `setTpm` is ignored silently.
  expect([prefs.bpm(), error.mock.calls.length]).toEqual([80, 1]);
  prefs.adjustBpm(2.5);
  // 80 and 2.5 make 82.5 beats, which is 165 in 4/4.
  expect(prefs.tpm()).toBe(165);
  error.mockRestore();
});

test.each([{ editMode: true }, { data: { _id: undefined } }])("nothing is saved with %o", (options) => {
  const { prefs, saved } = build(options);
  prefs.setKey("D");
  prefs.setCapo(2);
  prefs.setBpm(100);
  expect(saved).toEqual([]);
});

describe("the band", () => {
  const preset = { id: "p", name: "P", timeSignature: "4/4", band: {} } as const;
  const theirs = { userId: "ann", userFirst: "Ann", band: { g_c: "bg" } };
  const custom = { g_c: "mine" };
  test.each([
    ["the user's preset", theirs, { presetId: "p", band: custom }, "P"],
    ["the user's settings over the song's preset", { ...theirs, presetId: "p" }, { band: custom }, custom],
    ["the song's preset", { ...theirs, presetId: "p" }, {}, "P"],
    ["the author's settings", theirs, {}, "Ann's settings"],
    ["the settings of one's own song", { ...theirs, userId: "me" }, {}, theirs.band],
    ["the default", {}, {}, undefined],
  ])("plays %s", (_name, data, songPrefs, expected) => {
    let loaded: unknown;
    const band = {
      on: () => band,
      // A preset is recorded by its name and settings by their object, so the expected value also
      // shows which of the two ways was taken.
      loadPreset: ({ name }: { name: string }) => (loaded = name),
      loadSettings: (settings: unknown) => (loaded = settings),
    };
    build({
      data,
      songPrefs,
      services: {
        createBand: () => band as unknown as Band,
        findBandPreset: (id) => (id === "p" ? preset : undefined),
        signedInUser: () => ({ id: "me" }),
      },
    });
    expect(loaded).toEqual(expected);
  });
});
