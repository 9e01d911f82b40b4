/*
 * Reduces a page to bare text in stages and builds new markup from that text alone, so no tag or
 * attribute of the page is carried over.
 */
import { textOfMarkup } from "./textOfMarkup";

const asideElements =
  /<(script|style|head|nav|header|footer|aside|form|noscript|svg|iframe)\b[^>]*>[\s\S]*?<\/\1\s*>/gi;
/**
 * Greedy, so it reaches to the last closing tag of that name: several articles in a row are taken
 * together.
 */
const mainElement = /<(article|main)\b[^>]*>([\s\S]*)<\/\1\s*>/i;

/** The text of a lyrics page as escaped paragraphs: lines and verses stay, everything else goes. */
export function lyricsMarkup(page: string): string {
  const content = page.replace(/<!--[\s\S]*?-->/g, "").replace(asideElements, "");
  const main = mainElement.exec(content)?.[2] ?? content;
  // Line breaks of the source mean nothing in HTML and are flattened first. Newlines found later
  // therefore come from tags: one for a line, two for a new verse.
  const text = textOfMarkup(
    main
      .replace(/\s+/g, " ")
      .replace(/<br\b[^>]*>/gi, "\n")
      .replace(/<\/?(p|div|h[1-6]|ul|ol|table|section|blockquote|pre)\b[^>]*>/gi, "\n\n")
      .replace(/<\/?(li|tr)\b[^>]*>/gi, "\n"),
  );
  return text
    .split(/\n\s*\n/)
    .map((verse) => verse.trim())
    .filter(Boolean)
    .map(
      (verse) =>
        `<p>${verse
          .split(/\s*\n\s*/)
          .map(escapeMarkup)
          .join("<br>")}</p>`,
    )
    .join("\n");
}

function escapeMarkup(text: string): string {
  // "&" goes first, or the "&" of a fresh `&lt;` would be escaped again.
  return text.replaceAll("&", "&amp;").replaceAll("<", "&lt;").replaceAll(">", "&gt;");
}
