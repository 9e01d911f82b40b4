/**
 * Moves the focus into a dialog and lets Tab go round within it. The browser moves the focus
 * between the inner stops; only at the ends does the key handler step in. The returned function
 * must be called when the dialog goes.
 */
const focusable =
  "a[href], button:not(:disabled), input:not(:disabled), select:not(:disabled), textarea:not(:disabled), [tabindex]";

/** Keeps the keyboard within a dialog; the answer gives the focus back to where it was. */
export function keepFocusInside(dialog: HTMLElement): () => void {
  const before = document.activeElement;
  const target = dialog.querySelector<HTMLElement>("[data-autofocus]") ?? dialog;
  target.focus({ preventScroll: true });

  const turnRound = (event: KeyboardEvent) => {
    if (event.key !== "Tab") return;
    // Looked up at each press, since the contents may have changed.
    const stops = [...dialog.querySelectorAll<HTMLElement>(focusable)].filter(
      (element) => element.tabIndex >= 0 && element.getClientRects().length > 0,
    );
    const [first, last] = [stops[0], stops.at(-1)];
    const { activeElement } = document;
    const leaves = event.shiftKey
      ? activeElement === first || activeElement === dialog
      : activeElement === last;
    // Without any stop, Tab is still held back and the focus stays.
    if (!leaves && stops.length > 0) return;
    event.preventDefault();
    (event.shiftKey ? last : first)?.focus();
  };
  dialog.addEventListener("keydown", turnRound);
  return () => {
    dialog.removeEventListener("keydown", turnRound);
    const { activeElement } = document;
    // A focus that has already moved elsewhere outside the dialog is left there.
    const isFree = !activeElement || activeElement === document.body || dialog.contains(activeElement);
    if (isFree && before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
  };
}
