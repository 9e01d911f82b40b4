const letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
const idLength = 17;

/** Strong random, since knowing the address of a record is the right to read it. */
export function newRecordId(): string {
  let id = "";
  while (id.length < idLength) {
    for (const byte of crypto.getRandomValues(new Uint8Array(24))) {
      // Bytes past the last whole multiple would favour the first letters.
      if (byte < 248 && id.length < idLength) id += letters[byte % letters.length];
    }
  }
  return id;
}

export function isRecordId(value: unknown): value is string {
  return typeof value === "string" && /^[A-Za-z0-9]{17}$/.test(value);
}
