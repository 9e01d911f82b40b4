/*
 * Runs a detached autorun that passes the signed-in user's id and device traits to Analytics, and
 * runs again when the account or the impersonation changes.
 */
import { Account } from "../../platform/connection";
import { device } from "../../platform/device";
import { autorun } from "../../platform/reactive";
import { settings } from "../../platform/settings";
import { userIsBeingImpersonated } from "../user/userIsBeingImpersonated";
import { Analytics } from "./Analytics";

/** Keeps the statistics' user and their properties in step with who is signed in. */
export function trackUserAnalytics(): void {
  const { isPhoneApp, isDesktopShell, isIOS, isInstalledWebApp } = device();
  autorun(
    () => {
      const user = Account.user("createdAt");
      // Leaves the statistics as they were, so an impersonated account doesn't replace the real
      // user.
      if (userIsBeingImpersonated.get()) return;
      // Runs without a user too, passing undefined on sign-out.
      Analytics.setUserId(user?._id);
      if (!user) return;
      // safariRequestingDesktop means that device() says iOS while the user agent names no iPhone,
      // iPad or iPod.
      Analytics.setUserProperties({
        created_at: user.createdAt,
        cordova: isPhoneApp,
        electron: isDesktopShell,
        safariRequestingDesktop: isIOS && !/iPhone|iPad|iPod/.test(navigator.userAgent),
        swActive: !!navigator.serviceWorker?.controller,
        releaseHash: settings.build,
        pwa: !isDesktopShell && isInstalledWebApp,
      });
      // A computation of its own, so new minutes send this one property and not the whole set.
      autorun(() => {
        const minutes = Account.user("playedMinutes")?.playedMinutes;
        if (minutes) Analytics.setUserProperties({ minutes_played: minutes });
      });
    },
    { detached: true },
  );
}
