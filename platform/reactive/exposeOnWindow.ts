import { ReactiveValue } from "./ReactiveValue";

/** A reactive value as a property of `window`, so that it can be switched from the console. */
export function exposeOnWindow<T>(name: string, value: ReactiveValue<T>): void {
  if (typeof window === "undefined") return;
  Object.defineProperty(window, name, {
    configurable: true,
    get: () => value.get(),
    set: (next: T) => value.set(next),
  });
}
