/** The page's monotonic clock, in seconds. */
export function pageSeconds(): number {
  return performance.now() / 1000;
}
