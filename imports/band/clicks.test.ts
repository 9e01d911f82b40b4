/*
 * Checks where clicks fall and which samples they use by playing short charts through a band, and
 * checks the written-out count-in for several meters. Preferences come from a plain object that is
 * renewed before each test, so no stored choice of a user plays a part.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import type { TimeSignature } from "../../types/TimeSignature";
import { playBand } from "../testing/playBand";
import { buildSong } from "../testing/buildSong";
import { UserPreferences } from "../user/UserPreferences";
import { Band } from "./Band";
import { CountSequencer } from "./instruments/count/CountSequencer";

let preferences: Record<string, unknown>;

beforeEach(() => {
  preferences = { clickFeaturePreview: true, clickEnabled: true };
  // Looks the variable up at each call, so a test can replace the whole object later.
  UserPreferences.keepIn({ get: (key) => preferences[key], set() {} });
});
afterEach(() => UserPreferences.keepIn(undefined));

const silent = { g_e: false, b_e: false, m_e: false };

/** Beats with their sounds, two bars long. */
function clicks(choice: Record<string, unknown>, chart = "G G G G", timeSignature: TimeSignature = "4/4") {
  // Choices add up within a test: the second expectation names no sound and still hears "block"
  // from the first.
  preferences = { ...preferences, ...choice };
  // The 2:1 swing puts the offbeat two thirds into the beat, which rounds to 0.67.
  return playBand(chart, { ...silent, sw: "2:1" }, { data: { timeSignature, tpm: 150 } })
    .map(({ at, sample }) => `${Math.round(at * 100) / 100} ${sample}`)
    .join(", ");
}

test("clicks fall where the user wants them", () => {
  expect(clicks({ clickSound: "block", clickFreqStd: "2" })).toBe("0 blockU, 2 blockU, 4 blockU, 6 blockU");
  expect(clicks({ clickFreqStd: "8s" }, "G G")).toContain("0 blockU, 0.67 blockU, 1 blockU");
  expect(clicks({ clickFreqStd: "8" }, "G G")).toContain("0 blockU, 0.5 blockU, 1 blockU");
  // The song's choice means nothing in a bar of another meter.
  expect(clicks({ clickFreqStd: "2" }, "3/4 G G")).toBe("0 blockU, 2 blockU, 4 blockU");
  // Beat 3 is accented as well, because it starts the second waltz bar.
  expect(clicks({ clickSound: "quartz", clickFreqWaltz: "3" }, "G G", "3/4")).toBe(
    "0 quartzD, 1 quartzU, 2 quartzU, 3 quartzD, 4 quartzU, 5 quartzU",
  );
  // The half bar leaves six beats, whose samples run 1, 2, 3, 4, 1, 2.
  expect(clicks({ clickSound: "mechanical", clickFreqStd: "4" }, "G G G:half")).toBe(
    [0, 1, 2, 3, 4, 5].map((beat) => `${beat} mechanical${(beat % 4) + 1}`).join(", "),
  );
  expect(clicks({ clickFeaturePreview: false })).toBe("");
});

test.each<[TimeSignature, boolean, string]>([
  ["4/4", false, "1b c 2b c 3b c 4b c"],
  ["4/4", true, "1b c b c 2b c b c 1b c 2b c 3b c 4b c"],
  ["3/4", false, "1b 2c 3c 1b 2c 3c"],
  ["6/8", false, "1b . c 2b . c 3b . c 4b . c"],
  ["9/8", true, "1b . c 2b . c 3b . c 1b . c 2b . c 3b . c"],
])("the count into %s, double: %s", (timeSignature, countInDouble, expected) => {
  preferences = { countInSpeak: true, countInDampenedStrum: true, countInDouble };
  const song = buildSong("G", { data: { timeSignature }, services: { createBand: (of) => new Band(of) } });
  const ticks = CountSequencer.getInstructions({ timeSignature, clickTrack: song.band.clickTrack });
  // Writes a tick as its label and the first letter of its guitar stroke, with a dot for no
  // stroke: label 1 with "muted-boom" becomes "1b".
  const written = ticks.map(({ label = "", guitar }) => `${label}${guitar?.replace("muted-", "")[0] ?? "."}`);
  expect(written.join(" ")).toBe(expected);
  expect(ticks[0]).toEqual({ label: 1, voice: "count-1", guitar: "muted-boom" });
});
