import { Dependency } from "./Dependency";
import { samePlainValue } from "./equality";
import type { Equals } from "./equality";

/** A value whose readers run again after it was set to another one. */
export class ReactiveValue<T> {
  protected readonly dependency = new Dependency();

  constructor(
    protected value: T,
    private readonly equals: Equals<T> = samePlainValue,
  ) {}

  get(): T {
    this.dependency.depend();
    return this.value;
  }

  set(value: T): void {
    const before = this.value;
    this.value = value;
    if (!this.equals(before, value)) this.dependency.changed();
  }
}
