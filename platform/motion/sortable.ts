import Sortable from "sortablejs";
import { motionMs } from "./motionMs";

export interface SortableOptions {
  draggable?: string;
  handle?: string;
  /** Drags by pointer events in place of the browser's own drag and drop. */
  fallback?: boolean;
  /** The rows come from a markup string, so they stay where they were dropped. */
  raw?: boolean;
  onFirstMove?(): void;
  /** The `data-id`s in their new order. The owner changes its model, and React moves the rows. */
  onEnd?(ids: string[]): void;
}

/** Lets the rows of a list be dragged into another order. */
export function sortable(
  list: HTMLElement,
  options: SortableOptions,
): { order(): string[]; destroy(): void } {
  let hasMoved = false;
  let following: ChildNode | null = null;
  const sorting = Sortable.create(list, {
    animation: motionMs(180),
    scrollSensitivity: 50,
    draggable: options.draggable ?? ">*",
    handle: options.handle,
    forceFallback: options.fallback,
    onStart({ item }) {
      following = item.nextSibling;
    },
    onMove() {
      if (!hasMoved) options.onFirstMove?.();
      hasMoved = true;
    },
    onEnd({ item, oldIndex, newIndex }) {
      const ids = sorting.toArray();
      // React must find its rows where it left them.
      if (!options.raw) list.insertBefore(item, following);
      if (oldIndex !== newIndex) options.onEnd?.(ids);
    },
  });
  return { order: () => sorting.toArray(), destroy: () => sorting.destroy() };
}
