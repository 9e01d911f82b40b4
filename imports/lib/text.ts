/**
 * Small text helpers: two change the case of the first character alone and leave an empty text
 * empty, and one reduces a text to a form for searching.
 */
export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}

export function decapitalize(text: string): string {
  return text.charAt(0).toLowerCase() + text.slice(1);
}

const plainLetters: readonly [RegExp, string][] = [
  [/[ÁÀÃÂÄáàãâä]/g, "a"],
  [/[ÉÈÊËéèêë]/g, "e"],
  [/[ÍÌÎÏíìîï]/g, "i"],
  [/[ÓÒÔÕÖóòôõö]/g, "o"],
  [/[ÚÙÛÜúùûü]/g, "u"],
  [/[Çç]/g, "c"],
  [/[Ññ]/g, "n"],
];

/** A text as it is searched for: plain lower-case letters, digits and blanks. */
export function stringToLowercaseAlpha(text: string): string {
  // Accents go first, since the last step drops whatever isn't a plain letter: "Só  Danço-Samba"
  // becomes "so danco samba".
  return plainLetters
    .reduce((result, [letters, plain]) => result.replace(letters, plain), text)
    .toLowerCase()
    .replace(/-|\s{2,}/g, " ")
    .replace(/[^a-z0-9 ]/g, "");
}
