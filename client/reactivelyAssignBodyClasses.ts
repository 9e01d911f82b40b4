/*
 * Translates device, account, route and song screen state into class names on the body. A table
 * pairs conditions with classes, and a single autorun evaluates the whole table and writes the
 * joined result, so a change in a reactive value that a condition reads rewrites the list. The
 * song screen takes part by replacing the object in musicState.
 */
import { Account } from "../platform/connection";
import { device } from "../platform/device";
import { autorun, ReactiveValue } from "../platform/reactive";
import { router } from "../platform/router";
import { activeScreen } from "./views/appContainer/screens";

/** What the song screen knows of playing and editing; it is loaded later than the page. */
export interface MusicState {
  isEditing(): boolean;
  isReadyToPlay(): boolean;
  isControlBarBelow(): boolean;
}

/**
 * Until the song screen puts its own object here, these answers give not-editMode,
 * not-readyToStrum and control-bar-below.
 */
export const musicState = new ReactiveValue<MusicState>({
  isEditing: () => false,
  isReadyToPlay: () => false,
  isControlBarBelow: () => true,
});

/** Condition, class when it holds, class otherwise. */
type BodyClass = [condition: () => boolean, holds: string, fails?: string];

/**
 * Two digits and a dot: matches versions 10 to 99, not "Firefox/100.".
 */
const oldFirefox = /Firefox\/\d\d\./;

function bodyClasses(): BodyClass[] {
  // Read once, outside the autorun, so these flags stay fixed.
  const { isPhoneApp, isAndroid, isIOS, isMac, isSafari, isIPhone } = device();
  const music = () => musicState.get();
  const routeBegins = (name: string) => !!router.routeName()?.startsWith(name);
  return [
    [() => isPhoneApp, "phone-app", "not-phone-app"],
    [() => isAndroid, "android", "not-android"],
    [() => isIOS, "ios", "not-ios"],
    [() => oldFirefox.test(navigator.userAgent), "old-firefox"],
    [() => isMac, "mac", "not-mac"],
    [() => isSafari, "safari", "not-safari"],
    [() => isIPhone, "iphone", "not-iphone"],
    [() => Account.userId() !== null, "is-loggedIn", "not-loggedIn"],
    [() => !!activeScreen(), "in-app", "not-in-app"],
    [() => !!router.query("help"), "full-screen-help"],
    [() => music().isEditing(), "is-editMode", "not-editMode"],
    [() => music().isReadyToPlay(), "is-readyToStrum", "not-readyToStrum"],
    [() => music().isControlBarBelow(), "control-bar-below", "control-bar-above"],
    [() => routeBegins("login"), "login-page-bg"],
    [() => routeBegins("signup"), "signup-page-bg"],
  ];
}

/** Keeps the page's body telling the style sheet where it is. Any other class on it goes. */
export function reactivelyAssignBodyClasses(): void {
  const classes = bodyClasses();
  autorun(
    () => {
      // A failed condition without a second class yields undefined, which the filter drops.
      document.body.className = classes
        .map(([condition, holds, fails]) => (condition() ? holds : fails))
        .filter(Boolean)
        .join(" ");
    },
    { detached: true },
  );
}
