import { useLayoutEffect, useState } from "react";
import type { RefCallback } from "react";

export interface ActionHandle<Params> {
  update?(params: Params): void;
  destroy?(): void;
}

/** What is done to an element when it comes. */
export type ElementAction<E extends Element, Params> = (
  element: E,
  params: Params,
) => ActionHandle<Params> | void;

/** A `ref`: runs the action when the element comes, its `update` after each redraw, `destroy` when it goes. */
export function useAction<E extends Element, Params>(
  action: ElementAction<E, Params>,
  params: Params,
): RefCallback<E> {
  const [state] = useState(() => {
    const own = { params, handle: undefined as ActionHandle<Params> | void };
    const ref = (element: E | null) => {
      if (!element) return;
      own.handle = action(element, own.params);
      return () => {
        own.handle?.destroy?.();
        own.handle = undefined;
      };
    };
    return { own, ref };
  });
  // Before the element is attached, so that the action gets the latest.
  state.own.params = params;
  useLayoutEffect(() => {
    state.own.handle?.update?.(params);
  });
  return state.ref;
}
