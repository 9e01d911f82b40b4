/** Helpers for plain data: what JSON holds, and dates. */

/** Deeply equal; a member that is undefined counts as absent. */
export function sameData(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  // NaN is the one value that differs from itself, so two NaNs count as equal; other pairs with a
  // primitive or null in them have already failed the test above.
  if (typeof a !== "object" || typeof b !== "object" || a === null || b === null) return a !== a && b !== b;
  if (a instanceof Date || b instanceof Date)
    return a instanceof Date && b instanceof Date && a.getTime() === b.getTime();
  // One array is enough to come in here, so an array never equals a plain object with the same
  // indices as keys.
  if (Array.isArray(a) || Array.isArray(b))
    return (
      Array.isArray(a) &&
      Array.isArray(b) &&
      a.length === b.length &&
      a.every((item, i) => sameData(item, b[i]))
    );
  return sameMembers(a as Record<string, unknown>, b as Record<string, unknown>);
}

function sameMembers(a: Record<string, unknown>, b: Record<string, unknown>): boolean {
  for (const key in a) if (!sameData(a[key], b[key])) return false;
  // The first loop misses what only `b` has: {x: 1} against {x: 1, y: 2} passes it and fails here
  // on y.
  for (const key in b) if (b[key] !== undefined && a[key] === undefined) return false;
  return true;
}

/** A deep copy, with dates. */
export function copyData<T>(value: T): T {
  if (typeof value !== "object" || value === null) return value;
  // Must come before the general case: a date has no entries of its own and would be copied as {}.
  if (value instanceof Date) return new Date(value.getTime()) as T;
  if (Array.isArray(value)) return value.map((item: unknown) => copyData(item)) as T;
  const copy: Record<string, unknown> = {};
  for (const [key, member] of Object.entries(value)) copy[key] = copyData(member);
  return copy as T;
}
