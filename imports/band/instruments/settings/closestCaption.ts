/**
 * Pairs values with display texts and finds the entry nearest to a given value.
 */
export interface Caption<Value = number> {
  value: Value;
  caption: string;
}

/** The entry with the smallest distance; on a tie the earlier one. */
export function closestBy<Entry>(entries: readonly Entry[], distance: (entry: Entry) => number): Entry {
  let closest: Entry | undefined;
  let least = Infinity;
  for (const entry of entries) {
    const away = distance(entry);
    // The first entry is taken whatever its distance, so even an infinite one gives a result and
    // the error below means an empty list.
    if (closest !== undefined && away >= least) continue;
    closest = entry;
    least = away;
  }
  if (closest === undefined) throw new Error("Could not find closest preset");
  return closest;
}

export function closestCaption(captions: readonly Caption[], value: number): Caption {
  return closestBy(captions, (caption) => Math.abs(caption.value - value));
}
