/*
 * Moves or resizes an element by writing pixel values into its inline style. The press fixes the
 * starting box and the grab point, and each later move is computed from those rather than from the
 * move before it. One `AbortController` takes the window's listeners off at the end, and the
 * module-wide `endRunning` lets a new press close the drag before it.
 */
import { bounded } from "../lib/numbers";

export type WindowEdge = "left" | "right" | "blCorner" | "brCorner";

interface DragOptions {
  minFromBottom?: number;
  stickToBottom?: boolean;
}

/**
 * In pixels. Both branches of `resize` keep to it, also when the pointer crosses the opposite
 * edge.
 */
const leastWidth = 320;

let endRunning: (() => void) | null = null;

/** Moves a window, or its side edges, with the pointer until that is let go. One drag runs at a time. */
export function beginWindowDrag(
  press: PointerEvent,
  element: HTMLElement,
  edge: WindowEdge | undefined,
  { minFromBottom = 70, stickToBottom = false }: DragOptions,
): void {
  if (press.button !== 0) return;
  // A drag that is still open must give up its listeners and marks before this one sets its own.
  endRunning?.();
  const { left, top, width, right } = element.getBoundingClientRect();
  const page = document.documentElement;
  const grabX = press.clientX - left;
  const grabY = press.clientY - top;
  const set = (box: Partial<Record<"left" | "top" | "width" | "height", number>>) => {
    for (const [name, value] of Object.entries(box)) element.style.setProperty(name, `${value}px`);
  };

  const move = (x: number, y: number) => {
    // On a page 800 pixels high with the default of 70, the top stops at 730, so that a strip
    // stays within reach.
    const newTop = bounded(y - grabY, 0, page.clientHeight - minFromBottom);
    set({ left: bounded(x - grabX, 0, page.clientWidth - width), top: newTop });
    if (stickToBottom) set({ height: Math.ceil(page.clientHeight - newTop) });
  };
  const resize = (x: number) => {
    if (edge === "left" || edge === "blCorner") {
      // The right edge stays where it was. With `right` at 900 and a wanted left of 700, left
      // stops at 580 and the width at 320.
      const newLeft = Math.min(right - leastWidth, Math.max(x - grabX, 0));
      set({ left: newLeft, width: right - newLeft });
    } else set({ left, width: Math.max(leastWidth, width + Math.min(page.clientWidth, x) - press.clientX) });
  };

  const dragging = new AbortController();
  const { signal } = dragging;
  const state = edge ? "resizing" : "moving";
  const end = () => {
    endRunning = null;
    dragging.abort();
    document.documentElement.classList.remove("window-drag");
    element.removeAttribute("data-drag");
    getSelection()?.removeAllRanges();
  };
  endRunning = end;
  // React owns the class list; embedded pages below must not catch the pointer meanwhile.
  element.setAttribute("data-drag", state);
  document.documentElement.classList.add("window-drag");
  // Without this, fingers would scroll and mice mark text.
  press.preventDefault();
  const onMove = (event: PointerEvent) => {
    if (event.pointerId !== press.pointerId) return;
    if (edge) resize(event.clientX);
    else move(event.clientX, event.clientY);
  };
  window.addEventListener("pointermove", onMove, { signal });
  // A window that loses focus may not hear the release, so `blur` ends the drag too.
  for (const name of ["pointerup", "pointercancel", "blur"]) window.addEventListener(name, end, { signal });
}
