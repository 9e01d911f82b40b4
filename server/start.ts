/*
 * Starts the server process: reads the settings, creates the server, loads the songs that come
 * with it, and listens. It then waits for a signal to stop.
 */
import path from "node:path";
import { loadDemoData } from "./content/loadDemoData";
import { loadSongFiles } from "./content/loadSongFiles";
import { createServer } from "./createServer";
import { folders } from "./folders";
import { consoleLog } from "./Log";
import { readSettings } from "./settings";

const settings = readSettings();
const server = await createServer({ settings });
// Loaded before `listen`, so the songs are there when the first page connects.
loadSongFiles(server.services, path.join(folders.content, "songs"));
if (settings.demo) loadDemoData(server.services.store);
const address = await server.listen();
consoleLog.info("started", { address });
// The start test searches the output for this wording to learn the address, so the two must change
// together.
console.log(`\nQuaver Mill is at ${settings.development ? settings.rootUrl : address}`);
if (!settings.smtpUrl) console.log(`Mails are written to ${path.join(settings.dataFolder, "outbox")}\n`);

let stopping = false;
for (const signal of ["SIGINT", "SIGTERM"] as const)
  process.on(signal, async () => {
    // A second signal during the stop is ignored, so `server.stop` runs once and can finish.
    if (stopping) return;
    stopping = true;
    consoleLog.info("stopping", { signal });
    await server.stop();
    process.exit(0);
  });
