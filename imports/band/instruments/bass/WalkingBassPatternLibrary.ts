/*
 * Prepares the walking lines once at load, working out their range, end degrees and biggest jump,
 * and files them by length and starting degree. A lookup takes one such group and filters it by
 * range and by the first chord. The chord that the line leads to is not tested here:
 * nextChordMustContain is left to the caller.
 */
import type { LinearizedCell } from "../../../chart/LinearizedCell";
import { chordTypeDefinitions } from "../../../music/chordTypeDefinitions";
import { rawWalkingBassPatternDefinitions } from "./rawWalkingBassPatternDefinitions";

export interface WalkingBassPattern {
  /** Notes that the line plays; the interval after them is its target. */
  runLength: number;
  /**
   * Semitones from the root of the line's first chord, negative below it.
   */
  intervals: readonly number[];
  /** A negative interval must be absent from the chord. */
  chordMustContain: readonly number[];
  nextChordMustContain: readonly number[];
  highestInterval: number;
  lowestInterval: number;
  startingRelativeChroma: number;
  endingRelativeChroma: number;
  biggestJump: number;
}

/**
 * Adding 12 before the remainder keeps a degree within 0 to 11 for intervals down to -12: -5
 * becomes 7. The biggest jump includes the step to the target: 0, 4, 7, 12 gives 5.
 */
const patterns: readonly WalkingBassPattern[] = rawWalkingBassPatternDefinitions.map(
  ([intervals, chordMustContain = [], nextChordMustContain = []]) => ({
    runLength: intervals.length - 1,
    intervals,
    chordMustContain,
    nextChordMustContain,
    highestInterval: Math.max(...intervals),
    lowestInterval: Math.min(...intervals),
    startingRelativeChroma: (intervals[0]! + 12) % 12,
    endingRelativeChroma: (intervals.at(-1)! + 12) % 12,
    biggestJump: Math.max(...intervals.slice(1).map((interval, i) => Math.abs(interval - intervals[i]!))),
  }),
);

const patternsByStart = new Map<string, WalkingBassPattern[]>();
for (const pattern of patterns) {
  const key = startKey(pattern.runLength, pattern.startingRelativeChroma);
  patternsByStart.set(key, [...(patternsByStart.get(key) ?? []), pattern]);
}

function startKey(runLength: number, startingRelativeChroma: number): string {
  return `${runLength} ${startingRelativeChroma}`;
}

/** The lines over so many cells that start on the given degree, stay within range and suit the first chord. */
export function getWalkingBassPatterns({
  cells,
  startingRelativeChroma,
  highestInterval,
  lowestInterval,
}: {
  cells: readonly LinearizedCell[];
  startingRelativeChroma: number;
  highestInterval: number;
  lowestInterval: number;
}): WalkingBassPattern[] {
  // A chord type without a definition counts as having no intervals, so only patterns with no
  // positive or zero requirement pass.
  const chord = chordTypeDefinitions.get(cells[0]!.beats[0]!.chord.type)?.intervals ?? [];
  // Two notes a cell: four cells look up lines of 8 notes.
  const candidates = patternsByStart.get(startKey(2 * cells.length, startingRelativeChroma)) ?? [];
  return candidates.filter(
    (pattern) =>
      pattern.lowestInterval >= lowestInterval &&
      pattern.highestInterval <= highestInterval &&
      pattern.chordMustContain.every((interval) =>
        interval < 0 ? !chord.includes(-interval) : chord.includes(interval),
      ),
  );
}
