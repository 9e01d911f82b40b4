/*
 * Serves small documents whose texts are put together once, when the routes are added, and then
 * sent from memory. A changed file or setting shows only after a restart, and a file that can't be
 * read makes `addPages` throw instead of failing a later request.
 */
import type { FastifyInstance } from "fastify";
import { readFileSync } from "node:fs";
import path from "node:path";
import type { Services } from "../Services";
import { fillPage } from "./page";

/**
 * Found from this module's place, not from the folder the process was started in.
 */
const documents = path.join(import.meta.dirname, "documents");

const manifest = {
  name: "Quaver Mill",
  short_name: "Quaver Mill",
  description: "Plays chord charts with a virtual band, for practice.",
  start_url: "/app",
  scope: "/app",
  display: "standalone",
  theme_color: "#265C86",
  background_color: "#fafafa",
  icons: [192, 512].map((size) => ({
    src: `/images/icons/app-${size}.png`,
    sizes: `${size}x${size}`,
    type: "image/png",
    purpose: "any",
  })),
};

/** Small documents beside the client's page. */
export function addPages(app: FastifyInstance, { settings, folders }: Services): void {
  // `no-cache` lets a browser keep a copy but makes it ask before using it.
  const serve = (route: string, type: string, text: string) =>
    app.get(route, (_request, reply) => reply.header("Cache-Control", "no-cache").type(type).send(text));
  const html = "text/html; charset=utf-8";
  const read = (folder: string, name: string) => readFileSync(path.join(folder, name), "utf8");

  serve("/manifest.webmanifest", "application/manifest+json", JSON.stringify(manifest));
  // The replacement is a function because "$" in a plain replacement string has a special meaning;
  // "&" is escaped for XML.
  serve(
    "/opensearch.xml",
    "application/opensearchdescription+xml",
    read(documents, "opensearch.xml").replace("{site}", () => settings.rootUrl.replaceAll("&", "&amp;")),
  );
  serve("/disablesw", html, read(documents, "disablesw.html"));
  serve("/typeform-survey.html", html, fillPage(read(documents, "survey.html"), settings.client));
  serve("/terms-document.html", html, read(folders.content, "legal/terms.html"));
  serve(
    "/privacy-policy.json",
    "application/json",
    JSON.stringify({ content: read(folders.content, "legal/privacy.html") }),
  );
}
