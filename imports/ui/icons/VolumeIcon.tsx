import type { ReactNode } from "react";
import { bounded } from "../../lib/numbers";

interface VolumeIconProps {
  /** From 0 to 1. */
  volume?: number;
  color?: string;
  /** The height, as a length of the style sheet. */
  size?: string;
}

/** From which level a sound wave shows, and over how much more it becomes full. */
const waves = [
  { from: 0, over: 1 / 3, path: "M338 196q44 60 0 120" },
  { from: 0.25, over: 0.5, path: "M398 142q88 114 0 228" },
  { from: 0.6, over: 0.4, path: "M458 88q132 168 0 336" },
];

/** A loudspeaker whose sound waves follow the level; at nothing it is crossed out. */
export function VolumeIcon({ volume = 1, color = "inherit", size = "1.25em" }: VolumeIconProps): ReactNode {
  const isSilent = volume === 0;
  const line = { fill: "none", strokeWidth: 46, strokeLinecap: "round" } as const;
  return (
    <svg
      viewBox="0 0 576 512"
      style={{ display: "inline-block", width: `calc(1.125 * ${size})`, height: size, color }}
      aria-hidden
    >
      <path
        d="M44 176h84L262 66q18-14 18 10v360q0 24-18 10L128 336H44q-20 0-20-20V196q0-20 20-20Z"
        fill="currentColor"
        opacity={isSilent ? 0.7 : 1}
      />
      {isSilent ? (
        <path
          d="M363 216l80 80M443 216l-80 80"
          {...line}
          stroke="rgb(235,4,4)"
          transform="translate(403.2 256) scale(1.4) translate(-403.2 -256)"
        />
      ) : (
        waves.map(({ from, over, path }) => (
          <path
            key={path}
            d={path}
            {...line}
            stroke="currentColor"
            opacity={bounded((volume - from) / over, 0, 1)}
          />
        ))
      )}
    </svg>
  );
}
