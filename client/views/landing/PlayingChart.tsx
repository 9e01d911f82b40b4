import type { ReactNode } from "react";

const chords = ["G", "G", "C", "G", "G", "Em", "D", "D", "G", "G7", "C", "G", "G", "D", "G", "G"];

/** A chart as the band plays it: the playing bar wanders. Told to nobody who can't see it. */
export function PlayingChart(): ReactNode {
  return (
    <div className="playingChart" aria-hidden>
      {chords.map((chord, index) => (
        <span key={index} style={{ animationDelay: `${index * 0.6}s` }}>
          {chord}
        </span>
      ))}
    </div>
  );
}
