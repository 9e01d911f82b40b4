import { animate } from "../../../platform/motion/animate";
import type { Animating } from "../../../platform/motion/animate";
import { setFullyVisibleScreen } from "./screens";
import type { ScreenName } from "./screens";

const slideMs = 300;
const easing = "cubic-bezier(0.4, 0, 0.4, 1)";

type Side = "left" | "right" | null;

/** From which side the new screen comes, and to which the old one goes. */
const transitions: Partial<Record<`${ScreenName}>${ScreenName}`, { enter: Side; leave: Side }>> = {
  "index>music": { enter: "right", leave: "left" },
  "index>side": { enter: "left", leave: null },
  "music>index": { enter: "left", leave: "right" },
  "music>side": { enter: "left", leave: "right" },
  "side>music": { enter: "right", leave: "right" },
  "side>index": { enter: null, leave: "left" },
};

const positions = { left: "translateX(-100%)", right: "translateX(100%)" };

/** The screen shown last, also by an earlier container: the next one slides from it. */
let previous: ScreenName | undefined;

/** Shows one of the screens, which all stay as they were left. */
export class ScreenStage {
  readonly elements = new Map<ScreenName, HTMLElement>();
  private running: Animating[] = [];
  /** Counts the changes, so that one that was overtaken hides nothing. */
  private changes = 0;

  show(name: ScreenName): void {
    const change = ++this.changes;
    for (const animating of this.running) animating.stop();
    this.running = [];
    const transition = previous && previous !== name ? transitions[`${previous}>${name}`] : undefined;
    const leaving = previous && transition ? this.elements.get(previous) : undefined;
    previous = name;
    for (const [each, element] of this.elements)
      element.style.display = each === name || element === leaving ? "block" : "none";
    if (!transition) return setFullyVisibleScreen(name);

    const entering = this.elements.get(name)!;
    this.slide(entering, transition.enter, "from");
    if (leaving) this.slide(leaving, transition.leave, "to");
    void Promise.all(this.running.map(({ done }) => done)).then(() => {
      if (change !== this.changes) return;
      if (leaving) leaving.style.display = "none";
      setFullyVisibleScreen(name);
    });
  }

  private slide(element: HTMLElement, side: Side, direction: "from" | "to"): void {
    const away = { transform: side ? positions[side] : "none" };
    const keyframes = direction === "from" ? [away, { transform: "none" }] : [{ transform: "none" }, away];
    this.running.push(animate(element, keyframes, { ms: slideMs, easing }));
  }
}
