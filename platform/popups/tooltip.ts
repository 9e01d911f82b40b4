/*
 * Shows a small described box beside an element and takes it away again, by pointer, focus and
 * keys or by the caller alone. Events from the host are matched to a served element, pass through
 * one shared timer where a delay applies, and end in showing or hiding. Showing draws the box and
 * keeps the function that undoes it, so each tooltip has at most one box open.
 */
import { MarkupText } from "../dialogs/markup";
import type { Message } from "../dialogs/markup";
import { animate, motionMs } from "../motion";
import { sanitize } from "../views/sanitize";
import { keepPlaced } from "./place";
import type { Placement } from "./place";

export interface TooltipOptions {
  /** A text or our own markup, or a function that is asked at each showing; an empty text shows nothing. */
  content: Message | ((element: Element) => Message);
  placement?: Placement;
  /** Milliseconds before it shows and before it goes. */
  delay?: readonly [show: number, hide: number];
  /** Only `show` and `hide`. */
  trigger?: "manual";
  /** Serves the elements inside that match, in place of the element itself. */
  within?: string;
}

export interface Tooltip {
  show(element?: Element): void;
  hide(): void;
  enable(): void;
  disable(): void;
  destroy(): void;
}

const fadeMs = 150;
let lastId = 0;

/** A short explanation on hover and keyboard focus, not on touch. A click leaves it. */
export function tooltip(host: Element, options: TooltipOptions): Tooltip {
  const { content, placement = "bottom", delay = [300, 50], trigger, within } = options;
  const listening = new AbortController();
  let enabled = true;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let open: { element: Element; close(): void } | null = null;

  // Also drops a show that is still waiting, so leaving before the delay is over draws nothing.
  const hide = () => {
    clearTimeout(timer);
    open?.close();
    open = null;
  };
  const show = (element: Element = host) => {
    if (!enabled || open?.element === element) return;
    // The old box goes before the text is asked for, so an empty text for the new element leaves
    // nothing shown.
    hide();
    const text = typeof content === "function" ? content(element) : content;
    if (text) open = { element, close: draw(element, text, placement) };
  };
  // One timer serves both directions and the last wish wins. Coming back within the default 50 ms
  // drops the pending hide, and the show that follows finds its element already open and returns.
  const later = (fn: () => void, ms: number) => {
    clearTimeout(timer);
    timer = setTimeout(fn, motionMs(ms));
  };
  const served = (event: Event): Element | null => {
    if (!(event.target instanceof Element)) return null;
    return within ? event.target.closest(within) : host;
  };

  if (trigger !== "manual") {
    const listen = (name: string, handler: (event: Event) => void) =>
      host.addEventListener(name, handler, { signal: listening.signal });
    listen("pointerover", (event) => {
      const element = served(event);
      if (element && (event as PointerEvent).pointerType !== "touch") later(() => show(element), delay[0]);
      // The row it belonged to may have been taken away under the pointer.
      else if (open && !element) later(hide, delay[1]);
    });
    listen("pointerout", (event) => {
      const { relatedTarget } = event as PointerEvent;
      const element = served(event);
      // pointerout bubbles up from children too. Moving between two children of the same element
      // is no leaving.
      if (!(relatedTarget instanceof Node && element?.contains(relatedTarget))) later(hide, delay[1]);
    });
    listen("focusin", (event) => {
      const element = served(event);
      // Leaves out focus that a mouse click gives to a button. For the keyboard there is no delay.
      if (element && (event.target as Element).matches(":focus-visible")) show(element);
    });
    listen("focusout", hide);
    listen("keydown", (event) => {
      if ((event as KeyboardEvent).key === "Escape") hide();
    });
  }
  return {
    show,
    hide,
    enable: () => void (enabled = true),
    disable() {
      enabled = false;
      hide();
    },
    destroy() {
      listening.abort();
      hide();
    },
  };
}

function draw(element: Element, text: Message, placement: Placement): () => void {
  const box = document.createElement("div");
  box.className = "popup-box tooltip";
  box.role = "tooltip";
  box.id = `tooltip-${++lastId}`;
  box.dataset.theme = "dark";
  const arrow = document.createElement("i");
  arrow.className = "popup-arrow";
  // Only a MarkupText is read as HTML, after sanitize. A plain string such as "a < b" shows as it
  // is written.
  if (text instanceof MarkupText) box.innerHTML = sanitize(text.html);
  else box.textContent = text;
  box.append(arrow);
  (element.closest(".modal") ?? document.body).append(box);
  // Kept to be put back on closing. Null means there was no attribute, so it is removed then, not
  // left empty.
  const described = element.getAttribute("aria-describedby");
  element.setAttribute("aria-describedby", box.id);
  const stopPlacing = keepPlaced(element, box, { placement, distance: 8 });
  animate(box, [{ opacity: 0 }, {}], { ms: fadeMs });
  return () => {
    stopPlacing();
    if (described === null) element.removeAttribute("aria-describedby");
    else element.setAttribute("aria-describedby", described);
    // The description is restored at once, but the box stays in the document until its fading has
    // ended.
    void animate(box, [{}, { opacity: 0 }], { ms: fadeMs, hold: true }).done.then(() => box.remove());
  };
}
