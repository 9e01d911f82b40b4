import { bounded } from "../lib/numbers";

interface SwitchDrag {
  /** How far the pointer has brought the handle: 0 is off, 1 is on. */
  move(fraction: number): void;
  /** True when the click that follows must not turn the switch round once more. */
  end(): boolean;
}

interface SwitchParts {
  input: HTMLInputElement;
  travel: HTMLElement;
  handle: HTMLElement;
}

/** Sets the checkbox by a click of its own, so that whoever listens hears an ordinary change. */
function setChecked(input: HTMLInputElement, checked: boolean): boolean {
  if (input.checked === checked && !input.indeterminate) return false;
  // A click turns it round.
  input.checked = !checked;
  input.click();
  return true;
}

function flips({ input }: SwitchParts): SwitchDrag {
  let hasFlipped = false;
  return {
    move(fraction) {
      const isUndecided = input.indeterminate && fraction > 0.4 && fraction < 0.6;
      if (!isUndecided && setChecked(input, fraction > 0.5)) hasFlipped = true;
    },
    end: () => hasFlipped,
  };
}

function follows({ input, travel, handle }: SwitchParts): SwitchDrag {
  const threshold = input.checked ? 2 / 3 : 1 / 3;
  let reached = input.checked ? 1 : 0;
  const track = travel.parentElement!;
  return {
    move(fraction) {
      reached = fraction;
      handle.style.transition = "none";
      handle.style.left = `${100 * fraction}%`;
      track.style.background = `color-mix(in hsl, var(--switch-on) ${100 * fraction}%, var(--switch-off))`;
    },
    end() {
      handle.removeAttribute("style");
      track.removeAttribute("style");
      setChecked(input, reached > threshold);
      return true;
    },
  };
}

/** Pixels that a hand moves while it only means to press. */
const trembling = 4;

const draggable = (begin: (parts: SwitchParts) => SwitchDrag) => (host: HTMLLabelElement) => {
  const parts: SwitchParts = {
    input: host.querySelector("input")!,
    travel: host.querySelector<HTMLElement>(".ToggleSwitch__handleContainer")!,
    handle: host.querySelector<HTMLElement>(".ToggleSwitch__handle")!,
  };
  const ending = new AbortController();
  const { signal } = ending;
  let pressed: { pointer: number; x: number; grab: number; left: number; width: number } | null = null;
  let drag: SwitchDrag | null = null;
  let wentFar = false;
  let justDragged = false;

  host.addEventListener(
    "pointerdown",
    (event) => {
      if (event.buttons !== 1 || parts.input.disabled) return;
      const { left, width } = parts.travel.getBoundingClientRect();
      const { input } = parts;
      const anchor = left + width * (input.indeterminate ? 0.5 : input.checked ? 1 : 0);
      pressed = { pointer: event.pointerId, x: event.clientX, grab: event.clientX - anchor, left, width };
      wentFar = justDragged = false;
      host.setPointerCapture?.(event.pointerId);
    },
    { signal },
  );
  host.addEventListener(
    "pointermove",
    (event) => {
      if (event.pointerId !== pressed?.pointer) return;
      if (event.buttons !== 1) return end();
      if (!drag && event.clientX === pressed.x) return;
      drag ??= begin(parts);
      wentFar ||= Math.abs(event.clientX - pressed.x) > trembling;
      drag.move(bounded((event.clientX - pressed.grab - pressed.left) / pressed.width, 0, 1));
    },
    { signal },
  );
  const end = () => {
    const ended = drag;
    pressed = drag = null;
    if (!ended) return;
    justDragged = ended.end() || wentFar;
    setTimeout(() => (justDragged = false), 50);
  };
  host.addEventListener("pointerup", end, { signal });
  host.addEventListener("pointercancel", end, { signal });
  host.addEventListener(
    "click",
    (event) => {
      // Only the browser's own; those of `setChecked` are meant.
      if (!justDragged || !event.isTrusted) return;
      event.preventDefault();
      // React takes the click for a change, also when it was prevented.
      event.stopPropagation();
    },
    { signal },
  );
  return { destroy: () => ending.abort() };
};

export const switchDrags = { flips: draggable(flips), follows: draggable(follows) };
