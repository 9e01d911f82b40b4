import type { Dependency, Reader, Subscriber } from "./Dependency";

/** What one run read, with the versions seen, so that subscribing can wait without missing a signal. */
export class ReadSet implements Reader {
  private readonly versions = new Map<Dependency, number>();

  read(dependency: Dependency): void {
    if (!this.versions.has(dependency)) this.versions.set(dependency, dependency.version);
  }

  /** True when nothing read has been signalled since. */
  isCurrent(): boolean {
    for (const [dependency, version] of this.versions) if (dependency.version !== version) return false;
    return true;
  }

  subscribe(subscriber: Subscriber): void {
    for (const dependency of this.versions.keys()) dependency.subscribe(subscriber);
  }

  unsubscribe(subscriber: Subscriber): void {
    for (const dependency of this.versions.keys()) dependency.unsubscribe(subscriber);
  }
}
