import { Reports } from "../../platform/reports/Reports";

/** The function, with `fallback` in place of what it throws; the exception is reported. */
export function safeCallback<Arguments extends unknown[], Result, Fallback>(
  fn: (...args: Arguments) => Result,
  fallback: Fallback,
): (...args: Arguments) => Result | Fallback {
  return (...args) => {
    try {
      return fn(...args);
    } catch (error) {
      Reports.exception(error);
      return fallback;
    }
  };
}
