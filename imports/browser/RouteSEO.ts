import { nonreactive } from "../../platform/reactive";
import { Account } from "../../platform/connection";
import { router } from "../../platform/router";

export interface PageMetadata {
  title?: string;
  description?: string;
  noindex?: true;
}

const marker = "data-route-seo";
const backingTrackWords = /\s*Backing Track(?: on|$)/;

/** The document's title, and what search engines and shared links read of the page. */
export class RouteSEO {
  constructor(private defaults: PageMetadata = {}) {}

  setDefaults(defaults: PageMetadata): void {
    this.defaults = { ...this.defaults, ...defaults };
  }

  /** `name` fills the place of "{songName}" in title and description. */
  set(metadata: PageMetadata | undefined, name?: string): void {
    if (!metadata) return;
    const { title = "", description = "", noindex } = { ...this.defaults, ...metadata };
    const isSignedIn = nonreactive(() => Account.userId()) !== null;
    // Before the name is in: a song may have these words in its name.
    const pattern = isSignedIn ? title.replace(backingTrackWords, "") : title;
    document.title = fillName(pattern, name);
    this.writeTags(document.title, fillName(description, name?.replace(/\s+\[[^\]]*\]$/, "")), noindex);
  }

  private writeTags(title: string, description: string, noindex: true | undefined): void {
    const address = router.absoluteUrl(router.current()?.path ?? "/");
    const tags: [attribute: "name" | "property", name: string, content: string][] = [
      ["name", "description", description],
      ["name", "twitter:title", title],
      ["name", "twitter:url", address],
      ["name", "twitter:description", description],
      ["property", "og:title", title],
      ["property", "og:url", address],
      ["property", "og:description", description],
      ["name", "robots", noindex ? "noindex, follow" : ""],
    ];
    for (const old of document.head.querySelectorAll(`:scope > [${marker}]`)) old.remove();
    for (const [attribute, name, content] of tags) {
      if (!content) continue;
      const tag = document.createElement("meta");
      tag.setAttribute(attribute, name);
      tag.content = content;
      tag.setAttribute(marker, "");
      document.head.append(tag);
    }
  }
}

/** Without a name, its place goes, with the separator behind it. */
export function fillName(text: string, name: string | undefined): string {
  if (name === undefined) return text.replace(/\{songName\}(?: . )?/, "").trim();
  return text.replace("{songName}", () => name);
}

export const routeSEO = new RouteSEO({ title: "Quaver Mill" });
