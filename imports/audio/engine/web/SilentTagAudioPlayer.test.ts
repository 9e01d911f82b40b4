// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";

/**
 * While true, the faked play rejects the way a browser does without a gesture.
 */
let refused = false;
const plays = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  // Player and setting keep their state in module variables, so a test needs freshly imported
  // modules; that is why start() imports them dynamically.
  vi.resetModules();
  localStorage.clear();
  plays.mockClear();
  refused = false;
  const paused = new WeakMap<object, boolean>();
  const media = HTMLMediaElement.prototype;
  vi.spyOn(media, "paused", "get").mockImplementation(function (this: object) {
    // An element that was never played counts as paused, as in a browser.
    return paused.get(this) ?? true;
  });
  vi.spyOn(media, "load").mockReturnValue();
  vi.spyOn(media, "pause").mockImplementation(function (this: object) {
    paused.set(this, true);
  });
  vi.spyOn(media, "play").mockImplementation(async function (this: HTMLMediaElement) {
    plays(this.loop ? "loop" : "once");
    if (refused) throw new Error("NotAllowedError");
    paused.set(this, false);
    // A clip that doesn't loop ends by itself after three faked seconds; a looping one runs until
    // pause is called.
    if (!this.loop) setTimeout(() => paused.set(this, true), 3000);
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function start(setting: string) {
  const { MuteSwitchBypassSetting } = await import("./MuteSwitchBypassSetting");
  const { SilentTagAudioPlayer } = await import("./SilentTagAudioPlayer");
  MuteSwitchBypassSetting.set(setting);
  SilentTagAudioPlayer.init();
  // Lets the first play's promise settle, so that the player is no longer waiting for it when the
  // test goes on.
  await vi.advanceTimersByTimeAsync(10);
  return { setting: MuteSwitchBypassSetting, player: SilentTagAudioPlayer };
}

const played = () => plays.mock.calls.flat();

test("off plays nothing, mild plays once every half minute, aggressive loops", async () => {
  const { setting, player } = await start("off");
  player.setActivelyPlaying(true);
  expect(played()).toEqual([]);
  setting.set("loud");
  expect(setting.get()).toBe("off");

  setting.set("mild");
  player.setActivelyPlaying(true);
  // The restart is due 30 seconds after the play settled: at 29 seconds there is one play, at 31
  // there are two.
  await vi.advanceTimersByTimeAsync(29_000);
  expect(played()).toEqual(["once"]);
  await vi.advanceTimersByTimeAsync(2000);
  expect(played()).toEqual(["once", "once"]);

  player.setActivelyPlaying(false);
  // Not playing and hidden together end the silence and clear the timer, so a whole minute adds
  // nothing.
  player.setPageInBackground(true);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(played()).toEqual(["once", "once"]);

  setting.set("aggressive");
  // Showing the page is enough to start again, and the loop never pauses, hence a single further
  // entry.
  player.setPageInBackground(false);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(played()).toEqual(["once", "once", "loop"]);
});

test("a refused play is tried again with the next gesture, and only until it succeeds", async () => {
  refused = true;
  await start("aggressive");
  refused = false;
  for (let i = 0; i < 3; i++) {
    window.dispatchEvent(new Event("keydown"));
    await vi.advanceTimersByTimeAsync(10);
  }
  // One refused play from init and one from the first key; the other two keys find no listener.
  expect(played()).toEqual(["loop", "loop"]);
});
