import { createContext, useContext, useEffect, useId, useLayoutEffect, useRef, useState } from "react";
import type { HTMLAttributes, KeyboardEvent, ReactElement, ReactNode } from "react";
import { cloneElement } from "react";
import { animate, motionMs } from "../motion";
import { flush, ReactiveValue } from "../reactive";
import { isOwnEvent, view } from "../views";
import { isTopPopup, noteOpenPopup } from "./openPopups";
import { keepPlaced } from "./place";
import type { Placement } from "./place";

const showMs = 300;
const hideMs = 150;

interface DropdownHooks {
  onTrigger?(): void;
  /** False refuses. */
  onShow?(): boolean | void;
  onHide?(): boolean | void;
  onMount?(): void;
  onShown?(): void;
  onHidden?(): void;
}

interface DropdownProps extends DropdownHooks, Omit<HTMLAttributes<HTMLDivElement>, "id"> {
  /** Names it for the style sheet and for tests. */
  id?: string;
  /** The button that opens it. */
  trigger: ReactElement<HTMLAttributes<HTMLElement>>;
  placement?: Placement;
  /** Role and name of the contents, such as "menu" and "Key chooser". */
  role?: string;
  label?: string;
  /** Keys that open it from the trigger, and travel no further. */
  keysThatShow?: readonly string[];
  children: ReactNode;
}

type Phase = "closed" | "open" | "hiding";

/** One dropdown: what its contents and handlers get hold of. */
class DropdownState {
  readonly phase = new ReactiveValue<Phase>("closed");
  hooks: DropdownHooks = {};
  private forget: (() => void) | null = null;
  private current: Phase = "closed";

  open(): boolean {
    return this.phase.get() === "open";
  }

  show(): void {
    if (this.current === "open") return;
    this.hooks.onTrigger?.();
    if (this.hooks.onShow?.() === false) return;
    this.forget ??= noteOpenPopup(this);
    this.set("open");
  }

  readonly close = (): void => {
    if (this.current !== "open" || this.hooks.onHide?.() === false) return;
    this.end();
    this.set("hiding");
  };

  hidden(): void {
    if (this.current !== "hiding") return;
    this.set("closed");
    this.hooks.onHidden?.();
  }

  /** Also when the component goes while it is open. */
  end(): void {
    this.forget?.();
    this.forget = null;
  }

  private set(phase: Phase): void {
    this.current = phase;
    this.phase.set(phase);
  }
}

const Around = createContext<DropdownState | null>(null);
const byElement = new WeakMap<Element, DropdownState>();

/** The dropdown around the component; `open()` is reactive. */
export function useDropdown(): Pick<DropdownState, "open" | "close"> {
  const state = useContext(Around);
  if (!state) throw new Error("There is no dropdown around this component");
  return state;
}

/** Closes the dropdown that holds the element; without one nothing happens. */
export function closeNearestDropdown(element: Element): void {
  const host = element.closest("[data-dropdown-id]");
  if (host) byElement.get(host)?.close();
}

/** A box that a button opens beside itself. Its contents exist from the opening until hiding has ended. */
export const Dropdown = view(function Dropdown({
  id,
  trigger,
  placement = "bottom",
  role = "menu",
  label,
  keysThatShow = [],
  children,
  onTrigger,
  onShow,
  onHide,
  onMount,
  onShown,
  onHidden,
  ...attributes
}: DropdownProps) {
  const ownId = useId();
  const [state] = useState(() => new DropdownState());
  const phase = state.phase.get();
  const wrapper = useRef<HTMLDivElement>(null);
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    state.hooks = { onTrigger, onShow, onHide, onMount, onShown, onHidden };
  });
  useLayoutEffect(() => {
    const element = wrapper.current!;
    byElement.set(element, state);
    return () => state.end();
  }, [state]);

  const change = (act: () => void) => {
    act();
    // Drawn at once, so that the contents are complete when the box is measured.
    flush();
  };
  useLayoutEffect(() => {
    if (phase === "closed") return;
    const element = box.current!;
    const anchor = wrapper.current!.firstElementChild!;
    if (phase === "hiding") {
      // What had the focus inside is about to go.
      if (element.contains(document.activeElement)) (anchor as HTMLElement).focus({ preventScroll: true });
      const leaving = animate(element, hiddenStyle.toReversed(), { ms: hideMs, hold: true });
      const timer = setTimeout(() => change(() => state.hidden()), motionMs(hideMs));
      return () => {
        clearTimeout(timer);
        leaving.stop();
      };
    }
    state.hooks.onMount?.();
    const stopPlacing = keepPlaced(anchor, element, { placement });
    const entering = animate(element, hiddenStyle, { ms: showMs, easing: "cubic-bezier(0.2, 0.9, 0.3, 1)" });
    const timer = setTimeout(() => state.hooks.onShown?.(), motionMs(showMs));
    return () => {
      clearTimeout(timer);
      stopPlacing();
      entering.stop();
    };
  }, [phase]);
  useEffect(() => {
    if (phase !== "open") return;
    const close = () => change(state.close);
    // The way of the click, since its target may have been taken out by its own handler.
    const onPress = (event: Event) => {
      if (!event.composedPath().includes(wrapper.current!)) close();
    };
    // Not stopped: a settings window behind steps back as well.
    const onKey = (event: globalThis.KeyboardEvent) => {
      if (event.key !== "Escape" || !isTopPopup(state)) return;
      close();
      wrapper.current?.querySelector<HTMLElement>("button, a, [tabindex]")?.focus();
    };
    document.addEventListener("click", onPress);
    document.addEventListener("keydown", onKey);
    return () => {
      document.removeEventListener("click", onPress);
      document.removeEventListener("keydown", onKey);
    };
  }, [phase]);

  const toggle = () => change(() => (phase === "open" ? state.close() : state.show()));
  const button = cloneElement(trigger, {
    "aria-haspopup": "true",
    "aria-expanded": phase === "open",
    onClick: (event) => {
      trigger.props.onClick?.(event);
      if (!event.defaultPrevented) toggle();
    },
    onKeyDown: (event: KeyboardEvent<HTMLElement>) => {
      trigger.props.onKeyDown?.(event);
      if (!keysThatShow.includes(event.key)) return;
      event.preventDefault();
      event.stopPropagation();
      change(() => state.show());
    },
  });
  return (
    <Around value={state}>
      <div {...attributes} ref={wrapper} data-dropdown-id={id ?? ownId}>
        {button}
        {phase !== "closed" && (
          <div
            ref={box}
            className="popup-box"
            data-theme="light"
            // A second click on an item would act twice.
            inert={phase === "hiding"}
            onClick={(event) => {
              const closes = isOwnEvent(event) && (event.target as Element).closest(".dropdown-close");
              if (closes) change(state.close);
            }}
          >
            <div className="dropdown-popup" role={role} aria-label={label}>
              {children}
            </div>
            <i className="popup-arrow" aria-hidden />
          </div>
        )}
      </div>
    </Around>
  );
});

const hiddenStyle: Keyframe[] = [
  { opacity: 0, transform: "scale(0.8)" },
  { opacity: 1, transform: "none" },
];

interface PopupDropdownProps extends DropdownHooks {
  button: ReactElement<HTMLAttributes<HTMLElement>>;
  menu: ReactNode;
  placement?: Placement;
  label?: string;
}

/** A button with a menu; Space and Enter open it too. */
export function PopupDropdown({ button, menu, ...options }: PopupDropdownProps): ReactNode {
  return (
    <Dropdown {...options} trigger={button} role="menu" keysThatShow={[" ", "Enter"]}>
      {menu}
    </Dropdown>
  );
}
