/*
 * Finds a title, and where possible an artist and matching links elsewhere, for a link that a user
 * has given. The address is first put into web form; then the page itself is read and the resolver
 * is asked, both through the guarded fetch. What they find is laid over a description that has
 * just the address. Only an address refused by the guard ends in an error.
 */
import { MethodError } from "../../types/MethodError";
import type { LinkDescription } from "../../types/LinkDescription";
import { RefusedAddress, type GuardedFetch } from "../http/guardedFetch";
import { textOfMarkup } from "../http/textOfMarkup";
import { findOnProviders } from "./findOnProviders";

/** Reads the page to name it. A page that cannot be read is named by its address. */
export async function describeLink(
  given: string,
  fetchOutside: GuardedFetch,
  resolverUrl: string,
): Promise<LinkDescription> {
  const url = webAddress(given.trim());
  // Both run at once, and neither waits for the other's result. Without a resolver address the
  // second is skipped.
  const [page, providers] = await Promise.all([
    readPage(url, fetchOutside),
    resolverUrl ? findOnProviders(url, fetchOutside, resolverUrl) : undefined,
  ]);
  // Later parts win: the address serves as title until the page supplies one. This works because
  // `namesIn` leaves out members it has no text for.
  return { url, title: url, ...page, ...providers };
}

/** "spotify:track:…" names the same as a web page of the service. */
function webAddress(url: string): string {
  // "spotify:track:abc" splits into three parts and becomes an address ending in /track/abc. An
  // ordinary web address begins with another scheme and passes unchanged.
  const [scheme, kind, id] = url.split(":");
  return scheme!.toLowerCase() === "spotify" && kind && id
    ? `https://open.spotify.com/${encodeURIComponent(kind)}/${encodeURIComponent(id)}`
    : url;
}

async function readPage(url: string, fetchOutside: GuardedFetch) {
  try {
    const { status, type, text } = await fetchOutside(url);
    // The title of an error page would name the error and not the music, so a status from 400 on
    // counts as unread.
    return status < 400 && type.includes("html") ? namesIn(text) : undefined;
  } catch (error) {
    if (error instanceof RefusedAddress)
      throw new MethodError("bad-request", "That link can’t be used. Please check it.");
    return undefined;
  }
}

function namesIn(html: string): { title?: string; artist?: string } {
  // Names are put in small letters for the lookups below. When a page repeats a name, the last tag
  // counts.
  const metas = new Map(
    [...html.matchAll(/<meta\s[^>]*>/gi)].map(([tag]) => [
      (attribute(tag, "property") ?? attribute(tag, "name"))?.toLowerCase(),
      attribute(tag, "content"),
    ]),
  );
  const title = readable(metas.get("og:title") ?? /<title[^>]*>([^<]*)/i.exec(html)?.[1]);
  const artist = readable(metas.get("author"));
  return { ...(title && { title }), ...(artist && { artist }) };
}

/**
 * The three groups stand for double quotes, single quotes and no quotes. The space required before
 * the name keeps "data-content" from passing as "content". The name goes into the pattern as it
 * is, so it must be a plain word.
 */
function attribute(tag: string, name: string): string | undefined {
  const match = new RegExp(`\\s${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)'|([^\\s>]+))`, "i").exec(tag);
  return match?.[1] ?? match?.[2] ?? match?.[3];
}

/**
 * Nothing given becomes an empty string, which the caller drops. The cut to 300 characters comes
 * last, so runs of spaces do not use up the length.
 */
function readable(markup = ""): string {
  return textOfMarkup(markup).replace(/\s+/g, " ").trim().slice(0, 300);
}
