const countable = /^time|rep|bar$/;

/** Units such as "BPM" and "%" never change. */
export function pluralUnit(unit: string): string {
  return countable.test(unit) ? unit + "s" : unit;
}

export function inflectedUnit(unit: string, value: number | string | null | undefined): string {
  return Number(value) === 1 ? unit : pluralUnit(unit);
}
