/*
 * Runs the engine against a fake native plug-in and checks the commands that reach it. Each test
 * builds a system through createSystem, acts on it, moves the fake clock past the batching delay
 * and reads the log with told. The fake plug-in and the page-wide record of stored samples outlive
 * the single test, so sample ids and options have to be chosen with the other tests in mind.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { FakeNativeAudio } from "../../../../platform/bridges/fake/FakeNativeAudio";
import { AudioPackageLoader } from "../../samples/AudioPackageLoader";
import { writeAudioPackage } from "../../samples/writeAudioPackage";
import { FMBSystem } from "./FMBSystem";

const native = new FakeNativeAudio();
/**
 * Answers with 5000 ms, more than the longest latency accepted, so the first test sees 3 s.
 */
const getLatency = vi.fn((_argument: unknown, succeed: (milliseconds?: number) => void) => succeed(5000));

/**
 * One sample that the plug-in already has, one that it must be given and one whose storing fails.
 * The last needs an id of its own, because a sample stored in an earlier test would not be sent
 * again.
 */
const samples = ["kept", "new", "unreadable"].map((id) => ({
  id,
  packageId: "test",
  channel: "guitar",
  preroll: 0.05,
}));

/** What the plug-in was told since the last look, batches opened. */
function told(): [string, unknown][] {
  // Taking the calls out of the log means that each look shows only what came since the one
  // before.
  return native.calls
    .splice(0)
    .flatMap(([command, argument]) =>
      command === "sendBatchedCommands" ? (argument as [string, unknown][]) : [[command, argument] as const],
    ) as [string, unknown][];
}

beforeEach(async () => {
  // Only these are faked; promises go on settling by themselves.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.stubGlobal("qmBridges", {
    phone: { deviceReady: Promise.resolve() },
    nativeAudio: native.bridge,
    nativeExtras: { getLatency },
  });
  // The duration is a fraction, 2 / 1, which comes back as the 2 seconds in defineSamples.
  const files = samples.map(({ id }) => ({
    name: id,
    bytes: new TextEncoder().encode(id),
    duration: [2, 1] as const,
  }));
  // Each call gets a new Response, since a body can be read only once.
  vi.stubGlobal("fetch", () => Promise.resolve(new Response(writeAudioPackage(files))));
  await AudioPackageLoader.downloadPackage("/audio/test_mp3.audiopkg");
  native.options.failures = {};
  native.stored.clear();
  native.stored.add("kept");
  native.calls.length = 0;
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function createSystem(): Promise<FMBSystem> {
  const created = FMBSystem.create([{ id: "guitar", polyphonyLimit: 50 }], samples);
  // The clock must move before the promise is awaited: with fake timers, nothing that waits on a
  // timeout would finish otherwise.
  await vi.advanceTimersByTimeAsync(10);
  const system = await created;
  const started = system.startEngine();
  await vi.advanceTimersByTimeAsync(1);
  await started;
  return system;
}

test("samples are stored once, and notes cross the bridge together", async () => {
  const system = await createSystem();
  expect(told()).toEqual([
    ["setup", { channels: [{ id: "guitar", polyphonyLimit: 50 }] }],
    ["defineSamples", samples.map(({ id }) => ({ sampleId: id, packageId: "test", duration: 2 }))],
    ["startEngine", undefined],
  ]);
  expect([FMBSystem.available(), system.canTearDown, system.latency()]).toEqual([true, true, 3]);

  const { sampleLibrary } = system;
  const now = system.currentTime();
  // Twelve semitones double the rate: 1.059463 to the power of 12 is about 2.
  const first = sampleLibrary.playSample({ id: "kept", atTime: now + 1, volume: 0.5, pitchShift: 12 })!;
  sampleLibrary.playSample({ id: "new", atTime: now + 1 });
  // Just past the 50 ms for which commands are gathered.
  await vi.advanceTimersByTimeAsync(60);
  const calls = told();
  // The sound of "new" is sent directly, while both notes wait for the batch, so storeSample comes
  // first.
  expect(calls.map(([command]) => command)).toEqual(["storeSample", "playSample", "playSample"]);
  expect(new TextDecoder().decode((calls[0]![1] as { audioData: Uint8Array }).audioData)).toBe("new");
  const { playbackRate, atTime, ...rest } = calls[1]![1] as { playbackRate: number; atTime: number };
  // The preroll of 0.05 s moves the start forward, from 1 s to 0.95 s.
  expect([playbackRate, atTime - now]).toEqual([expect.closeTo(2, 4), expect.closeTo(0.95, 6)]);
  expect(rest).toEqual({ sampleId: "kept", channel: "guitar", volume: 0.5, offset: 0, fadeInDuration: 0 });

  // The second stop is no earlier than the first and the third is later, so neither is sent. The
  // fourth comes before the planned time and is.
  const stops = [now + 3, now + 3, now + 4, now + 2].map((time) => first.stop({ atTime: time }));
  void first.fade({ to: 0.25, at: now + 1.5, duration: 0.3 });
  await vi.advanceTimersByTimeAsync(60);
  expect(told().map(([command, argument]) => [command, (argument as { atTime: number }).atTime])).toEqual([
    ["stopPlayback", now + 3],
    ["stopPlayback", now + 2],
    ["fadePlayback", now + 1.5],
  ]);
  // The note ends shortly after 2 s, but the promise of the first stop settles only when its own
  // timer fires, just after 3 s.
  await vi.advanceTimersByTimeAsync(4000);
  await Promise.all(stops);
  expect(system.mixer.allPlaybacks()).toEqual([]);

  // A second engine finds what the first one has stored.
  const later = await createSystem();
  // Loading again sends no storeSample, as the list below shows.
  await later.sampleLibrary.get("new")!.load();
  expect(told().map(([command]) => command)).toEqual(["setup", "defineSamples", "startEngine"]);
});

test("levels reach the plug-in within its limits", async () => {
  const { mixer } = await createSystem();
  const channel = mixer.channel("guitar")!;
  // Drops the calls made while the system was set up.
  told();
  channel.volume = 1.4;
  channel.attenuate = true;
  channel.pan = -3;
  channel.muted = true;
  mixer.masterChannel.volume = 1;
  mixer.masterChannel.pitchShift = -101.27;
  // Something that isn't a number has to arrive as 0 cents.
  mixer.masterChannel.pitchShift = "high" as unknown as number;
  channel.eq.setBandAt(0, { gain: 1 });
  // Version 5 is below the first one with equalisers, so the next band change must send nothing;
  // that is why a single setChannelEQ is expected.
  native.bridge.apiVersion = 5;
  channel.eq.setBandAt(0, { gain: 2 });
  // The bridge is shared with the tests that follow.
  native.bridge.apiVersion = 8;
  expect(told()).toEqual([
    ["setChannelVolume", { channel: "guitar", volume: 1 }],
    ["setChannelVolume", { channel: "guitar", volume: 0.15 }],
    ["setChannelPan", { channel: "guitar", pan: -1 }],
    ["setChannelMuted", { channel: "guitar", muted: true }],
    ["setMasterVolume", { volume: 4 }],
    ["setMasterPitchShift", { cents: -100 }],
    ["setMasterPitchShift", { cents: 0 }],
    ["setChannelEQ", { channel: "guitar", bands: expect.objectContaining({ length: 5 }) }],
  ]);
});

test("a note that can't be played ends at once and takes no other with it", async () => {
  const system = await createSystem();
  const play = (id: string) => system.sampleLibrary.playSample({ id })!;
  native.options.failures = { storeSample: "disk full" };
  const unstored = play("unreadable");
  // Asked for before the storing has failed. It must still settle, though there is never a
  // playback id to stop.
  const stopped = unstored.stop();
  const fine = play("kept");
  await vi.advanceTimersByTimeAsync(60);
  await stopped;
  expect([unstored.destroyed, fine.destroyed]).toEqual([true, false]);

  // The failure of the batch as a whole has to reach each note in it.
  native.options.failures = { sendBatchedCommands: "com.quavermill.AudioEngineNotRunning" };
  const refused = [play("kept"), play("kept")];
  await vi.advanceTimersByTimeAsync(60);
  expect(refused.map(({ destroyed }) => destroyed)).toEqual([true, true]);
});

test("what the plug-in refuses has its words in JSON too", async () => {
  const system = await createSystem();
  native.options.failures = { startEngine: "Error Domain=x Code=51", setup: "busy" };
  const failure = system.startEngine().catch((error: Error) => error);
  await vi.advanceTimersByTimeAsync(1);
  expect(await failure).toMatchObject({ message: "Error Domain=x Code=51" });
  // An ordinary Error would leave its message out of the JSON.
  expect(JSON.stringify(await failure)).toContain("Code=51");
  // The failure of setup has to come out of create unchanged, before any sample is prepared.
  const refused = FMBSystem.create([], samples).catch((error: Error) => error.message);
  await vi.advanceTimersByTimeAsync(10);
  expect(await refused).toBe("busy");
});
