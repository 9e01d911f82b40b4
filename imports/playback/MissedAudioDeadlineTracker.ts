import { nonreactive, ReactiveValue } from "../../platform/reactive";
import { throttle, wait } from "../../platform/timing";
import { eventTracker } from "../analytics/eventTracker";
import { AudioManager } from "../audio/engine/AudioManager";

/** A page that slept this long wasn't too busy: it was away. */
const longestLateness = 4000;

const glitchCount = new ReactiveValue(0);

const count = throttle((event: { deadline: number }, toleranceEarly: number) => {
  const lateness = Math.round((AudioManager.currentTime() - event.deadline) * 1000);
  if (lateness > longestLateness || document.hidden) return;
  glitchCount.set(nonreactive(() => glitchCount.get()) + 1);
  void wait(50).then(() => eventTracker.missedScheduledBeat({ value: lateness, toleranceEarly }));
}, 500);

/** Counts the beats that came too late to be played. */
export const MissedAudioDeadlineTracker = {
  handleMissedDeadline: (event: { deadline: number }, toleranceEarly: number): void =>
    count(event, toleranceEarly),
  glitchCount: (): number => glitchCount.get(),
  reset: (): void => glitchCount.set(0),
};
