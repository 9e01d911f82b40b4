/*
 * Puts the server together from its settings and hands out the means to start and stop it. The
 * store is opened first, since the services build on it; the connections and the maintenance get
 * those services, and the web application comes last with its hooks, error answers and routes.
 * Nothing listens until `listen` is called, and `stop` takes the parts down so that the store
 * closes after all that may use it.
 */
import websocket from "@fastify/websocket";
import fastify, { type FastifyInstance } from "fastify";
import { mkdirSync } from "node:fs";
import path from "node:path";
import { mostBytesAMessage } from "../types/DataMessages";
import { Accounts } from "./accounts/Accounts";
import { Limits } from "./accounts/Limits";
import { systemClock, type Clock } from "./Clock";
import { Connections } from "./connection/Connections";
import { clientBuild, type ClientBuild } from "./http/clientBuild";
import { addFiles } from "./http/files";
import { guardedFetch, type GuardedFetch } from "./http/guardedFetch";
import { addOutsidePages } from "./http/outsidePages";
import { addPages } from "./http/pages";
import { addReports } from "./http/reports";
import { consoleLog, type Log } from "./Log";
import type { Mailer } from "./mail/Mailer";
import { makeMailer } from "./mail/makeMailer";
import { Maintenance } from "./Maintenance";
import "./methods";
import type { Services } from "./Services";
import { folders as ownFolders, type Folders } from "./folders";
import type { Settings } from "./settings";
import { Store } from "./store/Store";

/**
 * Only the settings are required. The other parts have working defaults and can be replaced, for
 * example by a clock that a test moves.
 */
export interface ServerParts {
  settings: Settings;
  folders?: Folders;
  clock?: Clock;
  mailer?: Mailer;
  fetchOutside?: GuardedFetch;
  log?: Log;
}

export interface Server {
  services: Services;
  /** Gives the address it can be reached at. */
  listen(): Promise<string>;
  /** Takes no new calls, lets running ones end, closes the file. */
  stop(): Promise<void>;
}

export async function createServer(parts: ServerParts): Promise<Server> {
  const { settings, folders = ownFolders, clock = systemClock, log = consoleLog } = parts;
  // The folder has to exist before the store opens its file in it.
  mkdirSync(settings.dataFolder, { recursive: true });
  const store = new Store(path.join(settings.dataFolder, "app.db"), clock);
  const limits = new Limits(clock, (limit) => log.info("refused by limit", { limit }), settings.testNoLimits);
  const services: Services = {
    settings,
    folders,
    clock,
    store,
    limits,
    log,
    accounts: new Accounts(store, limits, settings.dataFolder),
    mailer: parts.mailer ?? makeMailer(settings, clock),
    fetchOutside: parts.fetchOutside ?? guardedFetch(settings.testFetchHosts),
  };

  const build = clientBuild(services);
  // `build.id` is passed as a function, not as a value, so the connections can notice a later
  // build.
  const connections = new Connections(services, build.id);
  const maintenance = new Maintenance(services);
  const app = await makeApp(services, connections, build);

  return {
    services,
    async listen() {
      await app.listen({ port: settings.port, host: settings.host });
      // Reached only when listening succeeded; a port in use rejects before maintenance starts.
      maintenance.start();
      const address = app.server.address();
      // With port 0 the system picks a free one, so the real number is read from the socket.
      const port = typeof address === "object" && address ? address.port : settings.port;
      return `http://${settings.host}:${port}`;
    },
    // The order counts. Background work ends first, then the connections wait for running calls,
    // and the store stays open until the application has closed, because those calls may still
    // read and write.
    async stop() {
      maintenance.stop();
      build.stop();
      await connections.stop();
      await app.close();
      store.close();
    },
  };
}

async function makeApp(
  services: Services,
  connections: Connections,
  build: ClientBuild,
): Promise<FastifyInstance> {
  const { settings, log } = services;
  // The framework's own log would write whole addresses, and those hold tokens.
  const app = fastify({ logger: false, trustProxy: settings.trustProxy });
  // Awaited before the routes are added, because the plugin has to be in place when a WebSocket
  // route is declared. A message above `maxPayload` ends its connection, and one below the
  // threshold of 8192 bytes goes out uncompressed.
  await app.register(websocket, {
    options: {
      maxPayload: mostBytesAMessage,
      // Every open page keeps its own buffers for both directions, so they are small.
      perMessageDeflate: {
        threshold: 8192,
        serverNoContextTakeover: true,
        clientNoContextTakeover: true,
        serverMaxWindowBits: 11,
        zlibDeflateOptions: { memLevel: 4, level: 3, chunkSize: 4096 },
        zlibInflateOptions: { chunkSize: 2048 },
      },
    },
  });
  app.addHook("onRequest", async (_request, reply) => {
    reply.header("Referrer-Policy", "same-origin").header("X-Content-Type-Options", "nosniff");
  });
  app.setErrorHandler((error: { statusCode?: number }, request, reply) => {
    // An ordinary exception carries no status and counts as 500. The page gets a fixed sentence
    // either way; the details go to the log alone.
    const status = error.statusCode ?? 500;
    const route = request.routeOptions.url ?? "unknown";
    if (status >= 500) log.error("request failed", error, { route, status });
    else log.info("request refused", { route, status });
    return reply
      .code(status)
      .type("text/plain")
      .send(status >= 500 ? "Something went wrong." : "Refused.");
  });
  app.setNotFoundHandler((_request, reply) =>
    reply.code(404).header("Cache-Control", "no-cache").type("text/plain").send("Not found"),
  );

  // `request.ip` follows `trustProxy`: with it on, the address comes from the forwarding header
  // and not from the proxy's own socket.
  app.get("/data", { websocket: true }, (socket, request) => connections.add(socket, request.ip));
  addOutsidePages(app, services);
  addReports(app, services);
  addPages(app, services);
  await addFiles(app, services, build);
  return app;
}
