/** A fixed text of our own with links or line breaks. */
export class MarkupText {
  constructor(readonly html: string) {}
}

/** A text, which is shown as text, or markup of our own. */
export type Message = string | MarkupText;

const escapes: Record<string, string> = {
  "&": "&amp;",
  "<": "&lt;",
  ">": "&gt;",
  '"': "&quot;",
  "'": "&#39;",
};

export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => escapes[character]!);
}

/** Escapes whatever is put in, so only the fixed text can be markup. */
export function markup(fixed: TemplateStringsArray, ...values: readonly (Message | number)[]): MarkupText {
  const parts = values.map((value) => (value instanceof MarkupText ? value.html : escapeHtml(String(value))));
  return new MarkupText(String.raw({ raw: fixed }, ...parts));
}

export function messageLength(message: Message): number {
  return message instanceof MarkupText ? message.html.length : message.length;
}
