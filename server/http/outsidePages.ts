/*
 * Adds two GET routes that share one course: the address from the query must be on a host of the
 * route, the use is counted for the caller's IP, and then the markup is made. The player is built
 * from the address alone, while lyrics are fetched and reduced to text.
 */
import type { FastifyInstance, FastifyRequest } from "fastify";
import { isOnHost, referenceHosts } from "../../imports/references/referenceHosts";
import { MethodError } from "../../types/MethodError";
import type { Services } from "../Services";
import { lyricsMarkup } from "./lyricsMarkup";

/**
 * Whatever isn't `soundcloud` counts as a lyrics host, so an entry added to `referenceHosts` is at
 * once open to `/fetch-lyrics`.
 */
const { soundcloud, ...lyricsHosts } = referenceHosts;

/** Markup of players and lyrics pages. It is built here: no markup of other sites reaches the client. */
export function addOutsidePages(app: FastifyInstance, { limits, fetchOutside }: Services): void {
  const serve = (route: string, hosts: string[], markupOf: (url: string) => string | Promise<string>) =>
    app.get(route, async (request, reply) => {
      const url = addressIn(request);
      if (!hosts.some((host) => isOnHost(url, host)))
        return reply.code(400).type("text/plain").send("This address is not supported.");
      try {
        // Stands inside the `try`, so a `MethodError` thrown here is answered with 429.
        limits.use("fetching", request.ip);
        return reply.type("text/html; charset=utf-8").send(await markupOf(url));
      } catch (error) {
        // Other failures, such as a timeout or a page that isn't 200, become 502.
        const status = error instanceof MethodError ? 429 : 502;
        return reply.code(status).type("text/plain").send("This page could not be read.");
      }
    });

  serve("/fetch-oembed", [soundcloud], (url) => {
    // The whole address is encoded into one parameter; its own "&" becomes `%26` and can't add
    // parameters to the player.
    const player = `https://w.${soundcloud}/player/?auto_play=true&visual=true&url=${encodeURIComponent(url)}`;
    return `<iframe width="100%" height="100%" frameborder="0" allow="autoplay" src="${player.replaceAll("&", "&amp;")}"></iframe>`;
  });

  serve("/fetch-lyrics", Object.values(lyricsHosts), async (url) => {
    const page = await fetchOutside(url);
    if (page.status !== 200) throw new Error(`Answered with ${page.status}`);
    return lyricsMarkup(page.text);
  });
}

function addressIn(request: FastifyRequest): string {
  // A parameter that is given twice arrives as an array, hence the check of the type.
  const { url } = request.query as { url?: unknown };
  return typeof url === "string" ? url : "";
}
