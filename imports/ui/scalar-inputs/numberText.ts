const maybeNumber = /[^0-9 ,.⅓½⅔-]/g;

/** What may stand in the field while it is typed. */
export function withoutLetters(text: string): string {
  return text.replace(maybeNumber, "");
}

/** What was typed, as callers read it: digits, points and minus signs. */
export function cleanedNumberText(text: string): string {
  return text
    .replaceAll(",", ".")
    .replace("⅓", ".33")
    .replace("½", ".5")
    .replace("⅔", ".66")
    .replace(/[^0-9.-]/g, "");
}

/** A value for typing over: thirds and halves with one decimal. */
export function editableNumberText(value: number | string): string {
  return String(value)
    .replace(/\.3\d+$/, ".3")
    .replace(/\.5\d+$/, ".5")
    .replace(/\.6\d+$/, ".7");
}
