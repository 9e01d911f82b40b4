// @vitest-environment jsdom
import { expect, test, vi } from "vitest";
import { nonreactive } from "../../platform/reactive";
import { router } from "../../platform/router";
import type { SerializedSong } from "../../types/SerializedSong";
import { chartFromText } from "../testing/chartFromText";
import { startFakePlayback } from "../testing/startFakePlayback";
import { Crnt } from "./Crnt";
import { updateRouteMusicId } from "./updateRouteMusicId";

test("a song that gets its lasting id stays open, under its new address", async () => {
  vi.stubGlobal("scrollTo", () => {});
  const opened: string[] = [];
  router.defineRoutes([
    { path: "/app/songs/:songId/edit", name: "edit-song", action: ({ songId }) => void opened.push(songId!) },
    { path: "*", name: "not-found" },
  ]);
  router.onExit(() => false);
  // The address is set before the router starts, so that the edit page is the first route it
  // opens.
  history.replaceState(null, "", "/app/songs/made-offline/edit?list=1");
  router.start();
  await startFakePlayback();
  const sections = chartFromText("G C");
  Crnt.loadSong({ song: { _id: "made-offline", name: "New", sections } as unknown as SerializedSong });
  const song = nonreactive(() => Crnt.song())!;
  // Counted before the change of id, so that a pushed history entry would show as a difference.
  const entries = history.length;

  // No loaded music and no route parameter has this old id, so the call must leave everything as
  // it is.
  updateRouteMusicId("another", "unheard-of");
  updateRouteMusicId("made-offline", "lasting");
  expect(location.pathname + location.search).toBe("/app/songs/lasting/edit?list=1");
  // The route's action ran for the first address only, the history has not grown, and the song is
  // still loaded.
  expect([opened, history.length, nonreactive(() => Crnt.song())]).toEqual([["made-offline"], entries, song]);
  expect(nonreactive(() => [song.id(), router.param("songId")])).toEqual(["lasting", "lasting"]);
});
