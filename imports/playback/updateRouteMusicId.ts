import { nonreactive } from "../../platform/reactive";
import { router } from "../../platform/router";
import { Crnt } from "./Crnt";

/**
 * A song or medley made without a connection has got its id from the server. What is loaded goes on under the
 * new id, playing or half edited, and the address follows without a change of page.
 */
export function updateRouteMusicId(oldId: string, newId: string): void {
  const loaded = nonreactive(() => [Crnt.song(), Crnt.medley()].find((music) => music?.id() === oldId));
  loaded?.setId(newId);
  const { songId, medleyId } = router.current()?.params ?? {};
  if (songId === oldId) router.setParams({ songId: newId }, { replace: true, quiet: true });
  else if (medleyId === oldId) router.setParams({ medleyId: newId }, { replace: true, quiet: true });
}
