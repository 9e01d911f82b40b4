/*
 * Runs AudioManager against a fake back end, with timers and audio clock moved by hand. The tests
 * follow playbacks from start to removal, the engine's delayed stop, recovery from failures, and
 * the start of the tick loop. Time passed through fake.advance is in seconds, while Vitest's own
 * timers count milliseconds.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { startFakeAudio } from "../../testing/startFakeAudio";
import type { FakeAudio } from "../../testing/startFakeAudio";
import { AudioManager } from "./AudioManager";
import type { ScheduledEvent } from "./clock/ScheduledEvent";
import { startTickLoop } from "./clock/startTickLoop";

let fake: FakeAudio;

// A fresh engine for each test. Fake timers come first, because the fake audio passes its time
// through them.
beforeEach(async () => {
  vi.useFakeTimers();
  fake = await startFakeAudio({ passTime: (milliseconds) => vi.advanceTimersByTimeAsync(milliseconds) });
});
afterEach(() => void vi.useRealTimers());

const bassNote = { id: "bass-g3", channel: "bass" };

test("a play starts its lead-in early, and is counted until it has ended", async () => {
  const heard = AudioManager.playSample({ ...bassNote, atTime: 10, volume: "0.5", offset: null })!;
  // The lead-in is 10 - 9.935 = 0.065 seconds. The volume given as text becomes a number, and a
  // null offset becomes 0.
  expect(heard).toMatchObject({ startTime: 9.935, volume: 0.5, offset: 0, playDuration: 2 });
  // 20 × log10(0.5) is about -6.02 decibels.
  expect(heard.db).toBeCloseTo(-6.02, 2);
  // Without a time it plays now, and by itself on the channel of its kind.
  expect(AudioManager.playSample({ id: "toeL-01", offset: 3 })).toMatchObject({
    startTime: 0,
    playDuration: 0,
    channel: { id: "feet" },
  });
  // An unknown sample is passed over quietly, but an unknown channel throws.
  expect(AudioManager.playSample({ id: "no-such-id" })).toBeUndefined();
  expect(() => AudioManager.playSample({ ...bassNote, channel: "tuba" })).toThrow(
    "Channel tuba has not been set up.",
  );

  const sample = AudioManager.sampleLibrary.get(bassNote.id)!;
  const ended = vi.fn();
  heard.on("destroyed", ended);
  // The sample counts its own playback only; the mixer also counts the toe tap.
  expect([sample.playbacks, AudioManager.mixer!.allPlaybacks()].map(({ length }) => length)).toEqual([1, 2]);
  // Starting at 9.935 and lasting 2 seconds, the note is over by 11.935.
  await fake.advance(12);
  // Destroying a playback that has already ended must not announce it a second time.
  heard.destroy();
  expect(ended).toHaveBeenCalledTimes(1);
  expect([...sample.playbacks, ...AudioManager.mixer!.allPlaybacks()]).toEqual([]);

  sample.destroy();
  expect(() => sample.play({ atTime: 20 })).toThrow("Cannot play Sample after it has been destroyed.");
  await expect(AudioManager.sampleLibrary.loadAudioIntoSamples(["no-such-id"])).rejects.toThrow(
    'Could not load audio into sample "no-such-id" - sample not found.',
  );
});

test("channels are made once, equalisers have five bands", () => {
  const mixer = AudioManager.mixer!;
  const guitar = mixer.channel("guitar")!;
  expect(() => mixer.createChannel("guitar")).toThrow("Channel exists: guitar");
  expect(mixer.channel("guitar")).toBe(guitar);
  // Dropping one of the five bands leaves four, which are refused.
  expect(() => guitar.eq.set(guitar.eq.bands.slice(1))).toThrow("Tried to set EQ with 4 bands");
  guitar.eq.setBandAt(2, { gain: 3 });
  expect(guitar.eq.bands.map(({ gain }) => gain)).toEqual([0, 0, 3, 0, 0]);
  // The guitar's change mustn't reach the bass, so channels can't share their bands.
  expect(mixer.channel("bass")!.eq.bands[2]).toMatchObject({ freq: 400, gain: 0 });
});

test("the engine stops a second after the last sound, unless something plays first", async () => {
  await AudioManager.gonnaPlay();
  AudioManager.playSample({ ...bassNote });
  // Not awaited: it settles only when the sound has ended or the wait is cancelled, and the clock
  // is moved further down.
  void AudioManager.gonnaStop();
  await fake.advance(1.8);
  // Comes while the stop is still pending and calls it off, so five seconds later the engine still
  // runs.
  await AudioManager.gonnaPlay();
  await fake.advance(5);
  expect([AudioManager.currentState, fake.backEnd.running]).toEqual(["running", true]);

  AudioManager.playSample({ ...bassNote });
  void AudioManager.gonnaStop();
  // The second call finds the stop already pending and returns.
  void AudioManager.gonnaStop();
  // The sound lasts 2 seconds and is looked for every half second, so silence is noticed at about
  // 2 to 2.5 and the stop follows a second later. At 2.8 it is still pending; at 3.6 it is done.
  await fake.advance(2.8);
  expect([AudioManager.currentState, fake.backEnd.running]).toEqual(["stop-pending", true]);
  await fake.advance(0.8);
  expect([AudioManager.currentState, fake.backEnd.running]).toEqual(["stopped", false]);

  // Changes only the mode, not the back end in use, so the same fake shows that a native stop
  // needs force.
  AudioManager.mode = "native";
  await AudioManager.gonnaPlay();
  await AudioManager.gonnaStop();
  await fake.advance(5);
  expect(fake.backEnd.running).toBe(true);
  void AudioManager.gonnaStop(true);
  await fake.advance(2);
  expect(fake.backEnd.running).toBe(false);
});

test("an engine that fails to start, and one that fails to end, leave the way free", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  fake.backEnd.startFailure = new Error("no session");
  await expect(AudioManager.gonnaPlay()).rejects.toThrow("no session");
  expect(AudioManager.currentState).toBe("stopped");
  const sounding = AudioManager.playSample({ ...bassNote })!;
  // Teardown must still resolve when closing fails, and must destroy what is sounding.
  fake.backEnd.close = () => Promise.reject(new Error("gone"));
  await AudioManager.teardown();
  expect(sounding.destroyed).toBe(true);
  // -1 means that there is no back end; initialising again starts a new clock at 0.
  expect(AudioManager.currentTime()).toBe(-1);
  await AudioManager.initialize();
  expect(AudioManager.currentTime()).toBe(0);
});

test("the beat begins once the audio clock runs, and only for the latest start", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  await AudioManager.gonnaPlay();
  const beats: number[] = [];
  const start = (wanted = true) =>
    startTickLoop({
      tickCallback: (event: ScheduledEvent) => void beats.push(Number(event.deadline.toFixed(3))),
      interval: 0.5,
      bailOutCheck: () => !wanted,
    });
  const settled = vi.fn();
  // The second start replaces the first and then bails out itself, so neither beats nor settles.
  void start().then(settled);
  void start(false).then(settled);
  await fake.advance(1);
  expect([beats, settled.mock.calls]).toEqual([[], []]);

  const event = start();
  await fake.advance(0.2);
  // Beats may come up to 0.8 seconds early: at 1.2 those up to 2.0 are released, and 2.4 follows
  // at 1.6.
  expect(beats).toEqual([1.4, 1.9]);
  await fake.advance(0.2);
  expect(beats).toEqual([1.4, 1.9]);
  await fake.advance(0.2);
  expect(beats).toEqual([1.4, 1.9, 2.4]);
  // The start resolves to the running event, which is cleared to end the loop.
  (await event).clear();

  // The catch is attached before time passes, so the rejection is never left unhandled.
  const refused = start().catch((error: Error) => error.message);
  // Moves the timers alone and not the audio clock, so the loop waits in vain and gives up.
  await vi.advanceTimersByTimeAsync(3000);
  expect(await refused).toBe("Playback didn't start because context never started running.");
});
