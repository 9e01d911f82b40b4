import { useLayoutEffect, useRef } from "react";
import type { ReactNode } from "react";
import { flush } from "../../platform/reactive";
import { useAction } from "../../platform/views";
import { switchDrags } from "./switchDrags";

interface ToggleSwitchProps {
  checked?: boolean;
  /** Neither on nor off; ends with the first choice. */
  indeterminate?: boolean;
  /**
   * What a drag does: "flips" changes the value whenever the middle is crossed, "follows" moves the handle
   * along and changes it on release, a third of the way from where it stood.
   */
  drag?: keyof typeof switchDrags;
  /** Captions on the track. */
  onLabel?: string;
  offLabel?: string;
  name?: string;
  "aria-label"?: string;
  "aria-labelledby"?: string;
  onChange?(checked: boolean): void;
}

/** An on/off switch that can be tapped or dragged. Every change is a "change" event of its checkbox. */
export function ToggleSwitch({
  checked = false,
  indeterminate = false,
  drag = "flips",
  onLabel,
  offLabel,
  onChange,
  ...attributes
}: ToggleSwitchProps): ReactNode {
  const input = useRef<HTMLInputElement>(null);
  const dragging = useAction(switchDrags[drag], undefined);
  useLayoutEffect(() => {
    input.current!.indeterminate = indeterminate;
  });
  return (
    <label className="ToggleSwitch" draggable={false} ref={dragging}>
      <input
        {...attributes}
        ref={input}
        type="checkbox"
        role="switch"
        checked={checked}
        onChange={({ currentTarget }) => {
          onChange?.(currentTarget.checked);
          // React is about to put back what it has drawn.
          flush();
        }}
        onClick={(event) => event.stopPropagation()}
      />
      <span className="ToggleSwitch__track">
        {offLabel && <span className="ToggleSwitch__off">{offLabel}</span>}
        {onLabel && <span className="ToggleSwitch__on">{onLabel}</span>}
        <span className="ToggleSwitch__handleContainer">
          <span className="ToggleSwitch__handle" />
        </span>
      </span>
    </label>
  );
}
