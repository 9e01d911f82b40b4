import { Dependency } from "./Dependency";

/** Counts up and down; whoever only asks whether it is zero runs again only on leaving and reaching zero. */
export class ReactiveIncrementor {
  protected readonly valueChanged = new Dependency();
  private readonly zeroChanged = new Dependency();
  private count = 0;

  inc(n = 1): void {
    this.count += n;
    this.valueChanged.changed();
    if (this.count === n) this.zeroChanged.changed();
  }

  dec(n = 1): void {
    this.count -= n;
    this.valueChanged.changed();
    if (this.count === 0) this.zeroChanged.changed();
  }

  isZero(): boolean {
    this.zeroChanged.depend();
    return this.count === 0;
  }

  value(): number {
    this.valueChanged.depend();
    return this.count;
  }
}
