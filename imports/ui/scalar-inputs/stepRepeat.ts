let timer: ReturnType<typeof setTimeout> | undefined;
let release: AbortController | undefined;

/**
 * Steps at once and then faster and faster until it is stopped. One press repeats at a time on the whole page.
 * `step` is told how long it is until the next.
 */
export function startStepRepeat(step: (untilNext: number) => void): void {
  stopStepRepeat();
  const run = (count: number) => {
    const untilNext = 100 + 200 / count;
    // Before the step, which may stop it.
    timer = setTimeout(() => run(count + 1), untilNext);
    step(untilNext);
  };
  run(1);
}

export function stopStepRepeat(): void {
  clearTimeout(timer);
  release?.abort();
  release = undefined;
}

/** Wherever the pointer is let go. */
export function stopStepRepeatOnRelease(): void {
  release = new AbortController();
  const { signal } = release;
  for (const event of ["pointerup", "pointercancel", "blur"])
    window.addEventListener(event, stopStepRepeat, { signal });
}
