import { random } from "./random";

/** The distinct values, in the order of their first appearance. */
export function unique<T>(list: Iterable<T>): T[] {
  return [...new Set(list)];
}

export function shuffleArray<T>(list: readonly T[]): T[] {
  const shuffled = [...list];
  for (let i = shuffled.length - 1; i > 0; i--) {
    const j = Math.floor(random() * (i + 1));
    [shuffled[i], shuffled[j]] = [shuffled[j]!, shuffled[i]!];
  }
  return shuffled;
}

/** Links every item to its neighbours; earlier links are overwritten. */
export function makeLinkedListInPlace<T extends { prev: T | undefined; next: T | undefined }>(
  items: readonly T[],
): void {
  items.forEach((item, index) => {
    item.prev = items[index - 1];
    item.next = items[index + 1];
  });
}

export function checkForDuplicateIds(items: Iterable<{ id: string }>): void {
  const seen = new Set<string>();
  for (const { id } of items) {
    if (seen.has(id)) throw new Error("Duplicate id: " + id);
    seen.add(id);
  }
}
