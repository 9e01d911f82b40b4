/*
 * Lets a number of up to three digits be typed and passes it to the owner as text. `useDraft`
 * holds the text during an entry; outside one the box shows the owner's value with its unit. Keys
 * are filtered before the draft sees them.
 */
import type { KeyboardEvent, ReactNode } from "react";
import { useDraft } from "../../../platform/views";
import { inflectedUnit, pluralUnit } from "./unitWords";

interface ScalarInputProps {
  value: number | null | undefined;
  unit: string;
  ariaLabel: string;
  setValueFunc(text: string): void;
  /** The text counts when the entry ends, not at every key. */
  delay?: boolean;
}

const mostDigits = 3;

/** A plain box for a number of up to three digits. */
export function ScalarInput({ value, unit, ariaLabel, setValueFunc, delay }: ScalarInputProps): ReactNode {
  const isNone = value === null || value === undefined;
  const draft = useDraft(String(value ?? ""), setValueFunc);
  // Drawn while nobody types: "1 bar", "4 bars", or dots without a value, when the box is also
  // disabled.
  const shown = isNone ? "· · ·" : `${value} ${inflectedUnit(unit, value)}`;
  return (
    <div className="scalarInput js-showTextInput">
      <input
        {...draft.field}
        className="scalarInput-textBox js-textInput form-control"
        type="tel"
        pattern="\d+"
        aria-label={ariaLabel}
        disabled={isNone}
        value={draft.isEditing ? draft.field.value : shown}
        onChange={(event) => {
          // Cleaned in place before the draft reads it: "12a34" becomes "123". An emptied box
          // passes nothing here.
          const { currentTarget } = event;
          currentTarget.value = currentTarget.value.replace(/\D/g, "").slice(0, mostDigits);
          draft.field.onChange(event);
          if (!delay && currentTarget.value) setValueFunc(currentTarget.value);
        }}
        onKeyUp={({ key, currentTarget }: KeyboardEvent<HTMLInputElement>) => {
          if (key === "Enter" || key === "Escape") currentTarget.blur();
        }}
      />
      {draft.isEditing && <span>{pluralUnit(unit)}</span>}
    </div>
  );
}
