/*
 * Handles addresses that do something instead of showing a page: mailed tokens, sign-on to sister
 * sites, the desktop shell and the forum, and impersonation. The router passes in path parameters
 * and query; a handler calls the account or an RPC and then moves on, either through the router or
 * by assigning a new location. Handlers that need a signed-in user first send other visitors to
 * the login page. Those that build an outgoing address put a one-time login token and a checked
 * path into it.
 */
import { errorText, reportAndToast } from "../imports/lib/errorText";
import { safeInternalPath } from "../imports/lib/links";
import { fullName } from "../imports/lib/names";
import { rpcGetMagicLoginToken, rpcSignOnToForum } from "../imports/methods/general";
import { userIsBeingImpersonated } from "../imports/user/userIsBeingImpersonated";
import { Account } from "../platform/connection";
import { ToastAlert } from "../platform/dialogs";
import { nonreactive, waitUntilReactive } from "../platform/reactive";
import { Reports } from "../platform/reports";
import { router } from "../platform/router";
import type { Params } from "../platform/router";
import { settings } from "../platform/settings";
import { splashScreen } from "./shell/splashScreen";

/**
 * Replacing the history entry keeps Back from returning to an address that carries a token and
 * running its action again.
 */
const replace = { replace: true };
/** Addresses that open in the desktop shell. */
export const desktopScheme = "quavermill://";
const openDesktopMs = 300;

/**
 * Read without tracking, so a reactive caller does not run again when the user changes.
 */
const isSignedIn = () => nonreactive(() => Account.userId()) !== null;

/** Signing in comes back here, and the page's action runs again. */
function askToSignIn(): void {
  router.go("login", {}, { redirect: location.pathname + location.search });
}

export async function verifyEmail({ token }: Params): Promise<void> {
  try {
    await Account.verifyEmail(token!);
    router.go("signup-finish", {}, {}, replace);
  } catch (error) {
    // Compared with the exact message; other wording counts as an ordinary failure and is shown as
    // it is.
    const isExpired = errorText(error) === "Verify email link expired";
    if (isExpired && isSignedIn()) return router.go("song-index", {}, {}, replace);
    router.go("landing-page", {}, {}, replace);
    ToastAlert.alert(isExpired ? "Sorry, that link has expired." : errorText(error), "warning");
  }
}

export async function changeEmail({ token }: Params): Promise<void> {
  let refusal: string | undefined;
  try {
    await Account.signIn({ newEmailVerificationToken: token! });
  } catch (error) {
    refusal = errorText(error);
  }
  // The session decides the destination, not the outcome: a refused token still leads to the
  // account page if the visitor was already signed in.
  router.go(isSignedIn() ? "account" : "landing-page", {}, {}, replace);
  setTimeout(() => {
    if (refusal === undefined) ToastAlert.alert("Your email address has been updated! 🎉", "success");
    else if (refusal.includes("expired"))
      ToastAlert.alert("Sorry, that link has expired or been used already.", "warning");
    else ToastAlert.alert(refusal, "warning");
  }, 500);
}

/** Opens a page as the user of a mailed link. Refused, the page treats the visitor as signed out. */
export function signInTo(name: string): (params: Params) => Promise<void> {
  return async ({ token }) => {
    await Account.signIn({ magicCode: token! }).catch(() => {});
    router.go(name, {}, {}, replace);
  };
}

export async function signInFromOtherSite({ token }: Params, { path }: Params): Promise<void> {
  await Account.signIn({ magicCode: token! }).catch(() => {});
  router.go(safeInternalPath(path), {}, {}, replace);
}

export async function switchSite({ subdomain }: Params, query: Params): Promise<void> {
  if (!isSignedIn()) return askToSignIn();
  // Only lowercase letters survive, so the label cannot bring a dot, slash or port into the host:
  // "beta" puts "beta." before the main host, while an empty label or one containing "www" means
  // the main site itself.
  const label = subdomain!.replace(/[^a-z]/g, "");
  const { origin, host } = new URL(settings.mainSite || location.origin);
  const target = !label || /prod|main|www/.test(label) ? origin : `https://${label}.${host}`;
  const path = ownPath(query.path);
  // Without a token the visitor still goes to the target, just not signed in.
  await handOver((token) =>
    token ? `${target}/subdomain-sso/${token}${path && "?path=" + encodeURIComponent(path)}` : target + path,
  );
}

/** Opened in the browser by the desktop shell, which is then signed in through its own scheme. */
export async function logIntoDesktop(_params: Params, query: Params): Promise<void> {
  if (!isSignedIn()) return askToSignIn();
  const path = ownPath(query.path);
  try {
    const token = await rpcGetMagicLoginToken();
    const address = token
      ? `${desktopScheme}subdomain-sso/${token}${path && "?path=" + encodeURIComponent(path)}`
      : desktopScheme + path;
    // The page shown next gets the same address in its query, and the shell is opened from there
    // after a short delay.
    router.go("desktop-sso-complete", {}, { redirectUrl: address }, replace);
    setTimeout(() => location.assign(address), openDesktopMs);
  } catch (error) {
    Reports.exception(error);
  }
}

/** A page of this site, or none. */
function ownPath(path: string | undefined): string {
  // A path that safeInternalPath would alter is dropped rather than replaced, so the address is
  // then built without one.
  return path && safeInternalPath(path) === path ? path : "";
}

async function handOver(addressFor: (token: string | undefined) => string): Promise<void> {
  try {
    location.assign(addressFor(await rpcGetMagicLoginToken()));
  } catch (error) {
    Reports.exception(error);
  }
}

export async function signOnToForum(_params: Params, { sso = "", sig = "" }: Params): Promise<void> {
  if (!isSignedIn()) return askToSignIn();
  splashScreen.hold();
  splashScreen.show();
  try {
    const { url } = await rpcSignOnToForum({ sso, sig });
    location.replace(url);
  } catch (error) {
    // Taken down on failure alone; on success it stays up while the browser leaves for the forum.
    void splashScreen.hide();
    reportAndToast(error);
  }
}

export async function impersonate(_params: Params, { userId }: Params): Promise<void> {
  await waitUntilReactive(() => Account.user("createdAt"));
  if (!userId || !(await impersonateUser(userId))) return;
  // Asked for again because the account now belongs to the other user.
  const user = await waitUntilReactive(() => Account.user("profile", "emails"));
  const { firstName, lastName } = user?.profile ?? {};
  const email = user?.emails?.[0]?.address;
  ToastAlert.alert(`Now impersonating ${fullName(firstName, lastName)} (${email})`, "success");
  setTimeout(() => router.go("song-index"), 400);
}

/** Acts as another user until the page reloads. False when the server refuses; the toast says why. */
export async function impersonateUser(userId: string): Promise<boolean> {
  try {
    await Account.impersonate(userId);
    userIsBeingImpersonated.set(true);
    return true;
  } catch (error) {
    ToastAlert.alert(errorText(error), "danger");
    return false;
  }
}
