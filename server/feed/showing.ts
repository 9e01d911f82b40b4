import type { Touched } from "../store/Database";
import type { Store } from "../store/Store";

type Touch = (kind: string, id: string) => void;

/**
 * Copies of a record's fields inside others are made when those are sent, so whatever shows a changed record
 * must be looked at with it. Each kind names those right above it; theirs are found in turn.
 */
const showing: Record<string, (store: Store, id: string, touch: Touch) => void> = {};

/** Adds the records that show those touched. */
export function withShowing(store: Store, touched: Touched): Touched {
  const all: Touched = new Map();
  const touch: Touch = (kind, id) => {
    let ids = all.get(kind);
    if (!ids) all.set(kind, (ids = new Set()));
    if (ids.has(id)) return;
    ids.add(id);
    showing[kind]?.(store, id, touch);
  };
  for (const [kind, ids] of touched) for (const id of ids) touch(kind, id);
  return all;
}
