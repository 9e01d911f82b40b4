import { autorun } from "./Computation";
import { currentReader, Dependency, readingAs } from "./Dependency";
import { Drawing } from "./Drawing";
import { samePlainValue } from "./equality";
import type { Equals } from "./equality";

/**
 * The result of `fn`; whoever reads it runs again only when the result changed.
 * Written in place, in a drawing or a computation. Outside both it just calls `fn`.
 */
export function memo<T>(fn: () => T, equals: Equals<T> = samePlainValue): T {
  const reader = currentReader();
  if (!reader) return fn();
  if (reader instanceof Drawing) return reader.memo(fn, equals);
  const result = new Dependency();
  let value!: T;
  autorun((computation) => {
    const next = fn();
    if (!computation.firstRun && !equals(value, next)) result.changed();
    value = next;
  });
  readingAs(reader, () => result.depend());
  return value;
}
