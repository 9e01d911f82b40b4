/*
 * Draws a group of radio buttons as tabs. The highlight is rendered only inside the selected tab,
 * so a new choice mounts a new one at its destination, and a layout effect then animates it from
 * the place of the former tab. A click only reports the value through onSelect; the selection
 * belongs to the caller.
 */
import { useId, useLayoutEffect, useRef } from "react";
import type { ReactNode } from "react";
import { animateFrom } from "../../platform/motion";
import type { Animating } from "../../platform/motion";
import { flush } from "../../platform/reactive";

export interface TextTab<Value extends string | number> {
  caption: string;
  value: Value;
}

interface SmallTextTabsProps<Value extends string | number> {
  options: readonly TextTab<Value>[];
  selectedValue?: NoInfer<Value>;
  /** Without the tinted strip behind the tabs. */
  noBackground?: boolean;
  juicyShadows?: boolean;
  "aria-label"?: string;
  /** Draws a tab's label in place of its caption. */
  label?(option: TextTab<Value>, selected: boolean): ReactNode;
  onSelect?(value: NoInfer<Value>): void;
}

const travelMs = 400;
const quinticOut = "cubic-bezier(0.22, 1, 0.36, 1)";

/** A strip of small tabs; a highlight travels to the chosen one. */
export function SmallTextTabs<Value extends string | number>({
  options,
  selectedValue,
  noBackground,
  juicyShadows,
  "aria-label": ariaLabel,
  label = ({ caption }) => caption,
  onSelect,
}: SmallTextTabsProps<Value>): ReactNode {
  // Also names the radio group, so that two strips on a page do not uncheck each other.
  const id = useId();
  const strip = useRef<HTMLDivElement>(null);
  // The tab selected when the effect last ran. At -1 there is no former tab, so the first
  // highlight appears without travelling.
  const before = useRef(-1);
  const moving = useRef<Animating>(undefined);
  const selected = options.findIndex(({ value }) => value === selectedValue);
  // Runs before the browser paints, so the highlight is not seen at its destination first. Each
  // option draws one child of the strip, so indexes match: from tab 0 to tab 2, it starts from the
  // rectangle of child 0.
  useLayoutEffect(() => {
    const cells = strip.current!.children;
    const former = cells[before.current];
    before.current = selected;
    const highlight = cells[selected]?.querySelector(".checkedShadow");
    if (!highlight || !former || former === cells[selected]) return;
    // A quick second choice ends the travel that is still running.
    moving.current?.stop();
    moving.current = animateFrom(highlight, former.getBoundingClientRect(), {
      ms: travelMs,
      easing: quinticOut,
    });
  }, [selected]);
  const look = noBackground ? " noBackground" : juicyShadows ? " juicyShadows" : "";
  return (
    <div className={`SmallTextTabs${look}`} role="radiogroup" aria-label={ariaLabel} ref={strip}>
      {options.map((option, index) => (
        <div key={option.value} className="SmallTextTabs__tab">
          {index === selected && <span className="checkedShadow" />}
          <input
            type="radio"
            id={`${id}_${option.value}`}
            name={id}
            checked={index === selected}
            onChange={() => {
              onSelect?.(option.value);
              // React is about to put back what it has drawn.
              flush();
            }}
          />
          <label htmlFor={`${id}_${option.value}`}>{label(option, index === selected)}</label>
        </div>
      ))}
    </div>
  );
}
