/*
 * Draws a tick on a box that can be anything from square to round, sized by its caller and hidden
 * from screen readers, so the control around it must say whether it is checked.
 */
import type { ReactNode } from "react";

interface ChecklistCheckProps {
  checked?: boolean;
  size?: number;
  useCurrentColor?: boolean;
  /** From 0, a square, to 1, a circle. */
  rounding?: number;
}

const colors = {
  checked: { fill: "hsl(206, 80%, 50%)", stroke: "hsl(206, 80%, 50%)" },
  unchecked: { fill: "hsl(206, 50%, 100%)", stroke: "hsl(206, 20%, 70%)" },
  current: { fill: "currentColor", stroke: "currentColor" },
};

export function ChecklistCheck({
  checked = false,
  size = 24,
  useCurrentColor = false,
  rounding = 1,
}: ChecklistCheckProps): ReactNode {
  // The current color wins over `checked`: both states then look the same, a filled box with its
  // white tick.
  const state = useCurrentColor ? "current" : checked ? "checked" : "unchecked";
  return (
    <svg className="stateMark" viewBox="0 0 24 24" width={size} height={size} aria-hidden>
      <rect x={1} y={1} width={22} height={22} rx={12 * rounding} strokeWidth={1} style={colors[state]} />
      {/* On the white of an unchecked box it can't be seen. */}
      <path
        d="M7 13l3 3 7-7"
        fill="none"
        stroke="white"
        strokeWidth={3}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </svg>
  );
}
