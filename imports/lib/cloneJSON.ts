/** A deep copy of plain data; absent members are dropped. Not for records with dates, which become {}. */
export function cloneJSON<T>(value: T): T {
  if (typeof value !== "object" || value === null) return value;
  if (Array.isArray(value)) return value.map((item: unknown) => cloneJSON(item)) as T;
  const copy: Record<string, unknown> = {};
  for (const [key, member] of Object.entries(value)) if (member !== undefined) copy[key] = cloneJSON(member);
  return copy as T;
}
