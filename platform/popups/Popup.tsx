/*
 * Draws its children in a portal beside an anchor and keeps them mounted until the exit animation
 * is over. The `shown` prop sets `present` after the delay, which mounts the box; layout effects
 * then place it and play its entrance. When `shown` turns false the exit plays at once, and the
 * timer at its end clears `present`, which unmounts the box.
 */
import { useLayoutEffect, useRef, useState } from "react";
import type { ReactNode } from "react";
import { createPortal } from "react-dom";
import { animate, motionMs } from "../motion";
import { keepPlaced } from "./place";
import type { Placement } from "./place";

interface PopupProps {
  anchor: Element | null;
  /** The only thing that opens and closes it. */
  shown: boolean;
  placement?: Placement;
  distance?: number;
  theme?: string;
  container?: Element;
  /** Takes clicks and focus. */
  interactive?: boolean;
  /** Milliseconds to show and to hide. */
  duration?: readonly [show: number, hide: number];
  delay?: number;
  /** Keeps up with a moving anchor. */
  follow?: boolean;
  onMount?(): void;
  onShown?(): void;
  onHidden?(): void;
  children: ReactNode;
}

/** A box beside an element that a model opens and closes; never a click outside. */
export function Popup({
  anchor,
  shown,
  placement = "bottom",
  distance = 0,
  theme = "light",
  container,
  interactive = true,
  duration: [showMs, hideMs] = [300, 150],
  delay = 0,
  follow,
  onMount,
  onShown,
  onHidden,
  children,
}: PopupProps): ReactNode {
  const box = useRef<HTMLDivElement>(null);
  // Held in a ref so that callbacks made anew at each render don't restart the placing or the
  // animation, and the latest ones are called.
  const hooks = useRef({ onMount, onShown, onHidden });
  const [present, setPresent] = useState(false);
  useLayoutEffect(() => {
    hooks.current = { onMount, onShown, onHidden };
  });
  useLayoutEffect(() => {
    if (!shown) return;
    // If `shown` turns false before the delay is over, the cleanup drops the timer and the box
    // never appears.
    const timer = setTimeout(() => setPresent(true), motionMs(delay));
    return () => clearTimeout(timer);
  }, [shown, delay]);
  useLayoutEffect(() => {
    const element = box.current;
    if (!present || !element || !anchor) return;
    hooks.current.onMount?.();
    return keepPlaced(anchor, element, { placement, distance, follow });
  }, [present, anchor, placement, distance, follow]);
  useLayoutEffect(() => {
    const element = box.current;
    if (!present || !element) return;
    const keyframes = [{ opacity: 0, transform: "scale(0.8)" }, {}];
    const ms = shown ? showMs : hideMs;
    const moving = animate(element, shown ? keyframes : keyframes.reverse(), { ms, hold: !shown });
    const end = () => {
      if (shown) return hooks.current.onShown?.();
      setPresent(false);
      hooks.current.onHidden?.();
    };
    // Cleared when `shown` changes midway. Otherwise a box shown again during its exit would be
    // unmounted by the timer of that exit.
    const timer = setTimeout(end, motionMs(ms));
    return () => {
      clearTimeout(timer);
      moving.stop();
    };
  }, [present, shown]);

  if (!present || !anchor) return null;
  return createPortal(
    <div ref={box} className="popup-box" data-theme={theme} data-interactive={interactive || undefined}>
      {children}
      <i className="popup-arrow" aria-hidden />
    </div>,
    container ?? anchor.parentElement ?? document.body,
  );
}
