import type { ReactNode } from "react";

interface IconProps {
  /** A symbol of the page's sprite. */
  id: string;
  size?: number;
  color?: string;
  /** Pixels above the line of the text. */
  verticalShift?: number;
  opacity?: number;
}

export function Icon({
  id,
  size = 16,
  color = "currentColor",
  verticalShift = 0,
  opacity = 1,
}: IconProps): ReactNode {
  return (
    <svg
      width={size}
      height={size}
      style={{ display: "inline-block", flex: "none", color, verticalAlign: `${verticalShift}px`, opacity }}
      aria-hidden
    >
      <use href={"#" + id} />
    </svg>
  );
}
