import { useLayoutEffect, useRef } from "react";
import { autorun } from "../reactive/Computation";
import type { Computation } from "../reactive/Computation";

/** A computation from the first commit until the component goes; renewed when an input (a plain value) changes. */
export function useAutorun(fn: (computation: Computation) => void, inputs: readonly unknown[] = []): void {
  const latest = useRef(fn);
  useLayoutEffect(() => {
    latest.current = fn;
  });
  useLayoutEffect(() => {
    const computation = autorun((run) => latest.current(run), { detached: true });
    return () => computation.stop();
  }, inputs);
}
