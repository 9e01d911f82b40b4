/*
 * Runs one operator command from the command line on the server's own database and prints its
 * result. It opens the store directly, without a running server, and passes on only the services
 * that commands need.
 */
import { existsSync } from "node:fs";
import path from "node:path";
import { MethodError } from "../types/MethodError";
import { systemClock } from "./Clock";
import { consoleLog } from "./Log";
import { makeMailer } from "./mail/makeMailer";
import { CommandError, runCommand } from "./operatorCommands";
import { readSettings } from "./settings";
import { Store } from "./store/Store";

const settings = readSettings();
const file = path.join(settings.dataFolder, "app.db");
if (!existsSync(file)) {
  console.error(`There is no database at ${file}. Start the server first, or set DATA_DIR.`);
  process.exit(1);
}
const store = new Store(file, systemClock);
try {
  const services = { settings, store, mailer: makeMailer(settings, systemClock), log: consoleLog };
  console.log(await runCommand(services, process.argv.slice(2)));
} catch (error) {
  // Expected failures print just their message, others the whole error with its stack.
  const expected = error instanceof CommandError || error instanceof MethodError;
  console.error(expected ? error.message : error);
  // Unlike process.exit, this lets the finally block close the store.
  process.exitCode = 1;
} finally {
  store.close();
}
