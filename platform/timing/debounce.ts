import type { Limited } from "./throttle";

/** One call after calls have been quiet for the period; with `leading` the first of them runs at once as well. */
export function debounce<Arguments extends unknown[]>(
  fn: (...args: Arguments) => void,
  milliseconds: number,
  { leading = false } = {},
): Limited<Arguments> {
  let timeout: ReturnType<typeof setTimeout> | null = null;
  let latest: Arguments | null = null;

  const debounced = (...args: Arguments) => {
    const first = timeout === null;
    if (timeout !== null) clearTimeout(timeout);
    timeout = setTimeout(() => {
      timeout = null;
      const due = latest;
      latest = null;
      if (due) fn(...due);
    }, milliseconds);
    if (first && leading) fn(...args);
    else latest = args;
  };
  return Object.assign(debounced, {
    cancel() {
      if (timeout !== null) clearTimeout(timeout);
      timeout = latest = null;
    },
  });
}
