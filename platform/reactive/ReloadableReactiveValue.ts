import type { Equals } from "./equality";
import { PageStore } from "./PageStore";
import { nonreactive } from "./Dependency";
import { ReactiveValue } from "./ReactiveValue";

const names = new Set<string>();

/** A reactive value that survives a reload of the page; written on every set, since a reload comes unannounced. */
export class ReloadableReactiveValue<T> extends ReactiveValue<T> {
  constructor(
    readonly varName: string = "",
    initial: T,
    equals?: Equals<T>,
  ) {
    super(initial, equals);
    if (!varName) return;
    if (names.has(varName)) throw new Error("Duplicate ReloadableReactiveVar name: " + varName);
    names.add(varName);
    const kept = nonreactive(() => PageStore.get<{ value: T }>(this.storeKey));
    if (kept) this.value = kept.value;
  }

  override set(value: T): void {
    super.set(value);
    if (this.varName) PageStore.set(this.storeKey, { value });
  }

  private get storeKey(): string {
    return "reloadable." + this.varName;
  }
}
