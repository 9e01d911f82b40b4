/*
 * Builds the table that the router matches addresses against, tying paths to names, titles,
 * events, enter triggers and actions. An action either shows a template on its own, shows a screen
 * inside appContainer, or runs a link handler that does its work and navigates on. The groups are
 * joined on each call in matching order, with some left out depending on the device and the build.
 * Enter triggers are where visitors are turned away; the actions built here check only that a
 * template exists.
 */
import type { EnterTrigger, Params, Route } from "../platform/router";
import { device } from "../platform/device";
import { hasTemplate } from "../platform/views";
import { showPage } from "../platform/views/showPage";
import * as links from "./linkRoutes";
import {
  alreadyInstalledNotice,
  androidSignupNotice,
  redirectIfLoggedIn as signedOutOnly,
  redirectInstalledApp,
  redirectLoggedOutDesktop as desktop,
  redirectLoggedOutPhoneApp as phone,
} from "./routeTriggers";
import type { ScreenName } from "./views/appContainer/screens";

/**
 * Both triggers act only inside the apps: the desktop shell and the phone app send signed-out
 * visitors to a login page. In an ordinary browser a signed-out visitor passes, so the screen
 * itself must cope with having no user.
 */
const signedInOnly = [desktop, phone];

/** Addresses whose page isn't there yet are like those that nobody knows. */
const open = (name: string, data?: Record<string, unknown>) =>
  hasTemplate(name) ? showPage(name, data) : showPage("notFound");

/**
 * Returns a function, so whether the template exists is asked when the address is opened, not when
 * the table is built.
 */
const page = (name: string, data?: Record<string, unknown>) => () => open(name, data);

/**
 * Works like page, but the template goes inside appContainer. A screen given without a template,
 * such as "index" or "music", is shown unchecked, and the names in more are passed on as data for
 * appContainer to choose from.
 */
const screen =
  (name: ScreenName, more: { template?: string; publicPage?: string } = {}) =>
  () =>
    !more.template || hasTemplate(more.template)
      ? showPage("appContainer", { screen: name, ...more })
      : showPage("notFound");

/** Addresses copied from messages may carry the markup that followed them. */
const cutMarkup: EnterTrigger = ({ route: { path }, redirect }) => {
  // "%3C" is an encoded "<". In "/app/songs/abc%3C/a%3E" it is found at 14, and the visitor is
  // redirected to "/app/songs/abc". The shortened path holds no "%3C", so the trigger does not
  // fire a second time.
  const end = path.search(/%3C/i);
  // A result of -1 means no markup; 0 or 1 would leave an empty path or just "/".
  if (end > 1) redirect(path.slice(0, end));
};

/**
 * One action serves viewing, creating, copying and editing a song. It passes no mode along, so the
 * screen has to tell these apart by the route.
 */
const songScreen = screen("music", { publicPage: "publicSongPage" });
const medleyScreen = screen("music", { publicPage: "publicMedleyPage" });

/**
 * A function and not a constant, because the landing page's title and event depend on the device.
 * Signup, login, code, name and password addresses share one template, which likewise has to go by
 * the route. The password addresses have no signedOutOnly trigger, so a signed-in user can open
 * them too.
 */
const entryPages = (): Route[] => {
  const { isDesktopShell, isPhoneApp } = device();
  const entry = page("appEntryPage");
  return [
    {
      path: "/",
      name: "landing-page",
      title: isDesktopShell
        ? "Quaver Mill"
        : "Quaver Mill: customizable backing tracks made from real instruments",
      description:
        "Choose from over 1000 bluegrass/old-time/etc songs, OR type in your own chords, and play along in any key, at any speed. It’s the easiest way to practice with backing tracks.",
      enterEvent: isPhoneApp || isDesktopShell ? undefined : "LandingPage.View",
      enter: [redirectInstalledApp, signedOutOnly],
      action: page("landingPage"),
    },
    {
      path: "/signup",
      name: "signup",
      noindex: true,
      enterEvent: "NewAccount.View",
      enter: [signedOutOnly, desktop, androidSignupNotice],
      action: entry,
    },
    {
      path: "/login",
      name: "login",
      title: "Log In to Quaver Mill",
      noindex: true,
      enterEvent: "Login.ViewPage",
      enter: [signedOutOnly],
      action: entry,
    },
    {
      path: "/login-code",
      name: "login-code",
      title: "Enter Your Login Code",
      noindex: true,
      enterEvent: "LoginCode.ViewPage",
      enter: [signedOutOnly],
      action: entry,
    },
    {
      path: "/login-name",
      name: "login-name",
      title: "What’s your name?",
      noindex: true,
      enterEvent: "LoginName.ViewPage",
      enter: [signedOutOnly],
      action: entry,
    },
    {
      path: "/forgot-password",
      name: "forgot-password",
      title: "Forgot Your Password - Quaver Mill",
      noindex: true,
      enterEvent: "ForgotPassword.View",
      action: entry,
    },
    { path: "/forgot-password-sent", name: "forgot-password-sent", noindex: true, action: entry },
    {
      path: "/reset-password/:token",
      name: "reset-password",
      noindex: true,
      enterEvent: "Password.Reset.View",
      action: entry,
    },
    {
      path: "/app/delete-account",
      name: "delete-account",
      noindex: true,
      action: screen("side", { template: "deleteAccountPage" }),
    },
  ];
};

/** Not in the phone app, where these addresses are unknown. */
const webPages: Route[] = [
  {
    path: "/signup-verify",
    name: "signup-verify",
    title: "Verify your email",
    noindex: true,
    enter: [signedOutOnly],
    action: page("signupVerifyPage"),
  },
  { path: "/verify-email/:token", name: "verify-email", noindex: true, action: links.verifyEmail },
  { path: "/change-email/:token", name: "change-email", noindex: true, action: links.changeEmail },
  {
    path: "/account-deleted",
    name: "account-deleted",
    title: "Account Has Been Deleted",
    noindex: true,
    enterEvent: "AccountDeletedPage.View",
    action: page("accountDeletedPage"),
  },
  { path: "/signup-finish", name: "signup-finish", noindex: true, action: page("signupFinishPage") },
  {
    path: "/desktop-login",
    name: "desktop-login",
    title: "Quaver Mill",
    noindex: true,
    enterEvent: "DesktopLogin.ViewPage",
    enter: [signedOutOnly],
    action: page("appEntryPage"),
  },
  {
    path: "/desktop-sso-complete",
    name: "desktop-sso-complete",
    title: "Quaver Mill",
    noindex: true,
    action: page("appEntryPage"),
  },
  { path: "/magic/:token", name: "magic-login", noindex: true, action: links.signInTo("song-index") },
  { path: "/account/:token", name: "account-magic", noindex: true, action: links.signInTo("account") },
  {
    path: "/delete-account/:token",
    name: "delete-account-magic",
    noindex: true,
    action: links.signInTo("delete-account"),
  },
  { path: "/switch-to/:subdomain", name: "switch-subdomain", noindex: true, action: links.switchSite },
  {
    path: "/subdomain-sso/:token",
    name: "subdomain-sso-magic",
    noindex: true,
    action: links.signInFromOtherSite,
  },
  { path: "/log-into-desktop", name: "log-into-desktop", noindex: true, action: links.logIntoDesktop },
];

/**
 * "/help" and "/help/:page" share a template and differ in the page name handed to it.
 */
const helpPages: Route[] = [
  { path: "/privacy", name: "privacy", title: "Quaver Mill Privacy Policy", action: page("privacyPage") },
  { path: "/terms", name: "terms", title: "Quaver Mill Terms of Use", action: page("termsPage") },
  {
    path: "/help",
    name: "docs-index",
    title: "Quaver Mill Help Guides",
    action: page("docsPage", { page: "index" }),
  },
  {
    path: "/help/:page",
    name: "docs-page",
    title: "Quaver Mill Help Guides",
    // The name comes from the address, so open is called directly: "/help/tuning" shows docsPage
    // with the page "tuning". The parameter is renamed because page is already the helper above.
    action: ({ page: name }) => open("docsPage", { page: name }),
  },
];

/**
 * Picks the one event to record for the library, in order of precedence: help beats the settings
 * dialog, which beats search. A query with both help and search therefore records
 * "HelpWindow.View".
 */
function indexEvent(_params: Params, query: Params): string {
  if ("help" in query) return "HelpWindow.View";
  if (query.modal === "advanced-settings") return "Settings.ViewAdvanced";
  // Presence counts, not content, so an empty "?search=" is still recorded as a search.
  return "search" in query ? "SongIndex.Search" : "SongIndex.View";
}

/**
 * "/app/songs/new" has to stand before "/app/songs/:songId", or "new" would be opened as a song
 * id; the same goes for medleys. Viewing a song has no sign-in trigger, so shared song addresses
 * open for signed-out visitors in the apps as well. "{songName}" is left in the titles here as a
 * placeholder.
 */
const applicationPages: Route[] = [
  {
    path: "/app",
    name: "song-index",
    title: "Quaver Mill",
    enterEvent: indexEvent,
    enter: [desktop],
    subscriptions: ["announcements"],
    action: screen("index", { publicPage: "publicIndexPage" }),
  },
  { path: "/app/songs", enter: [desktop, ({ redirect }) => redirect("/app")] },
  {
    path: "/app/songs/new",
    name: "new-song",
    title: "New song • Quaver Mill",
    noindex: true,
    enterEvent: "Song.New",
    enter: signedInOnly,
    action: songScreen,
  },
  {
    path: "/app/songs/new-copy/:songId",
    name: "copy-song",
    title: "Editing a copy of {songName} • Quaver Mill",
    noindex: true,
    enterEvent: "Song.New.Copy",
    enter: signedInOnly,
    action: songScreen,
  },
  {
    path: "/app/songs/:songId",
    name: "show-song",
    title: "{songName} • Backing Track on Quaver Mill",
    description:
      "Real rhythm instruments back you up in any key at any speed. Pick from 1,000+ bluegrass/old-time songs (including {songName}) or add your own song.",
    enterEvent: "Song.View",
    enter: [cutMarkup],
    action: songScreen,
  },
  {
    path: "/app/songs/:songId/edit",
    name: "edit-song",
    title: "Editing {songName} • Quaver Mill",
    noindex: true,
    enterEvent: "Song.Edit",
    enter: signedInOnly,
    action: songScreen,
  },
  {
    path: "/app/songs/:songId/submit",
    name: "submit-song",
    title: "Nomination Form for {songName} • Quaver Mill",
    noindex: true,
    enterEvent: "Song.Submit",
    action: screen("side", { template: "songSubmitPage" }),
  },
  {
    path: "/app/medleys/new",
    name: "new-medley",
    title: "New medley • Quaver Mill",
    noindex: true,
    enterEvent: "Medley.New",
    enter: signedInOnly,
    action: medleyScreen,
  },
  {
    path: "/app/medleys/:medleyId",
    name: "show-medley",
    title: "{songName} • Quaver Mill",
    noindex: true,
    enterEvent: "Medley.View",
    enter: [...signedInOnly, cutMarkup],
    action: medleyScreen,
  },
  {
    path: "/app/lists/:listId",
    name: "song-list",
    title: "Quaver Mill song list",
    noindex: true,
    enterEvent: "SongList.View",
    enter: [...signedInOnly, cutMarkup],
    action: screen("side", { template: "songListPage", publicPage: "publicSongListPage" }),
  },
  {
    path: "/app/account",
    name: "account",
    title: "Account - Quaver Mill",
    enterEvent: "AccountPage.View",
    enter: signedInOnly,
    action: screen("side", { template: "accountPage" }),
  },
  {
    path: "/app/contact",
    name: "contact",
    title: "Contact Quaver Mill",
    enterEvent: "ContactPage.View",
    enter: signedInOnly,
    action: screen("side", { template: "contactPage" }),
  },
  {
    path: "/app/install",
    name: "install",
    title: "Quaver Mill - Apps & Offline",
    enterEvent: "InstallPage.View",
    enter: [alreadyInstalledNotice],
    action: screen("side", { template: "installPage" }),
  },
];

/**
 * Joined in only when import.meta.env.DEV is true, so a production build does not know this
 * address and shows the not-found page.
 */
const developmentPages: Route[] = [
  { path: "/dev/widgets", name: "dev-widgets", title: "Widgets", action: page("widgetsPage") },
];

/**
 * The "*" entry matches whatever is left and must remain last, both here and in the joined table.
 * Its triggers run before the page is shown: a signed-out user of the phone app is sent to login,
 * and an unknown address such as "/terms%3Cbr" is cut to "/terms" and matched afresh.
 */
const otherPages: Route[] = [
  {
    path: "/discourse-sso",
    name: "discourse-sso",
    title: "Signing into the Quaver Mill Community",
    noindex: true,
    action: links.signOnToForum,
  },
  {
    path: "/nominations",
    name: "nominations-admin",
    title: "Quaver Mill Song Nominations Admin",
    noindex: true,
    action: page("nominationsAdminPage"),
  },
  {
    path: "/metrics",
    name: "metrics",
    title: "Quaver Mill Metrics",
    noindex: true,
    action: page("metricsPage"),
  },
  {
    path: "/impersonate",
    name: "impersonate",
    title: "Loading...",
    noindex: true,
    action: links.impersonate,
  },
  {
    path: "*",
    name: "not-found",
    title: "404 Not Found",
    noindex: true,
    enterEvent: "Error.404",
    enter: [...signedInOnly, cutMarkup],
    action: page("notFound"),
  },
];

/** Every address there is. The first match wins, so fixed addresses stand before those with parameters. */
export function allRoutes(): Route[] {
  // In the phone app the addresses in webPages fall through to "*". A new group belongs before
  // otherPages, since nothing after the catch-all can be reached.
  return [
    ...entryPages(),
    ...(device().isPhoneApp ? [] : webPages),
    ...helpPages,
    ...applicationPages,
    ...(import.meta.env.DEV ? developmentPages : []),
    ...otherPages,
  ];
}
