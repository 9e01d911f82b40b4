import Dexie from "dexie";
import type { Table } from "dexie";

/** One device database: a table of values under keys of their own. */
export interface Store<T> {
  get(key: string): Promise<T | undefined>;
  put(key: string, value: T): Promise<void>;
  /** Fails on a taken key. */
  add(key: string, value: T): Promise<void>;
  delete(key: string): Promise<void>;
  /** Gaps where there is nothing. */
  bulkGet(keys: readonly string[]): Promise<(T | undefined)[]>;
  bulkPut(entries: readonly (readonly [key: string, value: T])[]): Promise<void>;
  bulkDelete(keys: readonly string[]): Promise<void>;
  keys(): Promise<string[]>;
  clear(): Promise<void>;
  /** Runs the steps as one: all of them happen, or none. */
  transaction<Result>(steps: () => Promise<Result>): Promise<Result>;
}

const tableName = "keyvaluepairs";
const open = new Map<string, Dexie>();

export function openStore<T>(name: string): Store<T> {
  const database = openDatabase(name);
  const table = database.table(tableName) as Table<T, string>;
  return {
    get: async (key) => table.get(key),
    put: async (key, value) => void (await table.put(value, key)),
    add: async (key, value) => void (await table.add(value, key)),
    delete: async (key) => void (await table.delete(key)),
    bulkGet: async (keys) => table.bulkGet([...keys]),
    bulkPut: async (entries) =>
      void (await table.bulkPut(
        entries.map(([, value]) => value),
        entries.map(([key]) => key),
      )),
    bulkDelete: async (keys) => void (await table.bulkDelete([...keys])),
    keys: async () => table.toCollection().primaryKeys(),
    clear: async () => void (await table.clear()),
    transaction: async (steps) => database.transaction("rw", table, steps),
  };
}

export async function deleteStore(name: string): Promise<void> {
  open.get(name)?.close();
  open.delete(name);
  await Dexie.delete(name);
}

function openDatabase(name: string): Dexie {
  let database = open.get(name);
  if (database) return database;
  database = new Dexie(name);
  database.version(1).stores({ [tableName]: "" });
  // An open database would keep another page from deleting it.
  database.on("versionchange", () => {
    database?.close();
    open.delete(name);
  });
  open.set(name, database);
  return database;
}
