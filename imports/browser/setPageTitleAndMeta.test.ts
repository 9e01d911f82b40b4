// @vitest-environment jsdom
import { beforeAll, expect, test, vi } from "vitest";
import { Account } from "../../platform/connection";
import { flush, ReactiveValue } from "../../platform/reactive";
import { router } from "../../platform/router";
import { setPageTitleAndMeta } from "./setPageTitleAndMeta";

/**
 * Names by song id; setting them after a visit plays the part of song data that arrives late.
 */
const names = new ReactiveValue<Record<string, string>>({});
const musicTitle = () => names.get()[router.param("songId") ?? ""];

beforeAll(() => {
  vi.stubGlobal("scrollTo", () => {});
  router.defineRoutes([
    {
      path: "/songs/:songId",
      title: "{songName} • Backing Track on Quaver Mill",
      description: 'Play "{songName}" now.',
    },
    { path: "/songs/:songId/edit", title: "Editing {songName} • Quaver Mill", noindex: true },
    { path: "*", title: "404 Not Found" },
  ]);
  // This tag lacks the route marker, so it must survive each rewriting of the route's tags; the
  // last test looks for it.
  document.head.innerHTML = '<meta name="viewport" content="x">';
  router.start();
});

function visit(path: string, signedIn = false): void {
  vi.spyOn(Account, "userId").mockReturnValue(signedIn ? "ann" : null);
  router.go(path);
  setPageTitleAndMeta(musicTitle);
  // Runs pending reactive work at once, so that the title can be read right after the visit.
  flush();
}
const tag = (name: string) => document.querySelector<HTMLMetaElement>(`[name="${name}"]`)?.content;

test("the title takes the song's name when it comes, and only for the page that asked", () => {
  visit("/songs/1");
  // No name yet: the placeholder goes together with the separator behind it.
  expect(document.title).toBe("Backing Track on Quaver Mill");
  visit("/songs/2/edit", true);
  expect([document.title, tag("robots")]).toEqual(["Editing Quaver Mill", "noindex, follow"]);
  names.set({ 1: "Late", 2: "New" });
  flush();
  // Both names arrive together, but the second visit has ended the wait for song 1, so "Late" must
  // not show.
  expect(document.title).toBe("Editing New • Quaver Mill");
});

test("a name may hold anything; its label stays out of the description", () => {
  names.set({ 3: "My Backing Track on $& [slow]" });
  visit("/songs/3", true);
  // For a signed-in user "Backing Track on" is cut from the pattern before the name goes in, so
  // the same words in the name stay. The "$&" must come through literally, not as a replacement
  // pattern.
  expect(document.title).toBe("My Backing Track on $& [slow] • Quaver Mill");
  expect(tag("description")).toBe('Play "My Backing Track on $&" now.');
  // Leaves a robots tag behind, which the visit to the next route, having neither noindex nor
  // description, must clear away.
  visit("/songs/3/edit");
  visit("/nowhere");
  expect([document.title, tag("description"), tag("robots"), tag("viewport")]).toEqual([
    "404 Not Found",
    undefined,
    undefined,
    "x",
  ]);
});
