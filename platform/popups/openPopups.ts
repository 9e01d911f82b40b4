import { nonreactive, ReactiveValue } from "../reactive";

interface OpenPopup {
  close(): void;
}

const open = new ReactiveValue<readonly OpenPopup[]>([]);

const now = () => nonreactive(() => open.get());

/** Keeps account of what is open; gives the function that takes it off. */
export function noteOpenPopup(popup: OpenPopup): () => void {
  open.set([...now(), popup]);
  return () => open.set(now().filter((each) => each !== popup));
}

/** Reactive. */
export function anyDropdownOpen(): boolean {
  return open.get().length > 0;
}

export function closeAllPopups(): void {
  for (const popup of now()) popup.close();
}

/** Escape closes what was opened last. */
export function isTopPopup(popup: OpenPopup): boolean {
  return now().at(-1) === popup;
}
