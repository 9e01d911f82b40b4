/*
 * Runs operator commands against the file of a running test server, through a second store, and
 * watches the effects from connected pages and in the mails. The tests share the server and its
 * accounts, and the later ones build on that. Changes made by the second store reach pages with
 * some delay, hence the waiting with `until`.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { systemClock } from "./Clock";
import { runCommand } from "./operatorCommands";
import { Store } from "./store/Store";
import { startTestServer, type TestServer } from "./testing/startTestServer";

const folder = mkdtempSync(path.join(tmpdir(), "quaver-mill-"));
let server: TestServer;
let ownStore: Store;
let command: (...words: string[]) => Promise<string>;

beforeAll(async () => {
  server = await startTestServer();
  const { services } = server;
  // As from another process: the running server only sees that the file has changed.
  ownStore = new Store(services.store.file, systemClock);
  // Everything but the store is the server's own, so mails sent by a command turn up in
  // `server.mails`.
  command = (...words) => runCommand({ ...services, store: ownStore }, words);
});
afterAll(async () => {
  ownStore.close();
  await server.stop();
  rmSync(folder, { recursive: true });
});

test("roles and announcements reach open pages of the running server", async () => {
  const id = server.addUser({ email: "ann@example.org" });
  const page = await server.page(id);
  await page.subscribe(1, "announcements");
  // Typed with a capital on purpose: the command must find the account that was added in small
  // letters.
  await command("role", "Ann@example.org", "metrics");
  // The call below depends on the role, so the test first waits until the page's copy of the
  // record shows it.
  await page.until(() => JSON.stringify(page.copyOf(0).get(id)).includes("metrics"));
  // An empty list is a success here. It shows that the role opened the call, although nobody has
  // reported a visit.
  expect(await page.call("getMonthlyActiveUsers")).toEqual([]);
  await command("role", "ann@example.org", "-metrics");
  await expect(page.call("getMonthlyActiveUsers")).rejects.toMatchObject({ error: "unauthorized" });

  const file = path.join(folder, "news.json");
  writeFileSync(file, JSON.stringify({ title: "News", message: "Hello", hideAt: "2999-01-01" }));
  // The id is the only run of 17 word characters in the answer; "Published" has just 9.
  const announced = /\w{17}/.exec(await command("announce", file))![0];
  await page.until(() => page.copyOf(1).has(announced));
  // The file held the date as text; the page must receive it as a date.
  expect(page.copyOf(1).get(announced)).toMatchObject({ message: "Hello", hideAt: new Date("2999-01-01") });
  await command("announce", "end", announced);
  // Ending sets the hiding time to now, and the announcement must then leave the pages that show
  // it.
  await page.until(() => page.copyOf(1).size === 0);
});

test("a mailed link confirms an address; a backup can be opened", async () => {
  const id = server.addUser({ email: "bob@example.org" });
  await command("verify", "bob@example.org");
  const token = /\/verify-email\/([\w-]+)/.exec(server.mails.at(-1)!.text)![1];
  const page = await server.page();
  expect(await page.call("accounts.verifyEmail", { token })).toMatchObject({ userId: id });
  // The same token a second time must fail, since confirming an address uses it up.
  await expect(page.call("accounts.verifyEmail", { token })).rejects.toMatchObject({
    reason: "Verify email link expired",
  });

  const copy = path.join(folder, "copy.db");
  await command("backup", copy);
  const store = new Store(copy, systemClock);
  expect(store.users.find(id)).toEqual(server.services.store.users.find(id));
  store.close();
});

// The row with "king" needs the account that the first test added, because the address is looked
// up before the role. "constructor" must lead to the list of commands, not to something inherited.
test.each([
  [["role", "nobody@example.org", "admin"], "No account has the address nobody@example.org"],
  [["role", "ann@example.org", "king"], 'There is no role "king"'],
  [["constructor"], "Commands:"],
  [[], "Commands:"],
])("%j is refused with a reason", async (words, reason) => {
  await expect(command(...words)).rejects.toThrow(reason);
});
