/*
 * Samples a transition's style at even steps and hands the keyframes to `animate`.
 */
import { animate } from "./animate";
import type { Animating } from "./animate";
import type { TransitionDescription } from "./transitions";

const stepMs = 16;

/** Plays a transition: entering from nothing to the element itself, leaving the other way. */
export function runTransition(
  element: Element,
  { delay, duration, easing, style }: TransitionDescription,
  direction: "enter" | "leave",
): Animating {
  // 400 ms gives 25 steps and so 26 keyframes. At least one step keeps a duration of 0 from
  // dividing by zero.
  const steps = Math.max(1, Math.round(duration / stepMs));
  const keyframes: Keyframe[] = [];
  for (let step = 0; step <= steps; step++) {
    const progress = easing(step / steps);
    keyframes.push(style(direction === "enter" ? progress : 1 - progress));
  }
  // Linear, because the samples already contain the easing.
  return animate(element, keyframes, { ms: duration, delay, easing: "linear", hold: direction === "leave" });
}
