/*
 * Decides on entering a route whether the visitor may stay, is redirected, or leaves the page
 * altogether. Routes pick the redirecting triggers they need, while addGlobalTriggers registers
 * the rest with the router for all routes. The last path and a session storage key carry memory
 * between entries, so that an update or a hand-off is not set off again and again.
 */
import { Account } from "../platform/connection";
import { bridgesOnPage, device } from "../platform/device";
import { Dialogs, Modal, ToastAlert } from "../platform/dialogs";
import { nonreactive } from "../platform/reactive";
import { router } from "../platform/router";
import type { EnterTrigger } from "../platform/router";
import { settings } from "../platform/settings";
import { ClientManager } from "./shell/ClientManager";

const isSignedIn = () => nonreactive(() => Account.userId()) !== null;

/** Keeps signed-in users off the pages for signing in. */
export const redirectIfLoggedIn: EnterTrigger = ({ redirect }) => {
  if (isSignedIn()) redirect("/app");
};

export const redirectLoggedOutPhoneApp: EnterTrigger = ({ redirect }) => {
  if (device().isPhoneApp && !isSignedIn()) redirect("/login");
};

export const redirectLoggedOutDesktop: EnterTrigger = ({ redirect }) => {
  if (!device().isDesktopShell || isSignedIn()) return;
  // With no bridge or no platform on it, the shell goes to "/desktop-login".
  const { platform } = (bridgesOnPage().desktop ?? {}) as { platform?: string };
  redirect(platform === "linux" ? "/login" : "/desktop-login");
};

export const redirectInstalledApp: EnterTrigger = ({ redirect }) => {
  const { isPhoneApp, appMode } = device();
  if (isPhoneApp && !isSignedIn()) redirect("/login");
  else if (appMode) redirect("/app");
};

export const androidSignupNotice: EnterTrigger = ({ redirect }) => {
  if (!device().isPhoneApp || !device().isAndroid) return;
  // Redirecting comes first, because leaving a page hides the open dialogs.
  redirect("/login");
  void Dialogs.alert({
    title: "Need an account?",
    message:
      "You can’t sign up for Quaver Mill in the app. Sorry, we know it’s a hassle. Join and come back to start practicing with Quaver Mill.",
  });
};

export const alreadyInstalledNotice: EnterTrigger = ({ redirect }) => {
  if (!device().isPhoneApp && !device().isDesktopShell) return;
  redirect("/app");
  ToastAlert.alert("You’ve already got the app installed, with offline mode enabled! 👍", "success");
};

let lastPath: string | undefined;

/** Entering the library is a moment at which nobody loses their place. */
const updateOnLibraryEntry: EnterTrigger = ({ route: { path }, stop }) => {
  // Entering "/app" again from "/app", say with another query, does not count as an entry.
  const isNewPath = path !== lastPath;
  lastPath = path;
  if (path !== "/app" || !isNewPath || !nonreactive(() => ClientManager.updateReady())) return;
  ClientManager.update();
  // The update ends in a reload, so there is no point in entering the route.
  stop();
};

const handedOffKey = "qm-handed-off";

/** Sites of the next version let the main site sign their visitors in; once a page session, or a refusal would loop. */
const preReleaseHandOff: EnterTrigger = ({ route: { path }, stop }) => {
  const { host, pathname, search } = location;
  if (!/alpha|beta/.test(host) || !settings.mainSite || device().isDesktopShell) return;
  // An address with "subdomain-sso" is the way back from the main site and has to get through with
  // its token.
  if (isSignedIn() || path.includes("subdomain-sso") || sessionStorage.getItem(handedOffKey)) return;
  sessionStorage.setItem(handedOffKey, "true");
  // A host beginning "beta." gives the label "beta", which the main site's "/switch-to/beta" turns
  // back into this host.
  const label = host.split(".")[0]!;
  location.assign(`${settings.mainSite}/switch-to/${label}?path=${encodeURIComponent(pathname + search)}`);
  stop();
};

/** What lies over a page goes with it. */
function closeOverlays(): void {
  Modal.hide();
  Dialogs.hideAll();
}

export function addGlobalTriggers(): void {
  router.onEnter(updateOnLibraryEntry);
  router.onEnter(preReleaseHandOff);
  router.onExit(closeOverlays);
}
