/** What reaches each side of a sound that was the same on both. -1 is full left, 1 full right. */
export function panGains(pan: number): readonly [left: number, right: number] {
  const angle = (pan * Math.PI) / 2;
  return pan <= 0 ? [1 + Math.sin(-angle), Math.cos(angle)] : [Math.cos(angle), 1 + Math.sin(angle)];
}
