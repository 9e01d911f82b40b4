/*
 * Checks which audio engine `AudioManager` picks for a device, the presence of the phone app's
 * bridge and a stored setting. Each case fakes these globals first and only then imports the
 * module.
 */
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => void vi.unstubAllGlobals());

const iPhone = (version: string) => ({
  userAgent: `Mozilla/5.0 (iPhone; CPU iPhone OS ${version} like Mac OS X)`,
  platform: "iPhone",
});
const android = { userAgent: "Mozilla/5.0 (Linux; Android 14)", platform: "Linux armv81" };
const mac = { userAgent: "Mozilla/5.0 (Macintosh)", platform: "MacIntel", maxTouchPoints: 0 };
/**
 * Gives the same user agent and platform as the Mac; only the touch points tell them apart.
 */
const iPad = { ...mac, maxTouchPoints: 5 };

test.each([
  { name: "Android, whatever is set", navigator: android, phone: true, setting: "fmb", mode: "web-audio" },
  { name: "a Mac, whatever is set", navigator: mac, setting: "fmb", mode: "web-audio" },
  { name: "the app on iOS 15", navigator: iPhone("15_2"), phone: true, mode: "native" },
  { name: "the app on an iPad", navigator: iPad, phone: true, mode: "native" },
  { name: "the app on iOS 13", navigator: iPhone("13_1"), phone: true, mode: "web-audio" },
  {
    name: "the app, told otherwise",
    navigator: iPhone("15_2"),
    phone: true,
    setting: "web-audio-2",
    mode: "web-audio",
  },
  {
    name: "the app on iOS 13, told so",
    navigator: iPhone("13_1"),
    phone: true,
    setting: "fmb",
    mode: "native",
  },
  { name: "a browser on an iPhone", navigator: iPhone("15_2"), mode: "web-audio" },
])("$name: $mode", async ({ navigator, phone, setting, mode }) => {
  // The case's own values come last, so the Mac's 0 touch points replace the 5 that phones get
  // here.
  vi.stubGlobal("navigator", { vendor: "", maxTouchPoints: 5, ...navigator });
  vi.stubGlobal("qmTest", { bridges: phone ? { phone } : {} });
  // Answers every key with the case's setting, or null as for a key never stored.
  vi.stubGlobal("localStorage", { getItem: () => setting ?? null });
  // Without the reset, the import would return the module already evaluated for an earlier case.
  vi.resetModules();
  const { AudioManager } = await import("./AudioManager");
  expect(AudioManager.mode).toBe(mode);
});
