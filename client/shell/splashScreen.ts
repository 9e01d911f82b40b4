/*
 * Shows and hides the cover over the page, together with the phone app's native splash. Two flags
 * shared by the methods decide whether hiding may go ahead: `held` is released by the next `hide`,
 * while `updating` is never reset and blocks hiding for the rest of the page's life.
 */
import { deviceReady } from "../../platform/bridges";
import { Account } from "../../platform/connection";
import { device } from "../../platform/device";
import { markup, Modal } from "../../platform/dialogs";
import type { Message } from "../../platform/dialogs";
import { animate } from "../../platform/motion/animate";
import { closeAllPopups } from "../../platform/popups/openPopups";
import { waitUntilReactive } from "../../platform/reactive";
import { Reports } from "../../platform/reports";

const firstHideMs = 50;
const stuckMs = 10_000;
const updateFlag = "quaver_mill_version_update";

let held = false;
let updating = false;

const element = () => document.getElementById("splashScreen");

function say(message: Message): void {
  const line = document.getElementById("splashScreenMessage");
  // Fixed texts of our own.
  if (line) line.innerHTML = typeof message === "string" ? message : message.html;
}

/** The boot page's cover: goes when the first screen can be shown, comes back for updates and clean-up. */
export const splashScreen = {
  start(): void {
    // The short delay gives other start-up code the chance to call `hold` before the first
    // automatic hide.
    setTimeout(() => {
      document.getElementById("publicSplashScreen")?.remove();
      if (!held) void this.hide();
    }, firstHideMs);
  },

  /** Leaves it up until somebody calls `hide`. */
  hold(): void {
    held = true;
  },

  async hide(): Promise<void> {
    if (updating) return;
    held = false;
    // Waits for sign-in to settle: no login is running, the user's record has come, or there is no
    // user id to wait for.
    await waitUntilReactive(() => !Account.loggingIn() || Account.user("createdAt") || !Account.userId());
    // Checked again because `hold` or `updateMode` may have been called during the wait.
    if (held || updating) return;
    const splash = element();
    if (splash) splash.style.display = "none";
    if (device().isPhoneApp) void hideNativeSplash();
    document.getElementById("initialResponseScript")?.remove();
  },

  show(): void {
    if (device().isPhoneApp) void deviceReady().then(({ phone }) => phone?.splash?.show());
    const splash = element();
    if (splash) {
      splash.style.display = "flex";
      animate(splash, [{ opacity: 0 }, {}], { ms: 300 });
    }
    Modal.hide();
    closeAllPopups();
  },

  visible(): boolean {
    const splash = element();
    return !!splash && splash.style.display !== "none";
  },

  /** From here on only a reload ends it. */
  updateMode(): void {
    updating = true;
    say(markup`Updating Quaver Mill<br>to the latest version...`);
    // Nothing cancels this timer, so the warning appears unless the page is reloaded within ten
    // seconds.
    setTimeout(() => {
      Reports.message("Update taking longer than 10 seconds.", { level: "warning" });
      say(markup`The update process is taking a long time, and may be stuck. ${wayOut()}`);
    }, stuckMs);
    // Session storage can throw where the browser blocks it; the update must go on without the
    // flag.
    try {
      sessionStorage.setItem(updateFlag, "true");
    } catch (error) {
      console.error(error);
    }
    // A cover that is already up is left alone, as `show` would fade it in from nothing again.
    if (!this.visible()) this.show();
  },

  showUninstallMessage(): void {
    say("Please wait while stored data is cleared...");
    this.show();
  },
};

async function hideNativeSplash(): Promise<void> {
  const { phone } = await deviceReady();
  phone?.splash?.hide();
  phone?.statusBar?.show();
  // Only now are the insets what they will be.
  setTimeout(() => window.dispatchEvent(new Event("orientationchange")), 2000);
}

function wayOut(): Message {
  // A page controlled by a service worker is told to close and reopen, others to refresh.
  const hasWorker = !!navigator.serviceWorker?.controller && !device().isDesktopShell;
  return hasWorker
    ? markup`Please try closing Quaver Mill and opening it again. You may have to <a href="/disablesw">temporarily disable offline mode</a> to get things working again.`
    : markup`You may want to <a href="">refresh the page</a>, or close and open it again.`;
}
