/**
 * Renames the members of a record between long and short keys, converting values on the way. Each
 * entry names a pair of keys and, where needed, how its value is stored; the two directions look
 * entries up in two maps and share one loop. Only the top level is renamed, and the result is a
 * new object.
 */
interface Options {
  /** Kept as milliseconds. */
  date?: boolean;
  compress?: (value: any) => unknown;
  decompress?: (value: any) => unknown;
}

/**
 * Both names must be unique among the entries: in either map a later entry replaces an earlier one
 * with the same key.
 */
export type KeyEntry = readonly [short: string, long: string, options?: Options];

/** Turns records into the short-keyed form of their device copies, and back. Unknown keys go through unchanged. */
export class ObjectPropertyKeyTransformer {
  private readonly byLong: ReadonlyMap<string, KeyEntry>;
  private readonly byShort: ReadonlyMap<string, KeyEntry>;

  constructor(entries: readonly KeyEntry[]) {
    this.byShort = new Map(entries.map((entry) => [entry[0], entry]));
    this.byLong = new Map(entries.map((entry) => [entry[1], entry]));
  }

  /**
   * With `date`, a Date of 5 ms is stored as 5; a value that isn't a Date falls through to
   * `compress`, or stays as it is.
   */
  abbreviate(record: object): Record<string, unknown> {
    return convert(record, this.byLong, ([short, , options = {}], value) => [
      short,
      options.date && value instanceof Date
        ? value.getTime()
        : options.compress
          ? options.compress(value)
          : value,
    ]);
  }

  /**
   * Only numbers become dates again, so an absent date stays absent and doesn't turn into an
   * invalid one.
   */
  unabbreviate(record: object): Record<string, unknown> {
    return convert(record, this.byShort, ([, long, options = {}], value) => [
      long,
      options.date && typeof value === "number"
        ? new Date(value)
        : options.decompress
          ? options.decompress(value)
          : value,
    ]);
  }
}

function convert(
  record: object,
  entries: ReadonlyMap<string, KeyEntry>,
  member: (entry: KeyEntry, value: unknown) => [string, unknown],
): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(record).map(([key, value]) => {
      const entry = entries.get(key);
      // An unknown key must not equal a short one, or it would come back under that entry's long
      // name.
      return entry ? member(entry, value) : [key, value];
    }),
  );
}
