import DOMPurify from "dompurify";

/** Takes out of markup whatever could run. */
export function sanitize(html: string): string {
  return DOMPurify.sanitize(html, { ADD_ATTR: ["target"], ADD_TAGS: ["fit-vids"] });
}
