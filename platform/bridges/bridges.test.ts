/*
 * Tests the ways to the phone and the desktop shell, first with nothing there and then with fakes
 * in the global `qmTest`. The modules are imported inside the tests after a reset, so that each
 * import runs afresh and meets that test's globals.
 */
import { beforeEach, expect, test, vi } from "vitest";

beforeEach(() => vi.resetModules());

/** Lets everything run that is due, and tells whether the promise has settled. */
async function settles(promise: Promise<unknown>): Promise<boolean> {
  // `setTimeout` hands "later" to `resolve`, so that answer wins the race if the promise is still
  // open after 50 milliseconds. A promise that is rejected in time makes `settles` reject too.
  const later = new Promise((resolve) => setTimeout(resolve, 50, "later"));
  return (await Promise.race([promise, later])) !== "later";
}

test("in a browser there is no bridge, and the device is never ready", async () => {
  const { deviceReady, desktopShell } = await import(".");
  expect(await desktopShell()).toBeUndefined();
  expect(await settles(deviceReady())).toBe(false);
});

test("stand-ins record, answer, fail as asked, and act as the device", async () => {
  const bridges = {
    phone: true as unknown as { calls: unknown; openLink(address: string): void },
    nativeExtras: {
      answers: { getLatency: 20, getBuildInfo: { packageName: "org.app.beta" } },
      failures: { share: "refused" },
      calls: [],
    },
    desktop: { platform: "darwin", close() {}, calls: [] },
  };
  vi.stubGlobal("qmTest", { bridges });
  const { deviceReady, desktopShell } = await import(".");
  const { phone, nativeExtras, nativeAudio } = await deviceReady();
  const heard: unknown[] = [];
  const hear = (answer: unknown) => void heard.push(answer);
  phone!.onUniversalLink!(hear);
  bridges.phone.openLink("https://example.org/app");
  phone!.statusBar!.style("light");
  // `done` is called with the result of `hear`, so the answer is recorded before the test goes on.
  // That fixes the order in `heard`.
  await new Promise<void>((done) => nativeExtras!.getLatency!(undefined, (ms) => done(hear(ms)), hear));
  await new Promise<void>((done) => nativeExtras!.share!({ text: "x" }, hear, (error) => done(hear(error))));
  const desktop = (await desktopShell())!;
  desktop.onClose(() => hear("closing " + desktop.platform));
  bridges.desktop.close();
  expect(heard).toEqual(["https://example.org/app", 20, "refused", "closing darwin"]);
  expect(bridges.phone.calls).toEqual([["statusBar.style", "light"]]);
  // The refused `share` is listed too: a call is recorded whether it succeeds or fails.
  expect(bridges.nativeExtras.calls).toEqual([
    ["getLatency", undefined],
    ["share", { text: "x" }],
  ]);
  expect(nativeAudio).toBeUndefined();
  const { isMobileBeta } = await import("./phoneBuild");
  // The first question comes before the build is known and gets undefined; the next line asks
  // again until the answer is true.
  expect(isMobileBeta()).toBeUndefined();
  await vi.waitFor(() => expect(isMobileBeta()).toBe(true));
  vi.unstubAllGlobals();
});
