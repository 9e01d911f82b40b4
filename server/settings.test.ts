/*
 * Reads settings from made-up environments and from a settings file in a temporary folder, and
 * checks defaults, the switches for tests and the errors that stop a start.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, expect, test } from "vitest";
import { readSettings } from "./settings";

const folder = mkdtempSync(path.join(tmpdir(), "quaver-mill-"));
afterAll(() => rmSync(folder, { recursive: true }));

// With no data folder given, `readSettings` looks for a settings file in "data" under the working
// directory, so one lying there would take part in this test.
test("without any setting the server works on its own machine", () => {
  expect(readSettings({})).toMatchObject({ port: 3000, host: "localhost", rootUrl: "http://localhost:3000" });
  expect(readSettings({ PORT: "8080" }).client.mainSite).toBe("http://localhost:8080");
});

test("what tests may switch off stays on where others can reach the server", () => {
  // The hosts are split at commas and spaces, so this text gives two entries and no empty one
  // between them.
  const asked = { TEST_NO_LIMITS: "1", TEST_FETCH_HOSTS: "localhost:1, b" };
  expect(readSettings(asked)).toMatchObject({ testNoLimits: true, testFetchHosts: ["localhost:1", "b"] });
  expect(readSettings({ ...asked, HOST: "0.0.0.0" })).toMatchObject({
    testNoLimits: false,
    testFetchHosts: [],
  });
});

test("a file changes what pages are told; a slip in it stops the start", () => {
  const write = (text: string) => writeFileSync(path.join(folder, "settings.json"), text);
  write('{"productUrl": "https://example.org"}');
  expect(readSettings({ DATA_DIR: folder }).client).toMatchObject({
    productUrl: "https://example.org",
    audioUrl: "/audio/",
  });
  // Names must match to the letter: "productURL" is not "productUrl". Each write replaces the
  // file, so every expectation belongs to the write before it.
  write('{"productURL": ""}');
  expect(() => readSettings({ DATA_DIR: folder })).toThrow("unknown settings productURL");
  write("{");
  expect(() => readSettings({ DATA_DIR: folder })).toThrow("no valid JSON");
  // The port is checked before the settings file is looked for, so the broken file does not matter
  // here.
  expect(() => readSettings({ PORT: "http" })).toThrow("PORT is no port: http");
});
