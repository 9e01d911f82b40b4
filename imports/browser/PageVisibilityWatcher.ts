/*
 * Joins the document's visibility with, on iOS, the window's focus, and emits "visible" or
 * "hidden" when the joint answer flips. Both parts begin as true and change only through the
 * listeners that start() adds.
 */
import { device } from "../../platform/device";
import { EventEmitter } from "../../platform/events";

/** Whether the page is really in front of the user. */
class VisibilityWatcher extends EventEmitter<{ visible: undefined; hidden: undefined }> {
  private documentVisible = true;
  private windowFocused = true;
  private watching = false;

  get currentlyVisible(): boolean {
    return this.documentVisible && this.windowFocused;
  }

  start(): void {
    // A second call would add the listeners again.
    if (this.watching) return;
    this.watching = true;
    const capture = { capture: true };
    document.addEventListener(
      "visibilitychange",
      () => this.update(() => (this.documentVisible = !document.hidden)),
      capture,
    );
    // Only there does the page stay visible while another app is in front.
    if (!device().isIOS) return;
    for (const name of ["focus", "blur"])
      window.addEventListener(
        name,
        ({ target }) => {
          // Capturing on window also hears focus moving between elements of the page; only events
          // aimed at the window itself count.
          if (target === window) this.update(() => (this.windowFocused = document.hasFocus()));
        },
        capture,
      );
  }

  private update(change: () => void): void {
    // If the window blurs while the document is already hidden, the joint answer stays the same
    // and nothing is emitted.
    const before = this.currentlyVisible;
    change();
    if (this.currentlyVisible !== before) this.emit(before ? "hidden" : "visible");
  }
}

export const PageVisibilityWatcher = new VisibilityWatcher();
