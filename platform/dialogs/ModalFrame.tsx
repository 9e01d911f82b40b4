import { useEffect, useLayoutEffect, useRef, useState } from "react";
import type { HTMLAttributes, KeyboardEvent, MouseEvent, ReactNode } from "react";
import { motionMs } from "../motion";
import { isOwnEvent } from "../views";
import { isInTopDialog } from "./isInTopDialog";
import { keepFocusInside } from "./keepFocusInside";

export interface ModalFrameProps extends HTMLAttributes<HTMLDivElement> {
  /** False plays the closing animation. */
  open: boolean;
  /** Draws the frame in place at once, for a dialog that takes the place of another. */
  withoutAnimation?: boolean;
  dialogClassName?: string;
  /** A click beside the dialog. */
  onBackdrop(): void;
  onEscape(): void;
  onShown?(): void;
  /** Comes once, at the latest when the animation should have ended. */
  onHidden(): void;
}

export const dialogMotionMs = 300;

/** A dialog over its backdrop. The focus stays inside, and goes back to where it was. */
export function ModalFrame({
  open,
  withoutAnimation = false,
  className = "",
  dialogClassName = "",
  onBackdrop,
  onEscape,
  onShown,
  onHidden,
  children,
  ...attributes
}: ModalFrameProps): ReactNode {
  const element = useRef<HTMLDivElement>(null);
  const [shown, setShown] = useState(withoutAnimation);
  const latest = useRef({ onShown, onHidden, onEscape });
  useLayoutEffect(() => {
    latest.current = { onShown, onHidden, onEscape };
  });
  useLayoutEffect(() => keepFocusInside(element.current!), []);
  useLayoutEffect(() => {
    if (!open) {
      setShown(false);
      const timer = setTimeout(() => latest.current.onHidden(), motionMs(dialogMotionMs));
      return () => clearTimeout(timer);
    }
    // The browser must have seen the first state, or there is nothing to animate from.
    element.current!.getBoundingClientRect();
    setShown(true);
    const timer = setTimeout(() => latest.current.onShown?.(), motionMs(dialogMotionMs));
    return () => clearTimeout(timer);
  }, [open]);

  useEffect(() => {
    if (!open) return;
    // The focus falls to the page when the element that had it goes; the keys still belong to the dialog.
    const onLostKey = (event: globalThis.KeyboardEvent) => {
      const isLost = event.target === document.body && !event.defaultPrevented;
      if (!isLost || !isInTopDialog(element.current!)) return;
      if (event.key === "Escape") latest.current.onEscape();
      else if (event.key === "Tab") element.current?.focus();
    };
    document.addEventListener("keydown", onLostKey);
    return () => document.removeEventListener("keydown", onLostKey);
  }, [open]);

  // A press that began inside and ended beside the dialog (text being marked) closes nothing.
  const pressedBeside = useRef(false);
  const isBeside = (event: MouseEvent) => event.target === event.currentTarget;
  const state = shown && open ? " show" : "";
  return (
    <>
      <div className={`modal-backdrop${state}`} />
      <div
        {...attributes}
        ref={element}
        className={`modal ${className}${state}`}
        role="dialog"
        aria-modal="true"
        tabIndex={-1}
        // A second click on its way out would act twice.
        inert={!open}
        onMouseDown={(event) => (pressedBeside.current = isBeside(event))}
        onClick={(event) => {
          if (pressedBeside.current && isBeside(event) && open) onBackdrop();
        }}
        onKeyDown={(event: KeyboardEvent) => {
          if (event.key === "Escape" && isOwnEvent(event) && !event.defaultPrevented && open) onEscape();
        }}
      >
        <div className={`modal-dialog ${dialogClassName}`}>{children}</div>
      </div>
    </>
  );
}
