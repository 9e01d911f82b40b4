/*
 * Measures the window's inner height at start, on route changes, on resizing and on returning to
 * the page, and writes it to a CSS variable on the root element. The phone app and the desktop
 * shell keep the plain 100vh.
 */
import { device } from "../../platform/device";
import { autorun } from "../../platform/reactive";
import { router } from "../../platform/router";
import { throttle } from "../../platform/timing";

let known = 0;

/** Keeps `--vh100` at the height that the browser really shows; its own unit counts hidden bars. */
export function keepViewportHeight(): void {
  const { style } = document.documentElement;
  style.setProperty("--vh100", "100vh");
  if (device().isPhoneApp || device().isDesktopShell) return;
  const measure = () => {
    // Moving the margin by a pixel and back makes the browser lay the page out again before the
    // height is read.
    style.marginBottom = "-1px";
    setTimeout(() => {
      style.marginBottom = "0";
      requestAnimationFrame(() => {
        if (window.innerHeight === known) return;
        known = window.innerHeight;
        style.setProperty("--vh100", `${known}px`);
      });
    }, 100);
  };
  const later = (ms: number) => () => void setTimeout(measure, ms);
  for (const ms of [10, 500, 1000, 2000]) later(ms)();
  autorun(() => {
    // Read only so that the autorun repeats on each change of path.
    router.path();
    measure();
  });
  window.addEventListener("resize", throttle(measure, 200));
  window.addEventListener("orientationchange", later(200));
  window.addEventListener("focus", later(200));
  document.addEventListener("visibilitychange", () => !document.hidden && later(500)());
  document.addEventListener("resume", later(500));
}
