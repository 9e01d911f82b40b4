/** Moves a parameter to a value without a click, and sets it exactly at the end. */
export function moveSmoothly(
  parameter: AudioParam,
  value: number,
  now: number,
  { timeConstant, exactAfter }: { timeConstant: number; exactAfter: number },
): void {
  parameter.cancelScheduledValues(now);
  parameter.setTargetAtTime(value, now, timeConstant);
  parameter.setValueAtTime(value, now + exactAfter);
}

export const quick = { timeConstant: 0.05, exactAfter: 0.4 };
