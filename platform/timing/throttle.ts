export type Limited<Arguments extends unknown[]> = ((...args: Arguments) => void) & { cancel(): void };

/** The first call at once, then at most one a period; the last one always comes, with the latest arguments. */
export function throttle<Arguments extends unknown[]>(
  fn: (...args: Arguments) => void,
  milliseconds: number,
  { leading = true } = {},
): Limited<Arguments> {
  let timeout: ReturnType<typeof setTimeout> | null = null;
  let latest: Arguments | null = null;

  const startPeriod = () => {
    timeout = setTimeout(() => {
      timeout = null;
      if (!latest) return;
      const args = latest;
      latest = null;
      startPeriod();
      fn(...args);
    }, milliseconds);
  };
  const limited = (...args: Arguments) => {
    if (timeout !== null || !leading) {
      latest = args;
      if (timeout === null) startPeriod();
      return;
    }
    startPeriod();
    fn(...args);
  };
  return Object.assign(limited, {
    cancel() {
      if (timeout !== null) clearTimeout(timeout);
      timeout = latest = null;
    },
  });
}
