/*
 * Starts the server as a child process on a prefilled temporary folder, opens a thousand pages
 * against it and measures how long a write on one page takes to show up on another. The pages are
 * opened one after the other, then the idle memory is read, and only then do the writers run, all
 * at once.
 */
import { execFileSync, spawn } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { systemClock } from "../server/Clock";
import { Store } from "../server/store/Store";
import { songRecord } from "../server/testing/songRecord";
import { TestPage } from "../server/testing/TestPage";

export const name = "Data connection";

const pages = 1000;
const writers = 20;
const writesEach = 100;
const pauseMs = 100;
const songsEach = 30;
const publicSongs = 300;
const subscriptions = [
  "songs.public",
  "songs.private",
  "medleys",
  "songLists",
  "songUserAttributes",
  "announcements",
];

/** 1,000 open pages, each with its library; 20 write, and each write is awaited on another page of the same user. */
export async function run(): Promise<void> {
  const folder = mkdtempSync(path.join(tmpdir(), "quaver-mill-bench-"));
  // fill closes its store before the server is started on the same folder.
  const tokens = fill(folder);
  const server = spawn(
    process.execPath,
    ["--import", "tsx", path.join(import.meta.dirname, "../server/start.ts")],
    {
      env: { PATH: process.env.PATH, PORT: "0", DATA_DIR: folder },
      stdio: ["ignore", "pipe", "inherit"],
    },
  );
  try {
    const address = await new Promise<string>((resolve) =>
      server.stdout.on("data", (text) => {
        const found = /Quaver Mill is at (\S+)/.exec(String(text));
        if (found) resolve(found[1]!);
      }),
    );
    const open: TestPage[] = [];
    // The first users have two pages: one writes, the other watches.
    for (let index = 0; index < pages; index++)
      open.push(await openPage(address, tokens[index % tokens.length]!));
    const idle = memoryOf(server.pid!);

    // There are 980 tokens for 1,000 pages, so pages 980 to 999 wrap around to the users of pages
    // 0 to 19: writer 3 is watched on page 983. The 20 lists of 100 times are flattened into one
    // of 2,000.
    const times = (
      await Promise.all(
        open.slice(0, writers).map((page, index) => write(page, open[tokens.length + index]!)),
      )
    ).flat();
    times.sort((a, b) => a - b);
    // Of 2,000 sorted times, 0.5 picks index 1000 and 0.99 index 1980; part has to stay below 1.
    const at = (part: number) => times[Math.floor(times.length * part)]!.toFixed(1);
    console.log(`${pages} pages, ${writers} writing, ${times.length} writes`);
    console.log(
      `From a write to its arrival: median ${at(0.5)} ms, 99th percentile ${at(0.99)} ms (aim: under 50 ms)`,
    );
    console.log(
      `Memory of the server: ${idle} MB idle, ${memoryOf(server.pid!)} MB after (aim: under 300 MB)`,
    );
    for (const page of open) page.drop();
  } finally {
    server.kill();
    // The folder is deleted only after the process has exited, as it may use its files until then.
    await new Promise((resolve) => server.on("exit", resolve));
    rmSync(folder, { recursive: true });
  }
}

function fill(folder: string): string[] {
  const store = new Store(path.join(folder, "app.db"), systemClock);
  const addSongs = (count: number, userId?: string) => {
    for (let index = 0; index < count; index++) {
      const { _id, ...content } = songRecord({ name: `Song ${index}` });
      const now = new Date();
      // Without a user the spread adds nothing, so the record has no userId key at all.
      store.songs.insert({ _id: _id!, ...(userId && { userId }), createdAt: now, updatedAt: now }, content);
    }
  };
  // One change spans all the inserts: 300 songs without a user and 30 for each of 980 users,
  // 29,700 together.
  const tokens = store.change(() => {
    addSongs(publicSongs);
    return Array.from({ length: pages - writers }, (_, index) => {
      const _id = `user${index}`;
      store.users.insert({ _id, email: `${_id}@example.org`, firstName: "Ada", lastName: "Lark" });
      addSongs(songsEach, _id);
      return store.signIns.add(_id);
    });
  });
  store.close();
  return tokens;
}

async function openPage(address: string, token: string): Promise<TestPage> {
  const page = new TestPage(address, token);
  await page.connect();
  // Ids count from 1 in the order of the list, which makes songs.private number 2. write relies on
  // that with copyOf(2), so reordering the list breaks it.
  await Promise.all(subscriptions.map((each, index) => page.subscribe(index + 1, each)));
  page.messages = [];
  return page;
}

/** Gives the milliseconds from each write to its arrival. */
async function write(page: TestPage, watcher: TestPage): Promise<number[]> {
  const times: number[] = [];
  for (let count = 0; count < writesEach; count++) {
    // Waits 50 to 150 ms, so that the writers don't fall into step.
    await new Promise((resolve) => setTimeout(resolve, pauseMs * (0.5 + Math.random())));
    const song = songRecord();
    const start = performance.now();
    // Not awaited yet, so the time covers the way to the watcher rather than the answer to the
    // writer. The answer is awaited after the clock is read, which keeps each writer to one write
    // at a time.
    const answered = page.call("songs.insert", song);
    await watcher.until(() => watcher.copyOf(2).has(song._id));
    times.push(performance.now() - start);
    await answered;
  }
  return times;
}

function memoryOf(process: number): number {
  // ps gives the resident size in units of 1024 bytes, so the division yields MB.
  return Math.round(Number(execFileSync("ps", ["-o", "rss=", "-p", String(process)])) / 1024);
}
