export type Equals<T> = (a: T, b: T) => boolean;

/** Equal is only the same plain value: an object may have changed in place, so it always signals. */
export function samePlainValue(a: unknown, b: unknown): boolean {
  return Object.is(a, b) && !((typeof a === "object" && a !== null) || typeof a === "function");
}
