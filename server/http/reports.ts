/*
 * Adds two POST routes that take a body as raw bytes, whatever its type. With an address set, the
 * body is sent on and the answer there becomes the answer here. Without one, it is appended to a
 * file for its day and kind, after old files are removed and the rest is measured.
 */
import type { FastifyInstance } from "fastify";
import { appendFile, mkdir, readdir, rm, stat } from "node:fs/promises";
import path from "node:path";
import type { Services } from "../Services";

const keepDays = 30;
/**
 * 104,857,600 bytes, for all files of the folder together.
 */
const mostBytes = 100 * 2 ** 20;

/** Usage events and error reports: passed to the address that is set, else kept in a folder. */
export function addReports(server: FastifyInstance, { settings, clock, log }: Services): void {
  const folder = path.join(settings.dataFolder, "reports");

  // In a scope of its own, because only here bodies are taken as they come.
  void server.register(async (app) => {
    // Fastify's own parsers would turn JSON into objects and refuse broken JSON; here the bytes
    // have to stay as they were sent.
    app.removeAllContentTypeParsers();
    app.addContentTypeParser("*", { parseAs: "buffer" }, (_request, body, done) => done(null, body));

    const serve = (route: string, kind: string, address: string, bodyLimit: number) =>
      app.post(route, { bodyLimit }, async (request, reply) => {
        // A request without a body leaves `request.body` undefined.
        const body = (request.body as Buffer | undefined) ?? Buffer.alloc(0);
        if (address) {
          // A redirect, a timeout or a failed connection rejects and so fails the request; the
          // report is not put into the folder instead.
          const answer = await fetch(address, {
            method: "POST",
            headers: { "content-type": request.headers["content-type"] ?? "text/plain" },
            body: new Uint8Array(body),
            redirect: "error",
            signal: AbortSignal.timeout(10_000),
          });
          return reply
            .code(answer.status)
            .type("text/plain")
            .send(await answer.text());
        }
        // The day is that of UTC, such as `1970-01-01` for a clock at 0.
        const day = new Date(clock.now()).toISOString().slice(0, 10);
        // Must come before the cleaning, since `readdir` fails on a missing folder.
        await mkdir(folder, { recursive: true });
        // A report that doesn't fit is dropped with a log line, and the sender still gets a normal
        // answer.
        if ((await sizeAfterCleaning(folder, clock.now())) + body.length <= mostBytes)
          await appendFile(path.join(folder, `${day}-${kind}.txt`), Buffer.concat([body, Buffer.from("\n")]));
        else log.info("report dropped", { kind });
        return reply.type("application/json").send({});
      });

    serve("/a2", "usage", settings.analyticsUrl, 200_000);
    serve("/centri", "errors", settings.errorsUrl, 5_000_000);
  });
}

async function sizeAfterCleaning(folder: string, now: number): Promise<number> {
  let size = 0;
  for (const name of await readdir(folder)) {
    const file = path.join(folder, name);
    const { mtimeMs, size: bytes } = await stat(file);
    // Age counts from the last write: a file goes once that is more than 30 days back, and its
    // bytes are then left out of the sum.
    if (mtimeMs < now - keepDays * 24 * 3600_000) await rm(file, { force: true });
    else size += bytes;
  }
  return size;
}
