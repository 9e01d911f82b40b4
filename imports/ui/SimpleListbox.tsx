/*
 * Renders a button and, while it is expanded, the list of options, both with props that come from
 * useListbox. The listbox works with indexes, so the value is turned into an index on the way in,
 * and the chosen index into a value on the way out. The choice itself stays with the caller, who
 * passes it back as the value.
 */
import type { ReactNode } from "react";
import { fade, Transition } from "../../platform/motion";
import { useListbox } from "../../platform/popups";
import { Icon } from "./icons/Icon";

export interface ListboxOption<Value> {
  value: Value;
  name: string;
  /** Stands on the button in place of the name. */
  caption?: string;
  description?: string;
}

interface SimpleListboxProps<Value> {
  options: readonly ListboxOption<Value>[];
  value?: Value;
  /** On the button while nothing is chosen. */
  labelFallback?: string;
  ariaLabel?: string;
  disabled?: boolean;
  fontWeight?: string;
  fontSize?: string;
  onChange?(value: Value): void;
}

/**
 * "base" and unknown names are not listed and come out as 1rem.
 */
const fontSizes: Record<string, string> = { sm: "0.875rem", lg: "1.125rem", xl: "1.25rem" };

/** A button that shows the choice and opens the list of options. */
export function SimpleListbox<Value>({
  options,
  value,
  labelFallback = "-",
  ariaLabel,
  disabled = false,
  fontWeight = "normal",
  fontSize = "base",
  onChange,
}: SimpleListboxProps<Value>): ReactNode {
  // Compared with ===, so an object has to be the very one in the options, and of equal values the
  // first wins. Without a match this is -1: no option gets the check mark, and the button shows
  // labelFallback, because there is no option at that index.
  const selected = options.findIndex((option) => option.value === value);
  const listbox = useListbox({
    count: options.length,
    selected,
    disabled,
    label: ariaLabel,
    onChoose: (index) => onChange?.(options[index]!.value),
  });
  const chosen = options[selected];
  return (
    <div className="SimpleListbox" style={{ fontSize: fontSizes[fontSize] ?? "1rem" }}>
      <button
        type="button"
        {...listbox.button}
        className="SimpleListbox__button"
        style={{ fontWeight: fontWeight === "semibold" ? 500 : fontWeight }}
      >
        <span>{chosen ? (chosen.caption ?? chosen.name) : labelFallback}</span>
        <Icon id="up-down-chevrons-icon" />
      </button>
      <Transition type={fade} options={{ duration: 100 }}>
        {listbox.expanded && (
          <div {...listbox.list} className="SimpleListbox__list">
            {options.map(({ name, description }, index) => (
              <div
                key={index}
                {...listbox.option(index)}
                className={`SimpleListbox__option${index === listbox.active ? " active" : ""}`}
              >
                <div>
                  {description ? <b>{name}</b> : name}
                  {description && <p>{description}</p>}
                </div>
                {index === selected && <Icon id="check-icon" />}
              </div>
            ))}
          </div>
        )}
      </Transition>
    </div>
  );
}
