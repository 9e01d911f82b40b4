import { autorun } from "./Computation";

/** The first truthy result of `fn`. Rejects only when the first run throws; an aborted wait never settles. */
export function waitUntilReactive<T>(fn: () => T, signal?: AbortSignal): Promise<NonNullable<T>> {
  return new Promise((resolve) => {
    autorun(
      (computation) => {
        const value = fn();
        if (!value) return;
        computation.stop();
        resolve(value);
      },
      { detached: true, signal },
    );
  });
}
