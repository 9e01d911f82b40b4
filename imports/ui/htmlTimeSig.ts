/** A time signature as markup, typeset like a fraction; nothing for any other text. */
export function htmlTimeSig(timeSignature: string): string | undefined {
  const [, upper, lower] = /(\d+)\/(\d+)/.exec(timeSignature) ?? [];
  if (!upper || !lower) return undefined;
  return `<span class="time-sig"><sup>${upper}</sup><i aria-hidden="true"></i><sub>${lower}</sub></span>`;
}
