/*
 * The first test gives `deviceFacts` one made-up navigator after another and compares the facts
 * that come out true. The second runs `openStore` and `deleteStore` on an IndexedDB in memory,
 * which this first import puts among the globals. Cleaning up after each test matters for the
 * first, because the facts are worked out once per loaded module.
 */
import "fake-indexeddb/auto";
import { afterEach, expect, test, vi } from "vitest";
import { deleteStore, openStore } from "./openStore";

afterEach(() => {
  vi.unstubAllGlobals();
  // Makes the next import load `deviceFacts` anew; otherwise every row would get the facts of the
  // first.
  vi.resetModules();
});

const iPhoneAgent = "Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) AppleWebKit/605.1.15";
/**
 * Shared by the iPad row and the Mac rows: with the same platform and vendor too, only the touch
 * points tell an iPad from a Mac with Safari.
 */
const macAgent = "Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15";
const apple = "Apple Computer, Inc.";
const google = "Google Inc.";

test.each([
  [
    "iPhone",
    { userAgent: iPhoneAgent, platform: "iPhone", vendor: apple, maxTouchPoints: 5 },
    "hasAppleKeyboard isApple isIOS isIPhone isMobile isSafari",
  ],
  [
    "iPad that asks for desktop pages",
    { userAgent: macAgent, platform: "MacIntel", vendor: apple, maxTouchPoints: 5 },
    "hasAppleKeyboard isApple isIOS isMobile isSafari",
  ],
  [
    "Mac with Safari",
    { userAgent: macAgent, platform: "MacIntel", vendor: apple, maxTouchPoints: 0 },
    "hasAppleKeyboard isApple isMac isSafari",
  ],
  [
    "Mac with another browser",
    { userAgent: macAgent, platform: "MacIntel", vendor: google, maxTouchPoints: 0 },
    "hasAppleKeyboard isMac",
  ],
  [
    "Android",
    {
      userAgent: "Mozilla/5.0 (Linux; Android 14)",
      platform: "Linux armv8l",
      vendor: google,
      maxTouchPoints: 5,
    },
    "isAndroid isMobile",
  ],
  [
    "Windows with a touch screen",
    { userAgent: "Mozilla/5.0 (Windows NT 10.0)", platform: "Win32", vendor: google, maxTouchPoints: 10 },
    "isWindows",
  ],
])("knows an %s", async (_name, navigator, facts) => {
  vi.stubGlobal("navigator", navigator);
  const { device, isTouchDevice } = await import("./deviceFacts");
  const found = Object.entries(device()).filter(([, value]) => value);
  // The expected names have to be written in alphabetical order, since the found ones are sorted.
  expect(found.map(([name]) => name).sort()).toEqual(facts.split(" "));
  expect(isTouchDevice()).toBe(facts.includes("isMobile"));
});

test("a store keeps values apart from keys, refuses a taken key, and lets others delete it", async () => {
  const store = openStore<{ at: Date }>("qm-test-store");
  await store.bulkPut([
    ["a", { at: new Date(1) }],
    ["c", { at: new Date(3) }],
  ]);
  await expect(store.add("a", { at: new Date(9) })).rejects.toThrow();
  expect(await store.bulkGet(["a", "b", "c"])).toEqual([{ at: new Date(1) }, undefined, { at: new Date(3) }]);
  const failing = store.transaction(async () => {
    // This write goes through inside the transaction and is undone by the error, so "d" is missing
    // from the keys below.
    await store.put("d", { at: new Date(4) });
    throw new Error("half");
  });
  await expect(failing).rejects.toThrow("half");
  expect(await store.keys()).toEqual(["a", "c"]);

  // As another page does it, while this one has it open.
  await new Promise((resolve, reject) => {
    const request = indexedDB.deleteDatabase("qm-test-store");
    request.onsuccess = resolve;
    // A deletion is blocked when an open connection doesn't give way, so this fails unless the
    // store closes itself on the request.
    request.onblocked = reject;
  });
  const next = openStore("qm-test-store");
  expect(await next.keys()).toEqual([]);
  await next.put("a", 1);
  await deleteStore("qm-test-store");
  expect(await openStore("qm-test-store").keys()).toEqual([]);
});
