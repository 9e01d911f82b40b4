// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";

/** An audio context whose clock follows the faked timers, unless it is stuck. */
class FakeContext {
  static made: FakeContext[] = [];
  static firstRate = 44100;
  static neverResumes = false;
  state = "suspended";
  stuck = false;
  calls: string[] = [];
  readonly destination = {};
  /**
   * Read before the constructor adds itself to the list, so the first context made gets firstRate
   * and later ones 48000.
   */
  readonly sampleRate = FakeContext.made.length === 0 ? FakeContext.firstRate : 48000;

  constructor() {
    FakeContext.made.push(this);
  }

  get currentTime(): number {
    // A stuck clock shows the same 5 at each look, whatever the state says.
    return this.stuck ? 5 : Date.now() / 1000;
  }

  createBuffer = () => ({});
  createBufferSource = () => ({
    connect() {},
    disconnect() {},
    start() {
      // Ends in a later timer turn, as a real source does; the manager counts the audio as
      // unlocked only after that.
      setTimeout(() => this.onended?.());
    },
    onended: undefined as (() => void) | undefined,
  });

  resume = () => this.become("running", "resume");
  suspend = () => this.become("suspended", "suspend");
  close = () => this.become("closed", "close");

  private async become(state: string, call: string): Promise<void> {
    // The call is noted at once but the state follows 20 ms later, which leaves a gap in which
    // another call can arrive.
    this.calls.push(call);
    if (call === "resume" && FakeContext.neverResumes) return new Promise(() => {});
    await new Promise((resolve) => setTimeout(resolve, 20));
    this.state = state;
  }
}

const notice = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetModules();
  vi.doMock("../showAudioIssueNotice", () => ({ showAudioIssueNotice: notice }));
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.stubGlobal("AudioContext", FakeContext);
  // The static fields outlive a test, so they go back to their defaults here.
  Object.assign(FakeContext, { made: [], firstRate: 44100, neverResumes: false });
  notice.mockClear();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

async function createManager(userAgent = "Mozilla/5.0 (X11; Linux x86_64)") {
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue(userAgent);
  vi.spyOn(navigator, "vendor", "get").mockReturnValue("");
  const { WebAudioContextManager } = await import("./WebAudioContextManager");
  const created = WebAudioContextManager.create();
  // On the iPhone path create() waits for the old context to close, which takes 20 ms of faked
  // time. Awaiting it before moving the clock would hang.
  await vi.advanceTimersByTimeAsync(50);
  const manager = await created;
  return { manager, context: manager.context as unknown as FakeContext };
}

test("a start that meets a suspension waits for its end", async () => {
  const { manager, context } = await createManager();
  void manager.startEngine();
  // Long enough for the first start to resume and unlock the audio, so that the unlocking resume
  // doesn't turn up among the calls counted below.
  await vi.advanceTimersByTimeAsync(1000);
  context.calls = [];
  void manager.stopEngine();
  // Arrives while the suspension is under way and the state still reads "running"; the resume has
  // to follow the suspend and not get lost.
  void manager.startEngine();
  await vi.advanceTimersByTimeAsync(5000);
  expect([context.state, context.calls]).toEqual(["running", ["suspend", "resume"]]);
});

test("a clock that stands still is started anew once, then the user is told once", async () => {
  const { manager, context } = await createManager();
  context.stuck = true;
  void manager.startEngine();
  // The resume takes 20 ms and the check looks after 50 and again after 500 more, so the restart
  // comes at about 570 ms.
  await vi.advanceTimersByTimeAsync(700);
  expect(context.calls.filter((call) => call === "suspend")).toHaveLength(1);
  // The second check ends some two seconds after the restart; the rest of the time shows that
  // neither restart nor notice is repeated.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(context.calls.filter((call) => call === "suspend")).toHaveLength(1);
  expect(notice).toHaveBeenCalledExactlyOnceWith({
    message: expect.stringContaining("Reloading Quaver Mill should resolve this"),
    action: "reload",
  });
});

test("a resume that never settles holds up nobody", async () => {
  const { manager } = await createManager();
  FakeContext.neverResumes = true;
  const started = vi.fn();
  void manager.startEngine().then(started);
  // The manager gives up waiting after 500 ms, so the start is through although its resume is
  // still pending.
  await vi.advanceTimersByTimeAsync(1000);
  expect(started).toHaveBeenCalled();
});

test("some phones need a second context, some must never be suspended", async () => {
  FakeContext.firstRate = 48000;
  await createManager();
  // An odd sample rate matters on iOS alone; elsewhere the first context is kept.
  expect(FakeContext.made).toHaveLength(1);

  vi.resetModules();
  FakeContext.made = [];
  // jsdom plays nothing.
  vi.spyOn(HTMLMediaElement.prototype, "play").mockResolvedValue();
  vi.spyOn(HTMLMediaElement.prototype, "load").mockReturnValue();
  await createManager("Mozilla/5.0 (iPhone; CPU iPhone OS 15_2 like Mac OS X)");
  // The first context was closed and replaced; the second is untouched, as nothing has started the
  // engine yet.
  expect(FakeContext.made.map(({ state }) => state)).toEqual(["closed", "suspended"]);

  vi.resetModules();
  const { manager, context } = await createManager("Mozilla/5.0 (Linux; Android 11; SM-A326B)");
  void manager.startEngine();
  await vi.advanceTimersByTimeAsync(100);
  // Needs no faked time, because this phone's suspend is replaced by one that resolves at once and
  // leaves the state alone.
  await manager.stopEngine();
  expect(context.state).toBe("running");
});
