import { strumSpecRows } from "./strumSpecRows";
import type { StrumSpecRow } from "./strumSpecRows";

export type StrumSpecKey = keyof typeof strumSpecRows;

/** How a family of chord shapes is strummed. Strings stand in the order low E to high E. */
export interface GuitarStrumSpec {
  rootFifthSixth: readonly [root: number, fifth: number, sixth: number];
  crossPickPattern: readonly number[];
  stringVolumes: readonly number[];
  /** By bias name: a string sounds in a strum of spread s when its rank is at most s; null never takes part. */
  bias: Readonly<Record<string, readonly (number | null)[]>>;
  closed: boolean;
  droning: boolean;
  dropD: boolean;
}

export const guitarChordStrumSpecs = Object.fromEntries(
  Object.entries<StrumSpecRow>(strumSpecRows).map(([key, row]): [string, GuitarStrumSpec] => [
    key,
    {
      rootFifthSixth: row.rootFifthSixth,
      crossPickPattern: row.crossPickPattern,
      stringVolumes: row.stringVolumes,
      bias: Object.fromEntries(
        Object.entries(row.bias).map(([name, ranks]) => [
          name,
          [...ranks].map((rank) => (rank === "-" ? null : Number(rank))),
        ]),
      ),
      closed: row.flag === "closed",
      droning: row.flag === "droning",
      dropD: row.flag === "dropD",
    },
  ]),
) as Record<StrumSpecKey, GuitarStrumSpec>;
