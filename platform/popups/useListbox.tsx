/*
 * Gives the state, the keyboard handling and the ARIA attributes of a select-like control, which
 * the caller spreads on its own elements. Opening puts the active option on the chosen one; keys
 * and pointer then move it, and a choice closes the list and goes to the owner through `onChoose`.
 * Focus stays on the button, which names the active option by its id.
 */
import { useEffect, useId, useRef, useState } from "react";
import type { HTMLAttributes, KeyboardEvent, RefAttributes } from "react";

interface ListboxOptions {
  count: number;
  /** Index of the chosen option, -1 for none. */
  selected: number;
  disabled?: boolean;
  label?: string;
  onChoose(index: number): void;
}

type Props = HTMLAttributes<HTMLElement>;
type ButtonProps = Props & RefAttributes<HTMLButtonElement> & { disabled?: boolean };

/** Button, list and options with the usual keys. The owner keeps the choice. */
export function useListbox({ count, selected, disabled, label, onChoose }: ListboxOptions) {
  const id = useId();
  const [expanded, setExpanded] = useState(false);
  const [active, setActive] = useState(-1);
  const host = useRef<HTMLButtonElement>(null);
  const optionId = (index: number) => `${id}-${index}`;

  useEffect(() => {
    if (!expanded) return;
    const close = ({ target }: Event) => {
      // The button's parent marks the inside. The list has to be drawn within it, or a press on an
      // option would close the list before its click arrives.
      if (target instanceof Node && !host.current?.parentElement?.contains(target)) setExpanded(false);
    };
    document.addEventListener("pointerdown", close);
    return () => document.removeEventListener("pointerdown", close);
  }, [expanded]);
  useEffect(() => {
    if (expanded) document.getElementById(optionId(active))?.scrollIntoView?.({ block: "nearest" });
  }, [expanded, active]);

  const open = () => {
    // With nothing chosen, -1 becomes 0 and the first option is active.
    setActive(Math.max(0, selected));
    setExpanded(true);
  };
  const choose = (index: number) => {
    setExpanded(false);
    // A negative index, such as End gives with a count of 0, closes the list without a choice.
    if (index >= 0) onChoose(index);
  };
  // The ends hold and don't wrap: of 5 options, ArrowDown from index 4 stays at 4.
  const moves: Record<string, (from: number) => number> = {
    ArrowDown: (from) => Math.min(count - 1, from + 1),
    ArrowUp: (from) => Math.max(0, from - 1),
    Home: () => 0,
    PageUp: () => 0,
    End: () => count - 1,
    PageDown: () => count - 1,
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const isChoice = event.key === "Enter" || event.key === " ";
    const move = moves[event.key];
    if (!expanded && (isChoice || event.key === "ArrowDown" || event.key === "ArrowUp")) open();
    else if (expanded && isChoice) choose(active);
    else if (expanded && move) setActive(move(active));
    else {
      // Stopped only while the list is open, so that the same Escape doesn't also close a popup
      // around it.
      if (expanded && event.key === "Escape") event.stopPropagation();
      if (event.key === "Escape" || event.key === "Tab") setExpanded(false);
      // Skips preventDefault, so Tab still moves the focus and other keys keep their effect.
      return;
    }
    // Keeps Enter from also clicking the button, which would toggle the list again, and the arrows
    // from scrolling the page.
    event.preventDefault();
  };

  const button: ButtonProps = {
    ref: host,
    role: "combobox",
    disabled,
    "aria-label": label,
    "aria-haspopup": "listbox",
    "aria-expanded": expanded,
    "aria-controls": expanded ? id : undefined,
    "aria-activedescendant": expanded && active >= 0 ? optionId(active) : undefined,
    onClick: () => (expanded ? setExpanded(false) : open()),
    onKeyDown,
  };
  const list: Props = { id, role: "listbox", "aria-label": label };
  const option = (index: number): Props => ({
    id: optionId(index),
    role: "option",
    "aria-selected": index === selected,
    onPointerMove: () => setActive(index),
    onClick: () => choose(index),
  });
  return { expanded, active, button, list, option };
}
