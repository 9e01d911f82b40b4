/*
 * Tests the store against real SQLite files: how changes are told and rolled back, the refusal of
 * newer files, and the daily backups. Each test gets a new folder with an empty store, which is
 * closed and removed afterwards.
 */
import Sqlite from "better-sqlite3";
import { mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { systemClock } from "../Clock";
import { makeDailyBackup } from "../Maintenance";
import { Store } from "./Store";

let folder: string;
let store: Store;
beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), "quaver-mill-"));
  store = new Store(path.join(folder, "app.db"), systemClock);
});
afterEach(() => {
  // Closed first, since some systems refuse to delete a file that is still open.
  store.close();
  rmSync(folder, { recursive: true });
});

/**
 * The address follows from the id, so adding the same id twice breaks the UNIQUE rules.
 */
const addUser = (_id: string) =>
  store.users.insert({ _id, email: `${_id}@example.org`, firstName: "Ada", lastName: "Lark" });

test("a change is told once and whole, and not at all when it fails", () => {
  const told: string[][] = [];
  store.onChange((touched) => void told.push([...touched.get("users")!]));
  store.change(() => {
    addUser("a");
    // A change within a change joins the outer one, so the listener hears of both users in a
    // single call.
    store.change(() => addUser("b"));
  });
  expect(() =>
    store.change(() => {
      addUser("c");
      addUser("a");
    }),
  ).toThrow("UNIQUE");
  // Still one entry: the failed change told nothing, and "c", inserted before the error, was
  // rolled back with it.
  expect(told).toEqual([["a", "b"]]);
  expect(store.users.find("c")).toBeUndefined();
  expect(() => addUser("d")).toThrow("outside a change");
});

test("a file of a newer program is left alone", () => {
  const file = path.join(folder, "newer.db");
  const newer = new Sqlite(file);
  newer.pragma("user_version = 9999");
  newer.close();
  expect(() => new Store(file, systemClock)).toThrow("newer version");
});

test("one backup a day is made, seven are kept, others' files stay", async () => {
  const backups = path.join(folder, "backups");
  // Months count from 0 in `Date.UTC`, so 2 is March. `march(9)` is noon on 9 March 2026.
  const march = (day: number) => Date.UTC(2026, 2, day, 12);
  for (let day = 1; day <= 9; day++) {
    await makeDailyBackup(store, backups, march(day));
    // Written only after the first backup, because the folder exists from then on.
    if (day === 1) writeFileSync(path.join(backups, "mine.db"), "");
  }
  // The second backup of 9 March must leave the first in place, so this user must not appear in
  // the copy.
  store.change(() => addUser("late"));
  await makeDailyBackup(store, backups, march(9));
  const names = readdirSync(backups).sort();
  // Nine backups less the two oldest are seven, and "mine.db" makes eight. Digits sort before
  // letters, so it comes last.
  expect([names.length, names[0], names.at(-1)]).toEqual([8, "2026-03-03.db", "mine.db"]);
  const copy = new Store(path.join(backups, "2026-03-09.db"), systemClock);
  expect(copy.users.all()).toEqual([]);
  copy.close();
});
