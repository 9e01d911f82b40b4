/** A map whose reads can wait for a later write. A stored false, 0 or empty text counts as absent for them. */
export class LazyMap<K, V> extends Map<K, V> {
  private readonly waiting = new Map<K, ((value: V) => void)[]>();

  constructor(entries: Iterable<readonly [K, V]> = []) {
    // `set` needs the field above, which isn't there yet while Map's own constructor runs.
    super();
    for (const [key, value] of entries) this.set(key, value);
  }

  getLazy(key: K): Promise<V> {
    const value = this.get(key);
    if (value) return Promise.resolve(value);
    return new Promise((resolve) => {
      this.waiting.set(key, [...(this.waiting.get(key) ?? []), resolve]);
    });
  }

  override set(key: K, value: V): this {
    super.set(key, value);
    const resolvers = this.waiting.get(key) ?? [];
    this.waiting.delete(key);
    for (const resolve of resolvers) resolve(value);
    return this;
  }
}
