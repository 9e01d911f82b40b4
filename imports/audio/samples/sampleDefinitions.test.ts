/*
 * Compares the assembled sample definitions with fixed counts and with single ids, so a change to
 * the id lists or lead-ins shows up here. The first test tallies by package and lead-in, the
 * second looks up ids at the edges of the guitar's fret ranges.
 */
import { expect, test } from "vitest";
import { allSampleDefinitions, guitarSampleDefinitions } from "./sampleDefinitions";

test("every package holds its samples, each with its lead-in and none twice", () => {
  const packages: Record<string, Record<string, number>> = {};
  for (const { packageId, preroll } of allSampleDefinitions) {
    const counts = (packages[packageId] ??= {});
    // A definition without a lead-in is tallied under the text "undefined", apart from an explicit
    // 0, which becomes "0".
    const lead = String(preroll);
    counts[lead] = (counts[lead] ?? 0) + 1;
  }
  expect(packages).toEqual({
    "count_2022-11": { undefined: 11 },
    "bass_2020-02": { "0.065": 33 },
    "bass-ghost_2024-11": { "0": 12 },
    "newguitar_2022-11": { "0.05": 287, "0.03": 6, "0.01": 21 },
    "newguitar-lifts_2023-10": { "0": 81 },
    "newmando_2022-11": { "0.05": 128, "0": 64 },
    "newmando-foley_2024-09": { "0.03": 60 },
    "feet_2022-11": { "0.05": 25 },
    "click_2024-06": { "0": 18 },
  });
  const ids = allSampleDefinitions.map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);
});

test("some strings were not recorded at every fret, nor in every take", () => {
  const ids = new Set(guitarSampleDefinitions.map(({ id }) => id));
  // Frets are hexadecimal: string 3 ends at 9 for S, so "a" (fret 10) is absent there.
  const expected = {
    ...{ "g+++9++ S": true, "g+++a++ S": false, "g+++a++ C": true, "g+++a++ Z": true },
    ...{ "g9+++++ Z": true, "ga+++++ Z": false, "gD+++++ Z": true, "gc+++++ L": true },
    ...{ "g+++++D Z^^": true, "g++++4+ Z^": true, "g+++++4 Z^": false, "g0+++++ Z^": false },
  };
  expect(Object.fromEntries(Object.keys(expected).map((id) => [id, ids.has(id)]))).toEqual(expected);
});
