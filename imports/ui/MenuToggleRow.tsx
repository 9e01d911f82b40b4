/*
 * Lays out a labelled switch with optional help and a panel of details. The row keeps no state of
 * its own: the value comes from the caller, a change goes out through setValueFunc, and the caller
 * has to render the row again with the new value.
 */
import { useId } from "react";
import type { ReactNode } from "react";
import type { Message } from "../../platform/dialogs";
import { Collapse } from "../../platform/motion";
import { MessageText } from "../../platform/views";
import { HelpCircleTooltip } from "./HelpCircleTooltip";
import { ToggleSwitch } from "./ToggleSwitch";

interface MenuToggleRowProps {
  label: Message;
  help?: string;
  toggleOn: boolean | "indeterminate";
  setValueFunc(on: boolean): void;
  /** Details, shown while the switch is on. */
  children?: ReactNode;
}

/** A settings row with a switch, and details that open when it is on. */
export function MenuToggleRow({
  label,
  help,
  toggleOn,
  setValueFunc,
  children,
}: MenuToggleRowProps): ReactNode {
  // Ties the switch to its label, which is a plain span and would not name it otherwise.
  const id = useId();
  // "indeterminate" is a non-empty string, so the row gets the class "on", while the details open
  // for true alone.
  const state = `${toggleOn ? "on" : "off"} ${children ? "has-details" : "no-details"}`;
  return (
    <div className="menuToggleRow-frame">
      <div className={`menuToggleRow ${state}`}>
        <span id={id} className="menuToggleRow-label">
          <MessageText message={label} />
        </span>
        <HelpCircleTooltip text={help} placement="bottom" delay={300} />
        <ToggleSwitch
          drag="follows"
          checked={toggleOn === true}
          indeterminate={toggleOn === "indeterminate"}
          onChange={setValueFunc}
          aria-labelledby={id}
        />
      </div>
      {children && (
        <Collapse open={toggleOn === true}>
          <div className="menuToggleRow-details">{children}</div>
        </Collapse>
      )}
    </div>
  );
}
