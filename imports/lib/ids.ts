/** Short and random, but not for ids that must stay unguessable. */
export function quickRandomId(length = 20): string {
  let id = "";
  while (id.length < length) id += Math.random().toString(36).slice(2, 15);
  return id.slice(0, length);
}
