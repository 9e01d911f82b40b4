import { createElement } from "react";
import type { HTMLAttributes, ReactNode } from "react";
import { MarkupText } from "../dialogs/markup";
import type { Message } from "../dialogs/markup";
import { sanitize } from "./sanitize";

interface MarkupProps extends HTMLAttributes<HTMLElement> {
  html: string;
  tag?: string;
}

/** The one place where markup becomes elements. Whatever could run is taken out. */
export function Markup({ html, tag = "div", ...attributes }: MarkupProps): ReactNode {
  return createElement(tag, { ...attributes, dangerouslySetInnerHTML: { __html: sanitize(html) } });
}

/** A message as text, or our own markup as markup. */
export function MessageText({ message, tag = "span" }: { message: Message; tag?: string }): ReactNode {
  if (message instanceof MarkupText) return <Markup html={message.html} tag={tag} />;
  return createElement(tag, null, message);
}
