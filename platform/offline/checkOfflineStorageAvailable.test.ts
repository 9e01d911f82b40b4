/*
 * Checks the answer for a range of devices, each built from stubbed globals before the module is
 * loaded. Every case asks a second time after the databases are taken away, and must get the same
 * answer.
 */
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => {
  vi.unstubAllGlobals();
  // The module keeps its answer, so each case needs a fresh copy of it.
  vi.resetModules();
});

const worker = { controller: {} };
const space = (quota: number, usage: number) => ({ estimate: () => Promise.resolve({ quota, usage }) });

// Of 1e9 bytes, 5e8 in use still leaves enough room, while 9.8e8 leaves 2e7, which is too little.
test.each<[where: string, page: { isPhoneApp?: boolean; [global: string]: unknown }, expected: boolean]>([
  ["no device databases", { indexedDB: undefined, isPhoneApp: true }, false],
  ["the phone app", { isPhoneApp: true }, true],
  ["a browser without offline mode", { navigator: { storage: space(1e9, 0) } }, false],
  ["offline mode with space", { navigator: { serviceWorker: worker, storage: space(1e9, 5e8) } }, true],
  ["a full device", { navigator: { serviceWorker: worker, storage: space(1e9, 9.8e8) } }, false],
  [
    "an estimate that fails",
    { navigator: { serviceWorker: worker, storage: { estimate: () => Promise.reject(new Error("no")) } } },
    false,
  ],
])("%s", async (_where, { isPhoneApp = false, ...globals }, expected) => {
  // The globals of the case come last and replace the defaults, even with undefined.
  const page = { indexedDB: {}, navigator: {}, qmTest: { device: { isPhoneApp } }, ...globals };
  for (const [name, value] of Object.entries(page)) vi.stubGlobal(name, value);
  const { checkOfflineStorageAvailable } = await import("./checkOfflineStorageAvailable");
  expect(await checkOfflineStorageAvailable()).toBe(expected);
  // The answer stays, whatever happens to the device.
  vi.stubGlobal("indexedDB", undefined);
  expect(await checkOfflineStorageAvailable()).toBe(expected);
});
