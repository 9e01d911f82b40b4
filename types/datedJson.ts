/** JSON in which dates survive: a date is written as {"$date": milliseconds}. Plain data only. */
export function toDatedJson(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, key, plain) {
    // `plain` is what Date's own toJSON made; the date itself still stands in its holder.
    const original = this[key];
    return original instanceof Date ? { $date: original.getTime() } : plain;
  });
}

export function fromDatedJson(text: string): unknown {
  return text.includes('"$date"') ? JSON.parse(text, reviveDate) : JSON.parse(text);
}

function reviveDate(_key: string, value: unknown): unknown {
  if (typeof value !== "object" || value === null || !("$date" in value)) return value;
  const time = (value as { $date: unknown }).$date;
  return typeof time === "number" && Object.keys(value).length === 1 ? new Date(time) : value;
}
