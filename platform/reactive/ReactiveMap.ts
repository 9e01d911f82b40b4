/*
 * Wraps a plain Map so that a write wakes just the readers it concerns: `get` and `has` register
 * on one key, `keys` and `size` on the key set. Writes change the map before they signal, so a
 * reader that looks again finds the new state.
 */
import { Dependency } from "./Dependency";
import { samePlainValue } from "./equality";

/** A map with one dependency a key, and one for the set of keys. */
export class ReactiveMap<K, V> {
  private readonly values = new Map<K, V>();
  private readonly dependencies = new Map<K, Dependency>();
  private readonly keySet = new Dependency();

  get(key: K): V | undefined {
    this.depend(key);
    return this.values.get(key);
  }

  has(key: K): boolean {
    this.depend(key);
    return this.values.has(key);
  }

  keys(): K[] {
    this.keySet.depend();
    return [...this.values.keys()];
  }

  get size(): number {
    this.keySet.depend();
    return this.values.size;
  }

  set(key: K, value: V): this {
    const known = this.values.has(key);
    const before = this.values.get(key);
    this.values.set(key, value);
    // An equal value is stored without waking anybody.
    if (!known || !samePlainValue(before, value)) this.dependencies.get(key)?.changed();
    if (!known) this.keySet.changed();
    return this;
  }

  delete(key: K): boolean {
    if (!this.values.delete(key)) return false;
    this.dependencies.get(key)?.changed();
    this.keySet.changed();
    return true;
  }

  clear(): void {
    this.values.clear();
    for (const dependency of this.dependencies.values()) dependency.changed();
    this.keySet.changed();
  }

  private depend(key: K): void {
    let dependency = this.dependencies.get(key);
    // Made even for an absent key, so that its later arrival wakes the reader.
    if (!dependency) this.dependencies.set(key, (dependency = new Dependency()));
    dependency.depend();
  }
}
