/*
 * Checks that a write the server has answered survives a sudden end of its process. Users are put
 * into the database file before the first start; pages then insert songs until the process is
 * killed, and a second process on the same folder is asked for them. At the end that process is
 * stopped in the regular way and the file itself is examined.
 */
import { spawn, type ChildProcess } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, expect, test } from "vitest";
import { systemClock } from "./Clock";
import { Store } from "./store/Store";
import { songRecord } from "./testing/songRecord";
import { TestPage } from "./testing/TestPage";

const folder = mkdtempSync(path.join(tmpdir(), "quaver-mill-"));
const children: ChildProcess[] = [];
// Also covers a test that fails halfway and leaves its server running.
afterAll(() => {
  for (const child of children) child.kill("SIGKILL");
  rmSync(folder, { recursive: true, force: true });
});

/** Runs the server as a process of its own. */
async function start(): Promise<{ child: ChildProcess; address: string; ended: Promise<number | null> }> {
  // The environment holds just these three variables, so settings of the machine do not leak in.
  // Port 0 avoids clashes, which is why the address has to be read from the output.
  const child = spawn(process.execPath, ["--import", "tsx", path.join(import.meta.dirname, "start.ts")], {
    env: { PATH: process.env.PATH, PORT: "0", DATA_DIR: folder },
    stdio: ["ignore", "pipe", "inherit"],
  });
  children.push(child);
  // Listened for from the beginning, so that an early end is not missed.
  const ended = new Promise<number | null>((resolve) => child.on("exit", resolve));
  const address = await new Promise<string>((resolve, reject) => {
    let output = "";
    // Output can arrive in pieces, so it is gathered before the search.
    child.stdout!.on("data", (text) => {
      output += text;
      const found = /Quaver Mill is at (\S+)/.exec(output);
      if (found) resolve(found[1]!);
    });
    // Matters only when the process ends before it has named its address. Once the promise is
    // resolved, this rejection changes nothing.
    void ended.then((code) => reject(new Error(`Ended with ${code}: ${output}`)));
  });
  return { child, address, ended };
}

/**
 * Opens the database file directly. The test does this only while no server process is running:
 * before the first start and after the last end.
 */
function withStore<T>(read: (store: Store) => T): T {
  const store = new Store(path.join(folder, "app.db"), systemClock);
  try {
    return read(store);
  } finally {
    store.close();
  }
}

test("killed while 50 pages write, the server has every answered write when it starts again", async () => {
  const tokens = withStore((store) =>
    Array.from({ length: 50 }, (_, index) => {
      const _id = `user${index}`;
      return store.change(() => {
        store.users.insert({ _id, email: `${_id}@example.org`, firstName: "Ada", lastName: "Lark" });
        return store.signIns.add(_id);
      });
    }),
  );

  const { child, address, ended } = await start();
  const answered: string[] = [];
  // The loops have no end of their own and stop when a call fails because the server is gone.
  // `allSettled` takes these failures as expected.
  const writers = Promise.allSettled(
    tokens.map(async (token) => {
      const page = new TestPage(address, token);
      await page.connect();
      // An id is added only once the answer has come, so the list holds nothing that was still
      // under way at the kill.
      for (;;) answered.push(await page.call<string>("songs.insert", songRecord()));
    }),
  );
  while (answered.length < 1000) await new Promise((resolve) => setTimeout(resolve, 5));
  // SIGKILL cannot be caught, so none of the server's code for stopping gets to run.
  child.kill("SIGKILL");
  await ended;
  // After this no page can add to `answered`, so the list asked for and the length compared below
  // are the same.
  await writers;

  const again = await start();
  const page = new TestPage(again.address);
  await page.connect();
  const { songs } = await page.call<{ songs: unknown[] }>("songs.fetchMultiple", answered);
  expect(songs).toHaveLength(answered.length);
  again.child.kill("SIGTERM");
  // A code of 0 shows that the signal was handled; a process ended by the signal itself would give
  // null.
  expect(await again.ended).toBe(0);
  expect(withStore((store) => store.row("PRAGMA integrity_check"))).toEqual({ integrity_check: "ok" });
});
