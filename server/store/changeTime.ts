/**
 * When a record counts as changed: the time the page sent, if it is later than the stored one and not in the
 * future, so that the page's own copy is not fetched back; else now, and always later than the stored one.
 */
export function changeTime(sent: Date, stored: number, now: number): Date {
  const time = sent.getTime();
  return time > stored && time <= now ? sent : new Date(Math.max(now, stored + 1));
}
