import { safeCallback } from "./safeCallback";

/** Runs it and tells whether it went well; an exception is reported. */
export function safeExecute(fn: () => void): boolean {
  return safeCallback(() => {
    fn();
    return true;
  }, false)();
}
