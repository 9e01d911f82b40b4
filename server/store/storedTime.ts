/**
 * When a record counts as changed: the time the page sent, if it is later than the stored one and not in the
 * future, so that the page's own copy is not fetched back; else now, and always later than the stored one.
 */
export function changeTime(sent: Date | undefined, stored: Date | undefined, now: number): Date {
  const before = stored?.getTime() ?? -Infinity;
  if (sent && sent.getTime() > before && sent.getTime() <= now) return sent;
  return new Date(Math.max(now, before + 1));
}
