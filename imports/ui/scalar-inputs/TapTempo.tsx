import type { ReactNode } from "react";

/** What the pop-up below a tempo's field holds. */
export function TapTempo({ taps, onTap }: { taps: number; onTap(): void }): ReactNode {
  const pulse = taps > 0 ? ` pulse${(taps % 2) + 1}` : "";
  return (
    // The field keeps the focus.
    <div
      className="tapTempo"
      role="group"
      aria-label="Tap tempo"
      onMouseDown={(event) => event.preventDefault()}
    >
      <span>Type in a tempo</span>
      <small>OR</small>
      <button type="button" className={`btn btn-primary${pulse}`} tabIndex={-1} onPointerDown={onTap}>
        Tap Tempo
      </button>
      <small>(spacebar)</small>
    </div>
  );
}
