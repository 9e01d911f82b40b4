import { sameData } from "../../imports/lib/plainData";

/** An id, or fields that must all be equal. Dotted names reach inside. */
export type Selector = string | Readonly<Record<string, unknown>>;

class Not {
  constructor(readonly value: unknown) {}
}

/** Matches every other value, and records without the field. */
export function not(value: unknown): unknown {
  return new Not(value);
}

export function matcher(selector: Selector): (record: object) => boolean {
  if (typeof selector === "string") return (record) => (record as { _id?: unknown })._id === selector;
  const tests = Object.entries(selector).map(([name, wanted]) => {
    const path = name.split(".");
    return wanted instanceof Not
      ? (record: object) => !sameValue(readPath(record, path), wanted.value)
      : (record: object) => sameValue(readPath(record, path), wanted);
  });
  return (record) => tests.every((test) => test(record));
}

/** The id when the selector names one, so that it need not be searched for. */
export function idOf(selector: Selector): string | undefined {
  const id = typeof selector === "string" ? selector : selector._id;
  return typeof id === "string" ? id : undefined;
}

/** The record with only the named fields and its id. */
export function project(record: object, fields: readonly string[]): Record<string, unknown> {
  const picked: Record<string, unknown> = { _id: (record as { _id?: unknown })._id };
  for (const field of fields) pick(record as Record<string, unknown>, picked, field.split("."));
  return picked;
}

function pick(from: Record<string, unknown>, to: Record<string, unknown>, [name, ...rest]: string[]): void {
  if (name === undefined || !Object.hasOwn(from, name)) return;
  const value = from[name];
  if (rest.length === 0) to[name] = value;
  else if (typeof value === "object" && value !== null) {
    const inner = Object.hasOwn(to, name) && to[name] !== value ? (to[name] as Record<string, unknown>) : {};
    to[name] = inner;
    pick(value as Record<string, unknown>, inner, rest);
  }
}

function readPath(record: object, path: readonly string[]): unknown {
  let value: unknown = record;
  for (const name of path) {
    if (typeof value !== "object" || value === null || !Object.hasOwn(value, name)) return undefined;
    value = (value as Record<string, unknown>)[name];
  }
  return value;
}

/** Null and an absent field are one thing to a selector. */
function sameValue(a: unknown, b: unknown): boolean {
  return sameData(a ?? null, b ?? null);
}
