/*
 * Draws a ring, with a dot inside it when checked, both in one color and measured from `size`.
 */
import type { ReactNode } from "react";

interface RadiolistRadioProps {
  checked?: boolean;
  size?: number;
  useCurrentColor?: boolean;
}

export function RadiolistRadio({
  checked = false,
  size = 20,
  useCurrentColor = false,
}: RadiolistRadioProps): ReactNode {
  const color = useCurrentColor ? "currentColor" : checked ? "var(--primary-500)" : "var(--gray-400)";
  // At size 20 the middle is 10: the ring, 2 wide around radius 9, just reaches the edge, and the
  // dot has radius 6.
  const middle = size / 2;
  return (
    <svg
      className="stateMark"
      viewBox={`0 0 ${size} ${size}`}
      width={size}
      height={size}
      style={{ display: "block" }}
      aria-hidden
    >
      <circle cx={middle} cy={middle} r={middle - 1} fill="none" strokeWidth={2} style={{ stroke: color }} />
      {checked && <circle cx={middle} cy={middle} r={middle - 4} style={{ fill: color }} />}
    </svg>
  );
}
