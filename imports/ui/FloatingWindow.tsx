/*
 * Draws a window that comes and goes with a reactive condition. An autorun turns shouldBeVisible
 * into a stage: open, then hiding while the window fades, then closed, when nothing is rendered.
 * An effect on the stage moves the focus in and back, and ends the hiding with a timer. Presses on
 * the title and the edges go to beginWindowDrag with the element itself, and a counter shared by
 * the windows puts the one last opened or pressed on top.
 */
import { useEffect, useRef, useState } from "react";
import type { PointerEvent, ReactNode } from "react";
import { device, viewport } from "../../platform/device";
import { fade, motionMs, Transition } from "../../platform/motion";
import { useAutorun, view } from "../../platform/views";
import { beginWindowDrag } from "./windowDrag";
import type { WindowEdge } from "./windowDrag";

interface FloatingWindowProps {
  /** Reactive. */
  shouldBeVisible(): boolean;
  /**
   * Has to make shouldBeVisible false: the window does not close itself, it only calls this from
   * the close button and the overlay.
   */
  closeClickHandler(): void;
  backClickHandler?(): void;
  searchClickHandler?(): void;
  title: string | (() => string);
  /** Added as "floatingWindow--" and the class. */
  class?: string;
  showBack?: boolean;
  showSearch?: boolean;
  /** An address to open in a new tab. */
  popoutUrl?: string;
  showOverlay?: boolean;
  horizontallyResizable?: boolean;
  fixedBottom?: boolean;
  editing?: boolean;
  /** A browser window this wide or narrower is filled. */
  moveableMinWidth?: string;
  /** The least height that stays in sight while it is moved. */
  minFromBottom?: number;
  stickToBottom?: boolean;
  /**
   * Milliseconds that the window stays rendered as "hiding" before it is removed.
   */
  fadeOutTime?: number;
  children: ReactNode;
}

const edges: readonly WindowEdge[] = ["blCorner", "brCorner", "right", "left"];

/**
 * Shared by all windows and only ever raised, so the number taken last is the highest.
 */
let topZIndex = 401;

/** The frame of the small windows that lie above the application without blocking it. */
export const FloatingWindow = view((props: FloatingWindowProps) => {
  const { shouldBeVisible, fadeOutTime = 250, moveableMinWidth = "580px" } = props;
  const [stage, setStage] = useState<"closed" | "open" | "hiding">("closed");
  const [zIndex, setZIndex] = useState(100);
  const element = useRef<HTMLElement>(null);
  /** Gets the focus back. */
  const opener = useRef<Element>(null);
  // A ref, so the autorun compares with the value it saw last, whichever render it was made in. It
  // starts as false, so a window that is hidden at first stays closed and does not pass through
  // "hiding".
  const wasVisible = useRef(false);
  const fullScreen = viewport.matches(`(max-width: ${moveableMinWidth})`);
  useAutorun(() => {
    const isVisible = shouldBeVisible();
    if (isVisible === wasVisible.current) return;
    wasVisible.current = isVisible;
    if (isVisible) setZIndex(++topZIndex);
    setStage(isVisible ? "open" : "hiding");
  });
  useEffect(() => {
    if (stage === "closed") return;
    // Noted before the timer below moves the focus into the window. On hiding, the focus goes back
    // only if it is still inside the window, so it is not pulled away from something chosen
    // elsewhere meanwhile.
    if (stage === "open") opener.current = document.activeElement;
    else if (element.current?.contains(document.activeElement) && opener.current instanceof HTMLElement)
      opener.current.focus({ preventScroll: true });
    const next = stage === "open" ? () => element.current?.focus() : () => setStage("closed");
    const timer = setTimeout(next, motionMs(stage === "open" ? 50 : fadeOutTime));
    // A window shown again during its fade must not be closed by the timer of that fade.
    return () => clearTimeout(timer);
  }, [stage, fadeOutTime]);
  useEffect(() => {
    // The style sheet places a window that fills the screen.
    if (fullScreen) for (const name of placed) element.current?.style.removeProperty(name);
  }, [fullScreen]);
  // Stands after the hooks, which have to run on every render, also while the window is closed.
  if (stage === "closed") return null;

  const title = typeof props.title === "function" ? props.title() : props.title;
  const hiding = stage === "hiding" && "hiding";
  const classes = [
    "floatingWindow",
    props.class && `floatingWindow--${props.class}`,
    fullScreen ? "full-screen" : "moveable",
    props.editing && "editing",
    hiding,
    props.fixedBottom && "fixed-bottom",
  ];
  // Without an edge the press came from the title. A window that fills the screen ignores both.
  const drag = (event: PointerEvent, edge?: WindowEdge) => {
    if (!fullScreen && element.current) beginWindowDrag(event.nativeEvent, element.current, edge, props);
  };
  return (
    <>
      {props.showOverlay && (
        <div
          className={`floatingWindow-overlay ${hiding || ""}`}
          style={{ zIndex }}
          onClick={props.closeClickHandler}
        />
      )}
      <section
        ref={element}
        className={classes.filter(Boolean).join(" ")}
        style={{ zIndex }}
        tabIndex={-1}
        aria-label={`${title} window`}
        onPointerDown={() => {
          // With windows at 402 and 403, a press on the lower one gives it 404. The one on top
          // keeps its number and is not rendered again.
          if (zIndex < topZIndex) setZIndex(++topZIndex);
        }}
      >
        <WindowHeader {...props} title={title} onPress={drag} />
        <div className="floatingWindow-content">{props.children}</div>
        {props.horizontallyResizable &&
          edges.map((edge) => (
            <div
              key={edge}
              className={`floatingWindow-resize ${edge}`}
              onPointerDown={(event) => drag(event, edge)}
            />
          ))}
      </section>
    </>
  );
});

/**
 * React sets only the z-index of the window, so a new render would leave these inline styles in
 * place; they have to be removed by hand.
 */
const placed = ["left", "top", "width", "height"];

type WindowHeaderProps = Pick<
  FloatingWindowProps,
  "closeClickHandler" | "backClickHandler" | "searchClickHandler" | "showBack" | "showSearch" | "popoutUrl"
> & {
  title: string;
  /**
   * Bound to the heading alone, so a press on the buttons beside it starts no drag.
   */
  onPress(event: PointerEvent): void;
};

/**
 * The window passes all its props on, so the rest object holds more than its type tells. It is
 * read by name and not spread onto an element, where the surplus would end up as attributes.
 */
function WindowHeader({
  title,
  showBack,
  showSearch,
  popoutUrl,
  onPress,
  ...handlers
}: WindowHeaderProps): ReactNode {
  return (
    <header className="floatingWindow-header">
      <Transition type={fade} options={{ duration: 350 }}>
        {showBack && (
          <button
            key="back"
            type="button"
            aria-label={`${title} window back`}
            data-atcl="FloatingWindow.BackButton"
            onClick={handlers.backClickHandler}
          >
            <i className="qmi qmi-arrow-left" aria-hidden />
          </button>
        )}
      </Transition>
      <h2 className="floatingWindow-title" onPointerDown={onPress}>
        {title}
      </h2>
      {popoutUrl && (
        <a
          href={popoutUrl}
          target={device().isPhoneApp ? "_system" : "_blank"}
          rel="noopener"
          title="Open in new tab"
          aria-label="Open in new tab"
          data-atcl="FloatingWindow.PopOutButton"
          data-albl={title}
        >
          <i className="qmi qmi-external-link" aria-hidden />
        </a>
      )}
      {showSearch && (
        <button
          type="button"
          aria-label={`${title} window search`}
          data-atcl="FloatingWindow.SearchButton"
          data-albl={title}
          onClick={handlers.searchClickHandler}
        >
          <i className="qmi qmi-search" aria-hidden />
        </button>
      )}
      <button
        type="button"
        aria-label={`Close ${title} window`}
        data-atcl="FloatingWindow.CloseButton"
        data-albl={title}
        onClick={handlers.closeClickHandler}
      >
        <i className="qmi qmi-close" aria-hidden />
      </button>
    </header>
  );
}
