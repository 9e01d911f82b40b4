import { useLayoutEffect, useReducer } from "react";
import type { FunctionComponent, ReactNode } from "react";
import { flushSync } from "react-dom";
import { Drawing } from "../reactive/Drawing";
import { setDrawingCommit } from "../reactive/scheduler";

setDrawingCommit(flushSync);

/** A component that redraws when anything it read while drawing is signalled, and whenever its parent redraws. */
export function view<Props extends object = object>(
  Component: (props: Props) => ReactNode,
): FunctionComponent<Props> {
  function View(props: Props): ReactNode {
    const [, redraw] = useReducer((count: number) => count + 1, 0);
    const drawing = new Drawing(redraw);
    // One drawing a commit: the former leaves, this one subscribes and catches up on signals in between.
    useLayoutEffect(() => {
      drawing.attach();
      return () => drawing.detach();
    });
    return drawing.draw(() => Component(props));
  }
  View.displayName = Component.name;
  return View;
}
