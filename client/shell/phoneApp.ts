import { deviceReady } from "../../platform/bridges";
import { device } from "../../platform/device";
import { autorun } from "../../platform/reactive";
import { router } from "../../platform/router";
import { activeScreen } from "../views/appContainer/screens";

const linkDelayMs = 300;

/** What only the phone app does: its links, its status bar, and coming back from the mail program. */
export function startPhoneApp(): void {
  if (!device().isPhoneApp) return;
  document.addEventListener("resume", () => {
    if (router.current()?.name === "forgot-password-sent") router.go("login");
  });
  void deviceReady().then(({ phone }) => {
    if (phone?.open)
      window.open = (address = "", target = "_blank", options) => {
        phone.open!(String(address), target, options);
        return null;
      };
    phone?.onUniversalLink?.((address) => {
      console.log("Captured link: " + address);
      const { pathname, search } = new URL(address);
      setTimeout(() => router.go(pathname + search), linkDelayMs);
    });
    autorun(() => {
      // Light writing over the dark bands of the library and the sign-in pages.
      const isDark =
        activeScreen() === "index" || /^(login|signup|forgot|reset)/.test(router.routeName() ?? "");
      phone?.statusBar?.style(isDark ? "light" : "default");
    });
  });
}
