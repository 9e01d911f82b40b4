/*
 * Checks how master pitch and volume are read from storage and written back, with a map in place
 * of localStorage that is filled before the settings modules are imported.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";

let stored: Map<string, string>;
const written = vi.fn((key: string, text: string) => void stored.set(key, text));

beforeEach(() => {
  stored = new Map();
  written.mockClear();
  vi.stubGlobal("localStorage", { getItem: (key: string) => stored.get(key) ?? null, setItem: written });
  // Gives the next import a fresh module, without the values a former test left in it.
  vi.resetModules();
});
afterEach(() => void vi.unstubAllGlobals());

const pitchKey = "qm.masterChannel.pitch";
const volumeKey = "qm.masterChannel.volume";

// 500 comes back as 466, and 1200 * log2(466 / 440) is about 99.4 cents.
test.each([
  { text: undefined, hertz: 440, cents: 0 },
  { text: "430", hertz: 430, cents: -39.8 },
  { text: "500", hertz: 466, cents: 99.4 },
  { text: "abc", hertz: 440, cents: 0 },
])("a stored pitch of $text gives $hertz Hz", async ({ text, hertz, cents }) => {
  if (text) stored.set(pitchKey, text);
  const { MasterPitch } = await import("./MasterPitch");
  expect([MasterPitch.get(), MasterPitch.shifted()]).toEqual([hertz, hertz !== 440]);
  expect(MasterPitch.getCents()).toBeCloseTo(cents, 1);
});

test("pitch and volume are kept on the device, written only when they change", async () => {
  stored.set(volumeKey, "loud");
  const { MasterPitch } = await import("./MasterPitch");
  const { MasterVolume } = await import("./MasterVolume");
  expect([MasterPitch.get(), MasterVolume.get()]).toEqual([440, 1]);
  MasterPitch.set(410);
  MasterPitch.set(415);
  MasterVolume.set(0.5);
  MasterVolume.set(0.5);
  // Four calls of set leave two writes: 410 has none of its own, nor has the second 0.5.
  expect(written.mock.calls).toEqual([
    [pitchKey, "415"],
    [volumeKey, "0.5"],
  ]);
  MasterPitch.set("442");
  expect([MasterPitch.get(), MasterVolume.get()]).toEqual([440, 0.5]);
});
