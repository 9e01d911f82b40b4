import type { CellEffect, SectionType, SerializedCell, SerializedSection } from "../../types/SerializedSong";
import { timeSignatures } from "../../types/TimeSignature";
import type { TimeSignature } from "../../types/TimeSignature";

/**
 * Sections from a line of text: "G C | D7 . || x2".
 *
 * - `G7/B` is a cell, `.` a cell with the chord before it, `(G D7)` a split cell (in it, `.` is an empty beat)
 * - `G:rest`, `G:stop`, `G:diamond` are effects, also within a split cell; `G:half` is a bar of one cell
 * - `[1]` or `[2,3]` before a cell begins an ending, `3/4` a time signature
 * - `|` is for the eye; `||` ends a section; behind it `x2` repeats it, and `i`, `o`, `sf` or `sl` is its type
 */
export function chartFromText(text: string): SerializedSection[] {
  const sections: SerializedSection[] = [];
  for (const part of text.split("||")) {
    const tokens = part.match(/\([^)]*\)\S*|\S+/g) ?? [];
    const before = sections.at(-1);
    while (before && /^(x\d|i|o|sf|sl)$/.test(tokens[0] ?? "")) {
      const mark = tokens.shift()!;
      if (mark.startsWith("x")) before.repetitions = Number(mark.slice(1));
      else before.type = mark as SectionType;
    }
    if (tokens.length > 0)
      sections.push({ repetitions: 1, measures: cellsFromTokens(tokens), lineLengths: [] });
  }
  return sections;
}

function cellsFromTokens(tokens: readonly string[]): SerializedCell[] {
  const cells: SerializedCell[] = [];
  let beginning: Partial<SerializedCell> = {};
  for (const token of tokens) {
    if (token === "|") continue;
    const ending = /^\[([\d,]+)\]$/.exec(token)?.[1];
    if (ending) beginning.volta = ending.split(",").map(Number);
    else if (timeSignatures.includes(token as TimeSignature)) beginning.timeSig = token as TimeSignature;
    else {
      cells.push({ ...cellFromToken(token, cells.at(-1)?.chord), ...beginning });
      beginning = {};
    }
  }
  return cells;
}

function cellFromToken(token: string, chordBefore: string | undefined): SerializedCell {
  const half = token.endsWith(":half");
  const content = half ? token.slice(0, -":half".length) : token;
  const split = /^\((.*)\)$/.exec(content)?.[1];
  const [first, beat2, beat3] = (split ?? content).trim().split(/\s+/).map(beatFromText);
  const chord = first!.chord ?? chordBefore;
  if (!chord) throw new Error(`No chord before "${token}"`);
  return {
    ...first,
    chord,
    ...(half && { half }),
    ...(split !== undefined && { split: true, ...(beat2 && { beat2 }), ...(beat3 && { beat3 }) }),
  };
}

function beatFromText(text: string): { chord?: string; effect?: CellEffect } {
  const [chord, effect] = text.split(":") as [string, CellEffect | undefined];
  return { ...(chord !== "." && { chord }), ...(effect && { effect }) };
}
