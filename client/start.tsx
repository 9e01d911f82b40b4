/*
 * Starts the client by running the set-up steps of the other modules in sequence, then keeps the
 * title, page views and connection in step with what happens to the page. Templates and routes are
 * defined before the first render and before the router starts, since both look things up in them.
 * The later steps install listeners and autoruns that go on for the life of the page.
 */
import { createRoot } from "react-dom/client";
import { Analytics } from "../imports/analytics/Analytics";
import { setPageTitleAndMeta } from "../imports/browser/setPageTitleAndMeta";
import { SongsCollection } from "../imports/collections/SongsCollection";
import { initErrorReporting } from "../imports/errors/initErrorReporting";
import { defineFitVids } from "../imports/ui/FitVids";
import { userIsBeingImpersonated } from "../imports/user/userIsBeingImpersonated";
import { connection } from "../platform/connection";
import { device } from "../platform/device";
import { autorun, exposeOnWindow, nonreactive } from "../platform/reactive";
import { Reports } from "../platform/reports";
import { router } from "../platform/router";
import { testOptions } from "../platform/testOptions";
import { App } from "./App";
import { impersonateUser } from "./linkRoutes";
import { placeSprites } from "./placeSprites";
import { reactivelyAssignBodyClasses } from "./reactivelyAssignBodyClasses";
import { addGlobalTriggers } from "./routeTriggers";
import { allRoutes } from "./routes";
import { keepCampaignTags } from "./shell/campaignTags";
import { ClientManager } from "./shell/ClientManager";
import { attachGlobalClicks } from "./shell/globalClicks";
import { installPrompt } from "./shell/installPrompt";
import { keepPageColor } from "./shell/keepPageColor";
import { keepViewportHeight } from "./shell/keepViewportHeight";
import { startLastVisitPing } from "./shell/lastVisitPing";
import { startPhoneApp } from "./shell/phoneApp";
import { splashScreen } from "./shell/splashScreen";
import { startUserWatchers } from "./shell/startUserWatchers";
import { trackPageView } from "./shell/trackPageView";
import "./styles/index.css";
import { defineTemplates } from "./templates";

/**
 * Untracked, so looking up a title for analytics subscribes nobody to the song's record.
 */
const indexName = (id: string) => nonreactive(() => SongsCollection.findOne(id, { fields: ["name"] })?.name);

/** What the page is about, also before its record has come. */
const musicTitle = () => {
  const id = router.param("songId");
  return id && SongsCollection.findOne(id, { fields: ["name"] })?.name;
};

// One fixed order: reports first, then the user, the address, and last what follows them.
initErrorReporting();
if (testOptions().instant) document.documentElement.classList.add("instant");
startUserWatchers();
defineTemplates();
// The router needs its routes before `router.start()` below, or the first address would have
// nothing to match.
router.defineRoutes(allRoutes());
addGlobalTriggers();
ClientManager.start();
connection.start();
placeSprites();
defineFitVids();
// The page must already contain the element with id "app"; React throws without a container.
createRoot(document.getElementById("app")!).render(<App />);
// Before the router: what they handle is no change of page.
attachGlobalClicks();
router.start();
// Must follow the router's start, which settles the current route; with no route an empty query is
// passed.
keepCampaignTags(router.current()?.query ?? {});
splashScreen.start();
startLastVisitPing();
Analytics.init();
installPrompt.start();
exposeOnWindow("userIsBeingImpersonated", userIsBeingImpersonated);
Object.assign(window, { impersonateUser });
reactivelyAssignBodyClasses();
keepViewportHeight();
keepPageColor();
startPhoneApp();
autorun(() => {
  // Read only to rerun on a change of path. The phone app skips the title below but still sends
  // page views.
  router.path();
  // After the change has settled, so that nothing read here brings it up again.
  setTimeout(() => {
    if (!device().isPhoneApp) setPageTitleAndMeta(musicTitle);
    trackPageView(indexName);
  });
});
// Cordova fires "pause" and "resume", while browsers fire "freeze" and "resume" for a page they
// suspend. Both lead to the same switch, and the breadcrumb records which event caused it.
document.addEventListener("resume", () => switchConnection("reconnect", "resume"));
for (const event of ["pause", "freeze"])
  document.addEventListener(event, () => switchConnection("disconnect", event));

if (import.meta.env.DEV) {
  const { isDesktopShell, isPhoneApp } = device();
  // In a development browser a new version is applied as soon as it is ready, without asking.
  if (!isDesktopShell && !isPhoneApp)
    autorun(() => void (ClientManager.updateReady() && ClientManager.update()));
  Object.assign(window, { c: () => connection.reconnect(), d: () => connection.disconnect() });
}

function switchConnection(action: "reconnect" | "disconnect", event: string): void {
  connection[action]();
  Reports.breadcrumb({ category: "connection", message: `${action} on ${event}` });
}
