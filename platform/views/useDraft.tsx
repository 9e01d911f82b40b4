import { useRef, useState } from "react";
import type { ChangeEvent, FocusEvent } from "react";
import { flush } from "../reactive";

/**
 * A text field's own text while it has the focus. Only what was changed is committed, when the focus goes
 * or `commit` is called.
 */
export function useDraft(value: string, commit: (text: string) => void) {
  const [draft, setDraft] = useState<string | null>(null);
  const changed = useRef(false);
  const finish = () => {
    const text = draft;
    const isChanged = changed.current;
    changed.current = false;
    if (text !== null && isChanged) commit(text);
  };
  return {
    /** For the field. */
    field: {
      value: draft ?? value,
      onFocus: (_event: FocusEvent) => setDraft(value),
      onChange: ({ currentTarget }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => {
        changed.current = true;
        setDraft(currentTarget.value);
      },
      onBlur: (_event: FocusEvent) => {
        finish();
        setDraft(null);
        // Otherwise the old value could show for a moment.
        flush();
      },
    },
    isEditing: draft !== null,
    commit: finish,
    /** Forgets what was typed. */
    reset() {
      changed.current = false;
      setDraft(value);
    },
  };
}
