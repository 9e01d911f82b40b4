import { ReactiveIncrementor } from "./ReactiveIncrementor";

/** Work in flight, and how much was ever started. */
export class PendingCounter extends ReactiveIncrementor {
  private started = 0;

  override inc(n = 1): void {
    this.started += n;
    super.inc(n);
  }

  total(): number {
    this.valueChanged.depend();
    return this.started;
  }
}
