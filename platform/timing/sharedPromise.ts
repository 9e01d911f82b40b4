/** One pending or kept result for all callers, forgotten when it fails. */
export function sharedPromise<T>(fn: () => Promise<T>): () => Promise<T> {
  let shared: Promise<T> | null = null;
  return () => {
    if (shared) return shared;
    const started = (shared = fn());
    started.catch(() => {
      if (shared === started) shared = null;
    });
    return started;
  };
}
