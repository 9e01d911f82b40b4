/*
 * Every hour clears old entries out of the store and then sees to the day's backup. `start` does a
 * first round at once; `stop` ends only the timer, so a round under way runs on. The first
 * successful round of a UTC day makes the file, and later ones find it there.
 */
import { mkdirSync, readdirSync, renameSync, rmSync } from "node:fs";
import path from "node:path";
import type { Services } from "./Services";

const hour = 3600_000;
const keptBackups = 7;

/** Daily backups, and forgetting what has run out. */
export class Maintenance {
  private timer: NodeJS.Timeout | undefined;

  constructor(private readonly services: Services) {}

  start(): void {
    void this.work();
    this.timer = setInterval(() => void this.work(), hour);
  }

  stop(): void {
    clearInterval(this.timer);
  }

  private async work(): Promise<void> {
    const { store, clock, log, settings } = this.services;
    try {
      store.change(() => {
        store.calls.forgetOld();
        store.codes.forgetOld();
        store.tokens.forgetExpired();
        store.signIns.forgetExpired();
      });
      await makeDailyBackup(store, path.join(settings.dataFolder, "backups"), clock.now());
    } catch (error) {
      // Nothing awaits `work`, so a failure ends here and the next hour tries again.
      log.error("maintenance failed", error);
    }
  }
}

type Backup = { backupTo(file: string): Promise<void> };

/** Makes today's backup unless it exists, and keeps the last ones. */
export async function makeDailyBackup(store: Backup, folder: string, now: number): Promise<void> {
  mkdirSync(folder, { recursive: true });
  const file = path.join(folder, `${new Date(now).toISOString().slice(0, 10)}.db`);
  // The strict pattern keeps unfinished copies and other files from being counted or deleted.
  const daily = () => readdirSync(folder).filter((name) => /^\d{4}-\d\d-\d\d\.db$/.test(name));
  if (!daily().includes(path.basename(file))) await makeBackup(store, file);
  // ISO dates sort by age as text: of eight files the oldest goes, of seven or fewer none.
  for (const name of daily().sort().slice(0, -keptBackups)) rmSync(path.join(folder, name));
}

/** The file appears under its name only when it is whole. */
export async function makeBackup(store: Backup, file: string): Promise<void> {
  const unfinished = `${file}.unfinished`;
  // An interrupted run may have left one behind.
  rmSync(unfinished, { force: true });
  await store.backupTo(unfinished);
  renameSync(unfinished, file);
}
