import { ReactiveValue } from "../reactive";

export interface ShownPage {
  name: string;
  data: Record<string, unknown>;
}

const shown = new ReactiveValue<ShownPage | null>(null);

/** Fills the whole page with a template, until the next route does, whatever the address. */
export function showPage(name: string, data: Record<string, unknown> = {}): void {
  shown.set({ name, data });
}

export function shownPage(): ShownPage | null {
  return shown.get();
}
