/*
 * Runs the whole server inside a test, with a clock, mailer and log that the test can steer or
 * read. `startTestServer` prepares the folder and these parts, and its inner `start` creates a
 * server from them, both at first and on `restart`. Clock offset, mails, log lines and folder live
 * outside `start` and so outlast a restart, while `address` and `services` are set anew.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { newRecordId } from "../../types/newRecordId";
import { createServer, type Server, type ServerParts } from "../createServer";
import type { Log } from "../Log";
import type { Mail } from "../mail/Mailer";
import { readSettings } from "../settings";
import type { Services } from "../Services";
import type { NewUser } from "../store/Users";
import { TestPage } from "./TestPage";

export interface TestServer {
  address: string;
  /**
   * Replaced by `restart`, so take it from here each time instead of keeping a reference.
   */
  services: Services;
  /** Moves by hand, from the real time. */
  clock: { now(): number; advance(ms: number): void };
  mails: Mail[];
  /** Lines of the log, as JSON. */
  logged: string[];
  /** Opens a page, signed in as the user if one is given. */
  page(user?: string): Promise<TestPage>;
  /** Gives the id. */
  addUser(user?: Partial<NewUser>): string;
  /** Stops answering, until `restart`. */
  goOffline(): Promise<void>;
  /** Stops the server and starts it again on the same folder and port. */
  restart(): Promise<void>;
  /** Also removes the folder. */
  stop(): Promise<void>;
}

/** The real server in a temporary folder on a free port. */
export async function startTestServer(
  environment: Record<string, string> = {},
  parts: Partial<ServerParts> = {},
): Promise<TestServer> {
  const folder = mkdtempSync(path.join(tmpdir(), "quaver-mill-"));
  // Milliseconds added to the real time, which goes on running: after `advance(60000)` the clock
  // is a minute ahead.
  let ahead = 0;
  const clock = { now: () => Date.now() + ahead, advance: (ms: number) => void (ahead += ms) };
  const mails: Mail[] = [];
  const logged: string[] = [];
  const log: Log = {
    info: (event, fields) => void logged.push(JSON.stringify({ event, ...fields })),
    error: (event, error, fields) =>
      void logged.push(JSON.stringify({ event, error: String(error), ...fields })),
  };
  const pages: TestPage[] = [];
  let server: Server;
  let isOffline = false;

  const start = async (port: string) => {
    // The test's variables come last and may override folder and port, just as `parts` may
    // override clock, mailer or log below.
    const settings = readSettings({ DATA_DIR: folder, PORT: port, ...environment });
    const mailer = { send: async (mail: Mail) => void mails.push(mail) };
    server = await createServer({ settings, clock, mailer, log, ...parts });
    // `test` is declared further down, which works because `start` first runs after that
    // declaration.
    test.address = await server.listen();
    test.services = server.services;
  };

  const test: TestServer = {
    address: "",
    services: undefined as unknown as Services,
    clock,
    mails,
    logged,
    async page(user) {
      const { store } = test.services;
      // Without a user there is no token, and the page connects as a guest.
      const token = user && store.change(() => store.signIns.add(user));
      const page = new TestPage(test.address, token);
      pages.push(page);
      await page.connect();
      return page;
    },
    addUser(user) {
      const _id = user?._id ?? newRecordId();
      const { store } = test.services;
      // The defaults yield to what the test gives. `_id` comes last, so that an explicit undefined
      // in `user` can't displace the generated one.
      store.change(() =>
        store.users.insert({
          email: `${_id.toLowerCase()}@example.org`,
          firstName: "Ada",
          lastName: "Lark",
          ...user,
          _id,
        }),
      );
      return _id;
    },
    async goOffline() {
      await server.stop();
      isOffline = true;
    },
    async restart() {
      // After `goOffline` the server has already stopped and must not be stopped again.
      if (!isOffline) await server.stop();
      isOffline = false;
      // Takes the port from the old address, so that pages opened before can connect again with
      // the address they hold.
      await start(new URL(test.address).port);
    },
    async stop() {
      for (const page of pages) page.drop();
      await server.stop();
      // Only after the server has stopped, as it keeps its files in this folder.
      rmSync(folder, { recursive: true, force: true });
    },
  };
  // Port 0 lets the system choose a free one; `listen` then gives the actual address.
  await start("0");
  return test;
}
