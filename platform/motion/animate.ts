import { motionMs } from "./motionMs";

export interface Animating {
  /** Always settles, whatever becomes of the element. */
  done: Promise<void>;
  /** Ends it where it stands. */
  stop(): void;
}

export interface AnimateOptions {
  ms: number;
  delay?: number;
  easing?: string;
  /** Stays as it ends until it is stopped: for what is about to go, which must not show up again. */
  hold?: boolean;
}

/** Runs keyframes on an element. Stop the running animation before starting another on the same one. */
export function animate(
  element: Element,
  keyframes: Keyframe[] | PropertyIndexedKeyframes,
  { ms, delay = 0, easing = "ease", hold = false }: AnimateOptions,
): Animating {
  const duration = motionMs(ms);
  if (duration === 0 || typeof element.animate !== "function") return { done: Promise.resolve(), stop() {} };
  const animation = element.animate(keyframes, {
    duration,
    delay,
    easing,
    fill: hold ? "both" : "backwards",
  });
  let timer: ReturnType<typeof setTimeout> | undefined;
  const done = new Promise<void>((resolve) => {
    animation.onfinish = animation.oncancel = () => resolve();
    // A hidden tab or a removed element never says that it has ended.
    timer = setTimeout(resolve, duration + delay + 100);
  });
  void done.then(() => clearTimeout(timer));
  return { done, stop: () => animation.cancel() };
}

/** Slides and scales an element from where it was before. */
export function animateFrom(element: Element, box: DOMRect, options: AnimateOptions): Animating {
  const now = element.getBoundingClientRect();
  const scaleX = now.width ? box.width / now.width : 1;
  const scaleY = now.height ? box.height / now.height : 1;
  const from = `translate(${box.left - now.left}px, ${box.top - now.top}px) scale(${scaleX}, ${scaleY})`;
  const origin = { transformOrigin: "0 0" };
  return animate(
    element,
    [
      { ...origin, transform: from },
      { ...origin, transform: "none" },
    ],
    options,
  );
}

/** Lights up the background for a moment. */
export function flash(element: Element, from: string, to: string, ms: number): Animating {
  return animate(element, [{ backgroundColor: from }, { backgroundColor: to }], { ms, easing: "ease-out" });
}
