/** Tells whether a stored value is of the right kind and within its range. */
export type Check<T> = (value: unknown) => value is T;

type Shape = Record<string, Check<any>>;
type Read<Checks extends Shape> = {
  [Key in keyof Checks]?: Checks[Key] extends Check<infer T> ? T : never;
};

/**
 * The known fields of a stored setting, all or nothing: one faulty field and the whole form counts as empty.
 * Unknown fields are passed over.
 */
export function readStored<Checks extends Shape>(checks: Checks, stored: unknown): Read<Checks> {
  const fields: Read<Checks> = {};
  if (typeof stored !== "object" || stored === null || Array.isArray(stored)) return fields;
  for (const key in checks) {
    if (!Object.hasOwn(stored, key)) continue;
    const value = (stored as Record<string, unknown>)[key];
    if (value === undefined) continue;
    if (!checks[key]!(value)) return {};
    fields[key] = value as Read<Checks>[typeof key];
  }
  return fields;
}

export const anyNumber: Check<number> = (value): value is number =>
  typeof value === "number" && !Number.isNaN(value);

export const flag: Check<boolean> = (value): value is boolean => typeof value === "boolean";

export function numberWithin(min: number, max: number): Check<number> {
  return (value): value is number => typeof value === "number" && value >= min && value <= max;
}

export function oneOf<const T extends string>(...allowed: T[]): Check<T> {
  return (value): value is T => (allowed as unknown[]).includes(value);
}

/** The stored form without the fields that have no value: a default that isn't written. */
export function withoutAbsent<T extends object>(fields: T): T {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as T;
}
