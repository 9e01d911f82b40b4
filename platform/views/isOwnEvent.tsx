import type { SyntheticEvent } from "react";

/** False for events that only bubbled through the tree of components, from a dialog or a pop-up elsewhere. */
export function isOwnEvent(event: SyntheticEvent): boolean {
  return event.currentTarget.contains(event.target as Node);
}
