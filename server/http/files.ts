import statics from "@fastify/static";
import type { FastifyInstance, FastifyRequest } from "fastify";
import { mkdirSync } from "node:fs";
import { readFile } from "node:fs/promises";
import path from "node:path";
import type { Services } from "../Services";
import type { ClientBuild } from "./clientBuild";
import { fillPage } from "./page";

const year = 365 * 24 * 3600;

/** The client's page and files, and the audio packages. */
export async function addFiles(
  app: FastifyInstance,
  { settings, folders }: Services,
  build: ClientBuild,
): Promise<void> {
  mkdirSync(folders.sounds, { recursive: true });
  await app.register(statics, {
    root: folders.client,
    serve: false,
    cacheControl: false,
    dotfiles: "ignore",
    // The build leaves a packed copy beside each file worth it.
    preCompressed: true,
  });

  // A rebuilt package keeps its name, so pages ask each time and are answered by its tag.
  app.get("/audio/*", (request, reply) =>
    reply
      .header("Access-Control-Allow-Origin", "*")
      .header("Cache-Control", "no-cache")
      .sendFile(fileOf(request), folders.sounds),
  );

  // These names change with the content.
  app.get("/assets/*", (request, reply) =>
    reply
      .header("Cache-Control", `public, max-age=${year}, immutable`)
      .header("Vary", "Accept-Encoding")
      .sendFile(`assets/${fileOf(request)}`),
  );

  app.get("/*", async (request, reply) => {
    reply.header("Cache-Control", "no-cache");
    const file = fileOf(request);
    // The sound loader would read a page as a package, so a missing file never gets the page.
    if (path.basename(file).includes(".")) return reply.header("Vary", "Accept-Encoding").sendFile(file);
    const page = await readFile(path.join(folders.client, "index.html"), "utf8").catch(() => null);
    if (page === null) return reply.code(503).type("text/plain").send("The client has not been built yet.");
    return reply
      .type("text/html; charset=utf-8")
      .send(fillPage(page, { ...settings.client, build: build.look() }));
  });
}

function fileOf(request: FastifyRequest): string {
  return (request.params as { "*": string })["*"];
}
