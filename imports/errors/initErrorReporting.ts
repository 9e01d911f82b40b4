/*
 * Starts error reporting with this site's environment and the two filters, then tags the reports
 * with the kind of device and shell they come from. It reads `location` and `navigator`, so it can
 * run only in a page.
 */
import { device } from "../../platform/device";
import { Reports } from "../../platform/reports";
import { currentVersion } from "../../types/currentVersion";
import { breadcrumbFilter, reportFilter } from "./filters";
import { getErrorReportEnvironment } from "./getErrorReportEnvironment";

export function initErrorReporting(): void {
  const { isPhoneApp, isDesktopShell, isInstalledWebApp, isIOS, isIPhone } = device();
  // Not waited for: the tags are set at once, whether or not the start has finished.
  void Reports.start({
    release: "v" + currentVersion,
    environment: getErrorReportEnvironment(location.host),
    tunnel: "/centri",
    breadcrumbFilter,
    reportFilter,
  });
  Reports.setTags({
    swActive: !!navigator.serviceWorker?.controller,
    cordova: isPhoneApp,
    desktop: isDesktopShell,
    pwa: isInstalledWebApp,
    iPad: isIOS && !isIPhone,
  });
}
