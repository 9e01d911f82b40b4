import { createContext, useContext, useEffect, useLayoutEffect, useRef, useState } from "react";
import type { ReactNode, Ref, RefObject } from "react";
import { isInTopDialog, Modal } from "../../../platform/dialogs";
import { animate, motionMs, Transition } from "../../../platform/motion";
import type { Animating, TransitionType } from "../../../platform/motion";
import { nonreactive } from "../../../platform/reactive";
import { view } from "../../../platform/views";
import type { MultiPanelModalController, ScreenPanel } from "./MultiPanelModalController";

const Around = createContext<MultiPanelModalController | null>(null);

/** The controller of the dialog around the component. */
export function useMultiPanelModal(): MultiPanelModalController {
  const controller = useContext(Around);
  if (!controller) throw new Error("There is no stacked dialog around this component");
  return controller;
}

interface MultiPanelModalProps {
  controller: MultiPanelModalController;
  /** Escape at the first screen doesn't close the dialog. */
  blockEscapeToClose?: boolean;
  /** Drawn above the screens. */
  topnav?: ReactNode;
}

const slideMs = 250;
const settleMs = 50;
const roomBelow = 21;

const quadraticInOut = (t: number) => (t < 0.5 ? 2 * t * t : 1 - 2 * (1 - t) ** 2);

/** The body of a dialog that shows one screen of a stack; they slide, and its height follows. */
export const MultiPanelModal = view(
  ({ controller, blockEscapeToClose = false, topnav }: MultiPanelModalProps) => {
    const container = useRef<HTMLDivElement>(null);
    const [stage] = useState(() => new ScreenStage());
    const index = controller.activeScreenIndex();
    const panel = controller.activeScreen();
    stage.follow(index, panel);
    useLayoutEffect(() => stage.resize(container.current!), [stage, stage.visit]);
    useEscape(container, controller, blockEscapeToClose);
    return (
      <Around value={controller}>
        <div className="MultiPanelModal">
          {topnav}
          <div className="MultiPanelModal__container" ref={container}>
            <Transition type={stage.slide} options={{ duration: slideMs, easing: quadraticInOut }}>
              <Screen key={stage.visit} panel={panel} onLeave={() => stage.measure(container.current)} />
            </Transition>
          </div>
        </div>
      </Around>
    );
  },
);

interface ScreenProps {
  panel: ScreenPanel;
  /** While it is still in place. */
  onLeave(): void;
  ref?: Ref<HTMLDivElement>;
}

function Screen({ panel: { component: Component, props }, onLeave, ref }: ScreenProps): ReactNode {
  useLayoutEffect(() => onLeave, []);
  return (
    <div className="MultiPanelModal__screen" tabIndex={-1} ref={ref}>
      <Component {...props} />
    </div>
  );
}

class ScreenStage {
  /** Counts the screens shown; each is built anew. */
  visit = 0;
  private direction = 0;
  private index = 0;
  private panel: ScreenPanel | undefined;
  private heightBefore = 0;
  private growing: Animating | undefined;
  private pending = 0;

  follow(index: number, panel: ScreenPanel): void {
    if (panel === this.panel && index === this.index) return;
    if (this.panel) this.visit++;
    this.direction = Math.sign(index - this.index) || 1;
    this.index = index;
    this.panel = panel;
  }

  /** Deeper screens come in from the right and go out that way. */
  readonly slide: TransitionType = (element, options) => {
    const isLeaving = element.hasAttribute("data-leaving");
    const side = isLeaving ? -this.direction : this.direction;
    return {
      delay: 0,
      duration: options!.duration!,
      easing: options!.easing!,
      style: (p) => ({
        transform: `translateX(${side * (1 - p) * 100}%)`,
        opacity: String(0.75 + 0.25 * p),
      }),
    };
  };

  /** There is no container any more when the whole dialog goes. */
  measure(container: HTMLElement | null): void {
    if (container) this.heightBefore = container.getBoundingClientRect().height;
  }

  resize(container: HTMLElement): void {
    if (this.visit === 0) return;
    this.growing?.stop();
    const { height, top } = container.getBoundingClientRect();
    const limit = innerHeight - top - roomBelow;
    this.pending++;
    container.inert = true;
    container.style.overflow = "hidden";
    this.growing = animate(
      container,
      [{ height: `${this.heightBefore}px` }, { height: `${Math.min(height, limit)}px` }],
      { ms: slideMs, easing: "cubic-bezier(0.4, 0, 0.6, 1)" },
    );
    void this.growing.done.then(() => setTimeout(() => this.settle(container), motionMs(settleMs)));
  }

  /** Once the last of several changes has ended. */
  private settle(container: HTMLElement): void {
    if (--this.pending > 0) return;
    container.inert = false;
    container.style.overflow = "";
    // What had the focus has gone with its screen.
    if (document.activeElement === document.body)
      container.querySelector<HTMLElement>(".MultiPanelModal__screen:not([data-leaving])")?.focus();
  }
}

/** Steps back, at last out of the dialog, from wherever the key comes. */
function useEscape(
  container: RefObject<HTMLElement | null>,
  controller: MultiPanelModalController,
  blockEscapeToClose: boolean,
): void {
  useEffect(() => {
    const isOurs = (event: KeyboardEvent) => {
      const isPlain = !event.altKey && !event.metaKey && !event.shiftKey && !event.ctrlKey;
      return event.key === "Escape" && isPlain && isInTopDialog(container.current!);
    };
    // Before the dialog's own frame, which leaves a key alone that is taken.
    const take = (event: KeyboardEvent) => {
      if (isOurs(event)) event.preventDefault();
    };
    // Last of all, so that a control inside may keep the key to itself.
    const stepBack = (event: KeyboardEvent) => {
      if (!isOurs(event)) return;
      if (nonreactive(() => controller.canZoomOut())) controller.zoomOut();
      else if (!blockEscapeToClose) Modal.hide();
    };
    window.addEventListener("keydown", take, { capture: true });
    window.addEventListener("keydown", stepBack);
    return () => {
      window.removeEventListener("keydown", take, { capture: true });
      window.removeEventListener("keydown", stepBack);
    };
  }, [container, controller, blockEscapeToClose]);
}
