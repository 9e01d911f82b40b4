import type { ReactNode } from "react";

interface DisableableButtonProps {
  caption: string;
  /** Busy. */
  disabled?: boolean;
  /** False keeps the normal caption. */
  disabledCaption?: string | false;
  type?: "button" | "submit";
  classes?: string;
  /** Name of the usage event, without ".Click". */
  atcl?: string;
  onClick?(): void;
}

/** A button that says that it is busy. */
export function DisableableButton({
  caption,
  disabled = false,
  disabledCaption = "Please wait…",
  type = "button",
  classes = "",
  atcl,
  onClick,
}: DisableableButtonProps): ReactNode {
  return (
    <button
      type={disabled ? "button" : type}
      className={disabled ? classes.replace(/btn-(primary|secondary)/, "btn-disabled") : classes}
      disabled={disabled}
      data-atcl={atcl}
      onClick={onClick}
    >
      {disabled && disabledCaption !== false ? disabledCaption : caption}
    </button>
  );
}
