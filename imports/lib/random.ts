let source = Math.random;

/** A uniform number in [0, 1). Everything random in the band comes from here. */
export function random(): number {
  return source();
}

/** Makes what follows repeatable; null gives chance back. */
export function seedRandom(seed: number | null): void {
  source = seed === null ? Math.random : randomFrom(seed);
}

/** The same numbers on every machine, in [0, 1). */
export function randomFrom(seed: number): () => number {
  let state = seed >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}
