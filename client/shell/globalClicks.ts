/*
 * Gives markup anywhere on the page click behaviour through attributes and classes: analytics
 * events, the install page and the policy dialog. In the phone app it also takes over links that
 * open new windows, and on iOS it listens for inputs losing focus to pull back an overscrolled
 * page.
 */
import { Analytics } from "../../imports/analytics/Analytics";
import { deviceReady } from "../../platform/bridges";
import { onEveryClick, onGlobalClick } from "../../platform/clicks";
import { device } from "../../platform/device";
import { Modal } from "../../platform/dialogs";
import { router } from "../../platform/router";

const isDisabled = (element: Element) => element.matches(":disabled, .disabled, [aria-disabled=true]");

/** What elements anywhere on the page do by their class or attribute. */
export function attachGlobalClicks(): void {
  onEveryClick("[data-atcl]", (element) => {
    if (isDisabled(element)) return;
    const { atcl, albl } = element.dataset;
    // With data-atcl "Play" and data-albl "Toolbar" this sends "Play.Click" labelled "Toolbar";
    // without data-albl no properties go along.
    Analytics.trackEvent(atcl + ".Click", albl ? { label: albl } : undefined);
  });
  onGlobalClick(".js-global-openInstallApp", (_element, event) => {
    event.preventDefault();
    router.go("install");
  });
  onGlobalClick(".js-global-openPolicy", ({ dataset }, event) => {
    event.preventDefault();
    Modal.show("policyModal", { policy: dataset.policy });
  });
  if (device().isPhoneApp) openOutsideLinks();
  if (device().isIOS) window.addEventListener("focusout", scrollBackFromKeyboard);
}

const inAppBrowser =
  "toolbarcolor=#265C86,shouldPauseOnSuspend=yes,presentationstyle=fullscreen,useWideViewPort=no,zoom=no,allowInlineMediaPlayback=yes,navigationbuttoncolor=#ffffff,closebuttoncolor=#ffffff";

/** The phone app has a browser of its own for new windows, and hands others to the device's. */
function openOutsideLinks(): void {
  const options = { _blank: inAppBrowser, _system: "location=no" };
  // Each target value gets its own handler and settings. Relative links and links with another
  // target match neither selector.
  for (const [target, settings] of Object.entries(options))
    onGlobalClick(`a[href^="http" i][target="${target}"]`, (link, event) => {
      event.preventDefault();
      void deviceReady().then(({ phone }) =>
        phone?.open?.((link as HTMLAnchorElement).href, target, settings),
      );
    });
}

/** The keyboard of Apple's devices leaves the page scrolled beyond its end. */
function scrollBackFromKeyboard({ target, relatedTarget }: FocusEvent): void {
  // Going straight from one input to another is left alone, since typing continues there.
  if (!(target instanceof HTMLInputElement) || relatedTarget instanceof HTMLInputElement) return;
  const page = document.scrollingElement;
  if (!page) return;
  // A page 1200 high in a view of 800 can scroll to 400 at most, so a position of 460 is set back
  // to 400.
  const furthest = Math.max(0, page.scrollHeight - page.clientHeight);
  if (page.scrollTop > furthest) page.scrollTop = furthest;
}
