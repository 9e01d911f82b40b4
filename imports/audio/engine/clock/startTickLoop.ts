import { Reports } from "../../../../platform/reports/Reports";
import { eventTracker } from "../../../analytics/eventTracker";
import { AudioManager } from "../AudioManager";
import type { ScheduledEvent } from "./ScheduledEvent";

const watchdogTime = 3000;

let watchdog: ReturnType<typeof setTimeout> | undefined;
let probe: ScheduledEvent | undefined;

/**
 * The repeating beat event, once the audio clock really runs. A start that isn't wanted any more, or that
 * another start overtakes, never settles.
 */
export function startTickLoop({
  tickCallback,
  interval,
  bailOutCheck,
}: {
  tickCallback: (event: ScheduledEvent) => void;
  interval: number;
  bailOutCheck: () => boolean;
}): Promise<ScheduledEvent> {
  const { clock } = AudioManager;
  const start = (delay: number) => clock.setTimeout(tickCallback, delay).repeat(interval);
  return new Promise((resolve, reject) => {
    if (AudioManager.mode !== "web-audio") {
      if (!bailOutCheck()) resolve(start(0.3));
      return;
    }
    clearTimeout(watchdog);
    probe?.clear();
    breadcrumb("attemptToStartPlayTickLoop");
    watchdog = setTimeout(() => {
      probe?.clear();
      const message = "Playback didn't start because context never started running.";
      console.error(message);
      Reports.message(message, { level: "error" });
      eventTracker.audioSuspendFixFailed();
      reject(new Error(message));
    }, watchdogTime);
    probe = clock
      .setTimeout(() => {
        clearTimeout(watchdog);
        if (bailOutCheck()) return;
        breadcrumb("Starting Conductor.tickScheduler");
        resolve(start(0.2));
      }, clock.toleranceEarly + 0.005)
      .tolerance({ early: 0, late: watchdogTime / 1000 });
    // Made far enough ahead not to run before its own tolerances hold.
    probe.deadline -= clock.toleranceEarly;
    clock._updateEvent(probe);
  });
}

function breadcrumb(message: string): void {
  Reports.breadcrumb({ category: "audio", level: "debug", message });
}
