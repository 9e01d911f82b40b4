// @vitest-environment jsdom
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { autorun, flush } from "../reactive";
import { Router } from "./Router";
import type { Route } from "./routes";

/**
 * Triggers and actions read this variable when they run, so a case can start over by assigning a
 * new array.
 */
let log: string[] = [];
let mayLeave = true;
const router = new Router();
/**
 * Undone after each case, even when an expectation failed halfway.
 */
const closers: (() => void)[] = [];

const routes: Route[] = [
  { path: "/app", name: "index", title: "Library", action: () => void log.push("index") },
  { path: "/songs/new", name: "new", action: () => void log.push("new") },
  {
    path: "/songs/:id",
    name: "song",
    enter: [({ route, redirect }) => void (route.params.id === "old" && redirect("/app?from=old"))],
    action: ({ id }) => void log.push("song " + id),
  },
  { path: "/closed", name: "closed", enter: [({ stop }) => stop()], action: () => void log.push("closed") },
  { path: "*", name: "not-found", action: () => void log.push("not found") },
];

// Once for all cases, because `start` adds listeners to the page. The page's first address must
// match a route or `start` throws; the "*" route sees to that.
beforeAll(() => {
  vi.stubGlobal("scrollTo", () => {});
  router.defineRoutes(routes);
  router.onExit((from, to) => {
    log.push(`${from.path}>${to.path}`);
    return mayLeave;
  });
  router.onEnter(({ route }) => void log.push("enter " + route.path));
  router.start();
});

beforeEach(() => {
  router.go("/app");
  // Emptied after the change, which writes entries of its own unless the page was already at /app.
  log = [];
});

afterEach(() => closers.splice(0).forEach((close) => close()));

test("a change runs exit triggers, enter triggers and the action before it returns", () => {
  router.go("song", { id: "a b" }, { key: "G" });
  expect(location.href).toMatch(/\/songs\/a%20b\?key=G$/);
  expect(log).toEqual(["/app>/songs/a%20b", "enter /songs/a%20b", "song a b"]);
  log = [];
  // The query alone closes nothing.
  router.setQuery({ key: null, bpm: "90" });
  // No exit entry: exit triggers are skipped while the path stays the same.
  expect(log).toEqual(["enter /songs/a%20b", "song a b"]);
  expect([router.param("id"), router.query("key"), router.query("bpm")]).toEqual(["a b", undefined, "90"]);
  log = [];
  // Exactly the present address, so `go` returns before any trigger.
  router.go("/songs/a%20b?bpm=90");
  expect(log).toEqual([]);
});

// The name is published before the enter triggers run, so "/closed" is current although its action
// never ran. For "/songs/old" the redirect completes inside the trigger; the outer change then
// finds itself overtaken and ends, so "song old" is missing.
test.each([
  ["/songs/new", "new", ["enter /songs/new", "new"]],
  ["/songs/old", "index", ["enter /songs/old", "/songs/old>/app", "enter /app", "index"]],
  ["/closed", "closed", ["enter /closed"]],
  ["/nowhere", "not-found", ["enter /nowhere", "not found"]],
])("%s leads to %s", (address, name, run) => {
  router.go(address);
  expect(router.routeName()).toBe(name);
  // The first entry is the exit from /app, the same in kind for each row.
  expect(log.slice(1)).toEqual(run);
});

test("readers wake only for their own value, and a quiet change wakes them without triggers", () => {
  router.go("song", { id: "a" }, { key: "G" });
  const ids: unknown[] = [];
  const computation = autorun(() => void ids.push(router.param("id")));
  closers.push(() => computation.stop());
  router.setQuery({ key: "A" });
  flush();
  // Setting the query ran the enter trigger and the action; only the quiet change is to be judged.
  log = [];
  router.setParams({ id: "b" }, { quiet: true, replace: true });
  flush();
  expect(ids).toEqual(["a", "b"]);
  expect(log).toEqual([]);
  expect(location.pathname).toBe("/songs/b");
});

test("a refused change moves nothing, also after the browser's Back", async () => {
  router.go("song", { id: "a" });
  mayLeave = false;
  // Without this the next case could not get back to /app.
  closers.push(() => void (mayLeave = true));
  router.go("index");
  expect([location.pathname, router.routeName()]).toEqual(["/songs/a", "song"]);
  // The browser has moved before the router hears of it, so a refusal is undone by stepping
  // forward one entry, and the popstate from that step is ignored.
  router.back();
  await vi.waitFor(() => expect(log.at(-1)).toBe("/songs/a>/app"));
  await vi.waitFor(() => expect(location.pathname).toBe("/songs/a"));
  expect(router.routeName()).toBe("song");
});

test("a place within the page is an entry of its own and opens nothing anew", async () => {
  router.go("song", { id: "a" });
  location.hash = "#verse";
  // The browser adds this entry with a null state. The router then gives it the next index, which
  // later steps are counted from.
  await vi.waitFor(() => expect(history.state).not.toBeNull());
  log = [];
  router.back();
  await vi.waitFor(() => expect(location.hash).toBe(""));
  // Path and query are the same on both entries, so going back between them runs no trigger.
  expect(log).toEqual([]);
  router.back();
  await vi.waitFor(() => expect(log).toContain("index"));
});

test("plain clicks on links with a route become changes, others stay the browser's", () => {
  document.body.innerHTML = `<a id="a" href="/songs/x"><b>x</b></a><a id="b" href="/images/x.png">y</a><a id="c" target="_blank" href="/app">z</a>`;
  const followed: boolean[] = [];
  const note = (event: Event) => {
    // The window hears a click after the document, where the router listens, so a prevented
    // default shows that the router took it. True means left to the browser.
    followed.push(!event.defaultPrevented);
    event.preventDefault();
  };
  window.addEventListener("click", note);
  closers.push(() => window.removeEventListener("click", note));
  // The first click lands on the element inside the link, which the router has to find from there.
  // The image matches only "*", and the last link has a target.
  for (const selector of ["#a b", "#b", "#c"]) document.querySelector<HTMLElement>(selector)!.click();
  expect(followed).toEqual([false, true, true]);
  expect(router.param("id")).toBe("x");
});
