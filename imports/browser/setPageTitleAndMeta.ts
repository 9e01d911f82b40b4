/*
 * Writes the current route's title and tags at once without a name and, if the route has a song or
 * medley id, again when the name is known. One module variable holds the pending wait, so a new
 * call ends the one before.
 */
import { autorun } from "../../platform/reactive";
import type { Computation } from "../../platform/reactive";
import { router } from "../../platform/router";
import { routeSEO } from "./RouteSEO";

let waiting: Computation | undefined;

/** Applies what the current route says of its page; a song's or medley's name as soon as it is known. */
export function setPageTitleAndMeta(musicTitle: () => string | undefined): void {
  waiting?.stop();
  const now = router.current();
  if (!now) return;
  const { title, description, noindex } = now.route;
  const metadata = { title: title ?? "Quaver Mill", description: description ?? "", noindex };
  const currentId = () => router.param("songId") ?? router.param("medleyId");
  const id = now.params.songId ?? now.params.medleyId;
  if (id === undefined) return routeSEO.set(metadata);
  routeSEO.set(metadata);
  waiting = autorun(
    (computation) => {
      // After a change of route, musicTitle() may give the name of another song.
      if (currentId() !== id) return computation.stop();
      const name = musicTitle();
      if (!name) return;
      // The first name ends the wait, so a later renaming does not reach the title from here.
      computation.stop();
      routeSEO.set(metadata, name);
    },
    { detached: true },
  );
}
