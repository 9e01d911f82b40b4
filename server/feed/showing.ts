import type { Store } from "../store/Store";

/** Names a record that has to be looked at again. */
type Touch = (kind: string, id: string) => void;

/**
 * Copies of a record's fields inside others are made when those are sent: whatever shows the record
 * is looked at again with it. Each kind names those right above it; what they touch is followed in turn.
 */
export const showing: Record<string, (store: Store, id: string, touch: Touch) => void> = {};
