/*
 * Rebuilds a chart from unknown data, copying known members only, from sections to cells to beats.
 * Damage to the structure (a section without measures, a measure that is no record, an unknown
 * section type) refuses the whole chart. Smaller faults are mended or left out on the way.
 */
import type {
  CellEffect,
  SectionType,
  SerializedBeat,
  SerializedCell,
  SerializedSection,
} from "../SerializedSong";
import type { TimeSignature } from "../TimeSignature";
import { isPlainRecord } from "./fields";

/**
 * Typed as `unknown[]` so that `includes` accepts an unchecked value; `satisfies` still holds the
 * entries to the union.
 */
const sectionTypes: readonly unknown[] = ["i", "o", "sf", "sl"] satisfies SectionType[];
const cellEffects: readonly unknown[] = ["rest", "stop", "diamond"] satisfies CellEffect[];
const mostRepetitions = 8;

/** The sections as they are stored: known members only, in one form. Nothing when it is no chart. */
export function normalizeSections(sections: readonly unknown[]): SerializedSection[] | undefined {
  const normalized = sections.map(normalizeSection);
  return normalized.every((section) => section !== undefined) ? normalized : undefined;
}

function normalizeSection(section: unknown): SerializedSection | undefined {
  if (!isPlainRecord(section) || !Array.isArray(section.measures)) return undefined;
  const { name, type } = section;
  // An empty or null type counts as none; any other unknown type refuses the chart, whereas an
  // unknown effect is merely dropped.
  if (type && !sectionTypes.includes(type)) return undefined;
  if (!section.measures.every(isPlainRecord)) return undefined;

  // Kept for outros only; for other types the 0 makes the member disappear below.
  const outroEarly = type === "o" ? wholeNumber(section.outroEarly) : 0;
  // Optional members are spread in only when they hold something, so no key is stored with
  // undefined. Repetitions are held between 1 and 8: "12" becomes 8, and "x" reads as 0 and
  // becomes 1.
  return {
    ...(typeof name === "string" && name && { name }),
    ...(type ? { type: type as SectionType } : undefined),
    ...(outroEarly > 0 && { outroEarly }),
    repetitions: Math.min(mostRepetitions, Math.max(1, wholeNumber(section.repetitions))),
    ...(Array.isArray(section.lineLengths) && { lineLengths: numbersOf(section.lineLengths) }),
    measures: section.measures.map(normalizeCell),
  };
}

function normalizeCell(cell: Record<string, unknown>): SerializedCell {
  const { volta, timeSig } = cell;
  // `half` and `split` are stored as true or not at all. The second and third beats survive only
  // in a split cell.
  return {
    ...normalizeBeat(cell),
    ...(cell.half ? { half: true } : undefined),
    ...(Array.isArray(volta) && { volta: numbersOf(volta) }),
    ...(cell.split
      ? {
          split: true,
          ...(isPlainRecord(cell.beat2) && { beat2: normalizeBeat(cell.beat2) }),
          ...(isPlainRecord(cell.beat3) && { beat3: normalizeBeat(cell.beat3) }),
        }
      : undefined),
    ...(typeof timeSig === "string" && /^\d\d?\/\d$/.test(timeSig) && { timeSig: timeSig as TimeSignature }),
  };
}

function normalizeBeat({ chord, effect }: Record<string, unknown>): SerializedBeat {
  return {
    ...(typeof chord === "string" && { chord: withStoredFlat(chord) }),
    ...(cellEffects.includes(effect) && { effect: effect as CellEffect }),
  };
}

/** The root's flat is stored as "-": only so is "B-7" no two-letter root. The bass keeps its "b". */
function withStoredFlat(chord: string): string {
  // The anchor limits this to the root: "Bb/F" becomes "B-/F" and "C/Bb" stays. A chord already
  // converted no longer matches, so a second pass changes nothing.
  return chord.replace(/^([A-G])b/i, "$1-");
}

/** 0 for what is no number. */
function wholeNumber(value: unknown): number {
  // Reads leading digits, so "12" gives 12 and 2.9 gives 2. Negative numbers pass through, and the
  // callers bound them.
  return Number.parseInt(String(value), 10) || 0;
}

function numbersOf(values: readonly unknown[]): number[] {
  // Other entries are left out, not converted: [1, "2"] becomes [1].
  return values.filter((value) => typeof value === "number");
}
