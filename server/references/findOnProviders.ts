/*
 * Asks a resolver service where else the music behind a link can be found and shapes the answer
 * for a link description. The answer is checked against a schema, then each platform known to
 * `providerInfo` is matched with its link and with the record that the link names. Any failure on
 * the way gives undefined, so a caller can go on without this extra.
 */
import { z } from "zod";
import { providerInfo } from "../../imports/references/providerInfo";
import type { LinkDescription, LinkOnProvider } from "../../types/LinkDescription";
import type { GuardedFetch } from "../http/guardedFetch";

/** What the resolver answers: links by platform, each naming the record with its title. */
const Answer = z.object({
  entityUniqueId: z.string(),
  linksByPlatform: z.record(z.string(), z.object({ url: z.url(), entityUniqueId: z.string() })),
  entitiesByUniqueId: z.record(
    z.string(),
    z.object({
      title: z.string().default(""),
      artistName: z.string().default(""),
      thumbnailUrl: z.url().optional(),
    }),
  ),
});

/** Asks the resolver for the same music on other platforms; nothing when it knows none or does not answer. */
export async function findOnProviders(
  url: string,
  fetchOutside: GuardedFetch,
  resolverUrl: string,
): Promise<Pick<LinkDescription, "providers" | "originalProvider"> | undefined> {
  try {
    const request = new URL(resolverUrl);
    // Setting it as a parameter encodes the link and keeps other parameters that the resolver
    // address may already have.
    request.searchParams.set("url", url);
    const { status, text } = await fetchOutside(request.href);
    if (status !== 200) return undefined;
    // The schema takes the answer as a whole: a single malformed link makes it throw, and the
    // result is then undefined.
    const { entityUniqueId, linksByPlatform, entitiesByUniqueId } = Answer.parse(JSON.parse(text));
    const providers: Record<string, LinkOnProvider> = {};
    let originalProvider: string | undefined;
    // Going through the known platforms, not the answer, drops the others and fixes the order of
    // the result.
    for (const provider of Object.keys(providerInfo)) {
      const link = linksByPlatform[provider];
      // A link may name a record that the answer does not hold. Such a platform is left out.
      const entity = link && entitiesByUniqueId[link.entityUniqueId];
      if (!entity) continue;
      providers[provider] = {
        url: link.url,
        ...entity,
        ...(provider === "youtube" && { channelName: entity.artistName }),
      };
      // Several platforms can share the record of the given link. `??=` keeps the first of them in
      // the order of `providerInfo`.
      if (link.entityUniqueId === entityUniqueId) originalProvider ??= provider;
    }
    return Object.keys(providers).length > 0 ? { providers, originalProvider } : undefined;
  } catch {
    return undefined;
  }
}
