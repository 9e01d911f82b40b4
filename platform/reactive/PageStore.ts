import { fromDatedJson, toDatedJson } from "../../types/datedJson";
import { ReactiveMap } from "./ReactiveMap";

const prefix = "qm.page.";
const values = new ReactiveMap<string, unknown>();
let loaded = false;

/** Named values, reactive by key, kept in the tab's storage: they survive a reload, dates as dates. */
export const PageStore = {
  get<T = unknown>(key: string): T | undefined {
    load();
    return values.get(key) as T | undefined;
  },

  set(key: string, value: unknown): void {
    load();
    if (value === undefined) values.delete(key);
    else values.set(key, value);
    withStorage((storage) =>
      value === undefined
        ? storage.removeItem(prefix + key)
        : storage.setItem(prefix + key, toDatedJson(value)),
    );
  },
};

function load(): void {
  if (loaded) return;
  loaded = true;
  withStorage((storage) => {
    for (const key of Object.keys(storage))
      if (key.startsWith(prefix))
        values.set(key.slice(prefix.length), fromDatedJson(storage.getItem(key) ?? "null"));
  });
}

/** The tab's storage may be absent (Node), forbidden or full; the values then live as long as the page. */
function withStorage(action: (storage: Storage) => void): void {
  try {
    if (typeof sessionStorage !== "undefined") action(sessionStorage);
  } catch {
    return;
  }
}
