import { checkForDuplicateIds } from "../../lib/lists";

export interface SwingOption {
  id: string;
  /** Place in the swing panel's scale. */
  index: number;
  /** The full swing amount. */
  value: number;
  /** The swing amount at a tempo in ticks per minute: the faster, the straighter. */
  formula: (tpm: number) => number;
  name: string;
}

/** id, long-to-short ratio, full swing up to, no swing above (ticks per minute), name */
const rows: [id: string, ratio: number, fullUpTo: number, noneAbove: number, name: string][] = [
  ["0", 1.05, 200, 280, "Straight (no swing)"],
  ["5:4", 1.25, 200, 280, "Slight swing (1¼:1)"],
  ["3:2", 1.5, 210, 280, "Soft swing (1½:1)"],
  ["7:4", 1.75, 220, 280, "Moderate swing (1¾:1)"],
  ["2:1", 2, 220, 290, "Triplet swing (2:1)"],
  ["5:2", 2.5, 230, 300, "Hard swing (2½:1)"],
  ["3:1", 3, 240, 320, "Very hard swing (3:1)"],
];

const options = rows.map(([id, ratio, fullUpTo, noneAbove, name], index): SwingOption => {
  const value = (2 * ratio - 2) / (1 + ratio);
  const formula = (tpm: number) => {
    if (tpm < fullUpTo) return value;
    if (tpm > noneAbove) return 0;
    return value * Math.cos(((Math.PI / 2) * (tpm - fullUpTo)) / (noneAbove - fullUpTo));
  };
  return { id, index, value, formula, name };
});
checkForDuplicateIds(options);

/** A map, not a record: ids come from stored data. */
export const swingOptions: ReadonlyMap<string, SwingOption> = new Map(
  options.map((option) => [option.id, option]),
);

export const defaultSwingOption = swingOptions.get("5:4")!;

/** Where an off-beat stroke falls, in beats after its beat. */
export function offbeatPosition(swingAmount: number): number {
  return 0.5 + 0.25 * swingAmount;
}
