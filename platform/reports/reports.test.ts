/*
 * Checks when the reporting libraries are loaded and that early errors aren't lost. Both libraries
 * are replaced by mocks whose factories call `loaded`, and `run` imports the modules afresh with
 * the settings of its case.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";

const sentry = {
  init: vi.fn(),
  captureException: vi.fn(),
  makeBrowserOfflineTransport: vi.fn(),
  makeFetchTransport: vi.fn(),
  replayIntegration: vi.fn(),
};
const amplitude = { init: vi.fn(() => ({ promise: Promise.resolve() })), track: vi.fn() };
const loaded = vi.fn();

beforeEach(() => {
  // `doMock` isn't hoisted, and its factory runs only on an import, so a call of `loaded` means
  // the library was asked for.
  vi.doMock("@sentry/browser", () => (loaded("reports"), sentry));
  vi.doMock("@amplitude/analytics-browser", () => (loaded("events"), amplitude));
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.stubGlobal("window", { addEventListener: () => {} });
});
afterEach(() => {
  // The reports keep their client and queue in module variables, which would otherwise carry over.
  vi.resetModules();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  loaded.mockClear();
});

/** As a page does: something fails early, then the reports start, then an event is sent. */
async function run(settings: object) {
  // Must precede the import, in case settings are read while modules load.
  vi.stubGlobal("document", { getElementById: () => ({ textContent: JSON.stringify(settings) }) });
  const { Reports, UsageClient } = await import(".");
  const early = new Error("early");
  Reports.exception(early);
  Reports.start({ release: "v1", environment: "test", tunnel: "/centri" });
  await UsageClient.send("Song.Play", { key: "G" });
  // `Reports.start` returns no promise, so its import is awaited here.
  await vi.dynamicImportSettled();
  expect(console.error).toHaveBeenCalledWith(early);
  return early;
}

test("without a key no library is loaded, and failures still reach the console", async () => {
  await run({});
  expect(loaded).not.toHaveBeenCalled();
});

test("with keys, what was said before the library came is sent too", async () => {
  const early = await run({ errorsKey: "https://key@example.org/1", analyticsKey: "key" });
  expect(sentry.captureException.mock.calls).toEqual([[early, { extra: undefined }]]);
  expect(amplitude.track.mock.calls).toEqual([["Song.Play", { key: "G" }]]);
});
