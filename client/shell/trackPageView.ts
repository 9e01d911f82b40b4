/*
 * Turns the current route into an analytics event and remembers the address, which becomes the
 * referrer of the next event. Impersonated visits send nothing.
 */
import { cloneJSON } from "../../imports/lib/cloneJSON";
import { Analytics } from "../../imports/analytics/Analytics";
import { nonreactive } from "../../platform/reactive";
import { router } from "../../platform/router";
import { userIsBeingImpersonated } from "../../imports/user/userIsBeingImpersonated";

let lastAddress: string | undefined;

/** Sends the page-view event of the current route, if it has one. */
export function trackPageView(titleOf: (id: string) => string | undefined): void {
  const now = router.current();
  if (!now || nonreactive(() => userIsBeingImpersonated.get())) return;
  const { params, query, route } = now;
  const { enterEvent } = route;
  // A route can name its event outright or work it out from its parameters and query. Without a
  // name nothing is sent and the remembered referrer stays as it was.
  const name = typeof enterEvent === "function" ? enterEvent(params, query) : enterEvent;
  if (!name) return;
  const id = params.songId ?? params.medleyId;
  Analytics.trackEvent(
    name,
    cloneJSON({
      path: now.path,
      referrer: lastAddress ?? document.referrer,
      title: id && titleOf(id),
      query: name === "SongIndex.Search" ? query.search : undefined,
    }),
  );
  lastAddress = location.href;
}
