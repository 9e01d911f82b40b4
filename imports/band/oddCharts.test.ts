/*
 * Plays short, unusual charts through playBand and checks the resulting sounds by time, channel or
 * sample name. Some tests also spy on the error reports, to tell a chart that plays without
 * trouble from one whose failure was caught.
 */
import { expect, test, vi } from "vitest";
import { Reports } from "../../platform/reports/Reports";
import { hasSample } from "../audio/samples/sampleIds";
import { playBand } from "../testing/playBand";

const guitar = { b_e: false, m_e: false, g_c: "bc" };

test("a slash chord leaves the shape it is built on as it was", () => {
  const plain = playBand("G G", guitar);
  // Drops the slash chords' own sounds and keeps the closing G G, to compare with the plain chart.
  const after = playBand("G/B G/B || G G", guitar).filter(({ at }) => at >= 4);
  // Trailing carets mark alternate takes, which are picked at random, so they are removed before
  // comparing.
  const strings = (sounds: typeof plain) => sounds.map(({ sample }) => sample.replace(/\^*$/, ""));
  expect(strings(after)).toEqual(strings(plain));
});

test("a chord that nobody can play is reported once, and the band plays on", () => {
  const reported = vi.spyOn(Reports, "exception").mockImplementation(() => {});
  // The second round shows that a failure already reported is not reported again.
  for (let round = 0; round < 2; round++) {
    const sounds = playBand("G G C7b9s C7b9s G G", { m_e: true });
    // From 8 on just the last two chords are left, after the unplayable ones.
    expect(sounds.filter(({ at, channel }) => at >= 8 && channel === "guitar").length).toBeGreaterThan(3);
  }
  const messages = reported.mock.calls.map(([error]) => String(error));
  expect(messages.length).toBeGreaterThan(0);
  // A repeated message would make the set smaller than the list.
  expect(new Set(messages).size).toBe(messages.length);
  reported.mockRestore();
});

test("the bass walks although the song begins with a section that is left out", () => {
  const sounds = playBand("Em Em || sf G G C C", { ...guitar, g_e: false, b_e: true, b_c: "wb" });
  expect(sounds.filter(({ sample }) => /bass-[eadg]\d/.test(sample)).length).toBe(8);
});

test("a run below the dropped string goes on an octave higher", () => {
  const runs = { ...guitar, g_br: { e: 1, d: true, jf: "b" }, g_ov: { mj: "gd", dd: true } };
  // 160 chords give both samples expected below many chances to turn up.
  const chart = "D D Em Em ".repeat(40);
  const sounds = playBand(chart, runs, { data: { key: "D" } });
  const picked = new Set(sounds.map(({ sample }) => sample).filter((sample) => sample.endsWith("S")));
  expect(picked).toContain("gD+++++ S");
  expect(picked).toContain("g++1+++ S");
  // Comparing the leftover names with an empty list makes a failure show which samples don't
  // exist.
  expect([...picked].filter((sample) => !hasSample(sample))).toEqual([]);
});

test.each(["Gm", "G#m"])("%s can be played without the shape of E minor", (key) => {
  const reported = vi.spyOn(Reports, "exception");
  const sounds = playBand(`${key} ${key}`, { ...guitar, g_ov: { mi: "ad" } }, { data: { key } });
  // Checked as one pair, so a failure shows any reported errors beside the missing sounds.
  expect([sounds.length > 3, reported.mock.calls]).toEqual([true, []]);
  reported.mockRestore();
});
