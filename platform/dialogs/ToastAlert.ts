/*
 * Holds the one toast of the screen and moves it by timers from waiting to resting to leaving,
 * then to null. alert replaces a toast that is showing only after that one has had its time to
 * slide out. Both timers belong to whichever toast is current, so each change of course must clear
 * the old ones first.
 */
import { ReactiveValue } from "../reactive";
import { motionMs } from "../motion/motionMs";
import { messageLength } from "./markup";
import type { Message } from "./markup";

export type ToastType = "default" | "success" | "info" | "warning" | "danger";
export type ToastStyle =
  | "fixed-top"
  | "fixed-bottom"
  | "growl-top-left"
  | "growl-top-right"
  | "growl-bottom-left"
  | "growl-bottom-right";

export interface Toast {
  title: string;
  message: Message;
  type: ToastType;
  style: ToastStyle;
  icon: string;
  /** "waiting" beyond the edge, "resting" in place, "leaving" on its way out. */
  phase: "waiting" | "resting" | "leaving";
}

type ToastOptions = Partial<Omit<Toast, "phase">>;

const icons: Record<ToastType, string> = {
  default: "chevron-right",
  success: "check",
  info: "help-circle",
  warning: "alert-circle",
  danger: "alert-circle",
};

const slideMs = 300;
const longestMs = 7000;

const shown = new ReactiveValue<Toast | null>(null);
/**
 * The same value as in shown, kept plain so that alert and hide can read it without making their
 * caller depend on it.
 */
let toast: Toast | null = null;
let showTimer: ReturnType<typeof setTimeout> | undefined;
let hideTimer: ReturnType<typeof setTimeout> | undefined;

function put(next: Toast | null): void {
  toast = next;
  shown.set(next);
}

function show(next: Toast): void {
  clearTimeout(hideTimer);
  put({ ...next, phase: "waiting" });
  showTimer = setTimeout(() => put({ ...next, phase: "resting" }), motionMs(45));
  // 20 characters stay 3000 ms; from 100 characters on, the limit of 7000 ms holds.
  const readingMs = 2000 + 50 * messageLength(next.message);
  hideTimer = setTimeout(() => ToastAlert.hide(), Math.min(readingMs, longestMs));
}

/** The one short message that slides in at the edge of the screen and goes away by itself. */
export const ToastAlert = {
  alert(
    message: Message | (ToastOptions & { message?: Message }),
    type: ToastType = "default",
    style: ToastStyle = "fixed-bottom",
    icon?: string,
  ): void {
    // Given an options object, the other arguments are ignored: its own type, style and icon
    // count, or the defaults.
    const given: ToastOptions =
      typeof message === "string" || "html" in message ? { message, type, style, icon } : message;
    const next: Toast = {
      title: given.title ?? "",
      message: given.message ?? "",
      type: given.type ?? "default",
      style: given.style ?? "fixed-bottom",
      icon: given.icon ?? icons[given.type ?? "default"],
      phase: "waiting",
    };
    // Also drops a toast that was still waiting for its turn, so the latest call wins.
    clearTimeout(showTimer);
    if (!toast) return show(next);
    this.hide();
    // hide has just planned to empty the screen; the next toast takes over instead, and isVisible
    // stays true in between.
    clearTimeout(hideTimer);
    showTimer = setTimeout(() => show(next), motionMs(slideMs));
  },

  hide(): void {
    if (!toast) return;
    clearTimeout(showTimer);
    clearTimeout(hideTimer);
    put({ ...toast, phase: "leaving" });
    hideTimer = setTimeout(() => put(null), motionMs(slideMs));
  },

  /** Reactive. */
  isVisible(): boolean {
    return shown.get() !== null;
  },

  /** What the page draws. */
  current(): Toast | null {
    return shown.get();
  },
};
