import { decodeHTML } from "entities";

/** What a reader sees of a piece of markup: without tags, with its entities as characters. */
export function textOfMarkup(markup: string): string {
  return decodeHTML(markup.replace(/<[^>]*>/g, "")).replaceAll("\u00a0", " ");
}
