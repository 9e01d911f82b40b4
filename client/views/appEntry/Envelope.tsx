/*
 * Draws an envelope in outline that takes the color of the surrounding text and is hidden from
 * screen readers.
 */
import type { ReactNode } from "react";

export function Envelope(): ReactNode {
  return (
    <svg className="envelope" viewBox="0 0 188 115" width="187.5" height="115" aria-hidden>
      <g fill="none" stroke="currentColor" strokeWidth="3" strokeLinejoin="round" strokeLinecap="round">
        <rect x="2" y="2" width="184" height="111" rx="8" />
        <path d="M5 6l89 62 89-62M5 109l62-56M183 109l-62-56" />
      </g>
    </svg>
  );
}
