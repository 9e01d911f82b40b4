/*
 * The facts come from three sources: the navigator's signs, the bridges on the page, and the
 * display mode or address. `device` works them out once through `findFacts` and keeps them, while
 * `isTouchDevice` combines them with a fresh look at the width. Test options are laid over both
 * the facts and the bridges.
 */
import { testOptions } from "../testOptions";

interface Signs {
  userAgent: string;
  platform: string;
  vendor: string;
  touchPoints: number;
}

/**
 * What kind of device this is. The definitions differ on purpose; none is tested anywhere else.
 * Worked out on first use, so that it loads in Node.
 */
function findFacts() {
  const { userAgent, platform, vendor, touchPoints } = readSigns();
  const appleMobileAgent = /iPhone|iPad|iPod/.test(userAgent);
  // An iPad that asks for desktop pages calls itself "MacIntel"; its 5 touch points give it away,
  // where a Mac has 0.
  const isIOS = appleMobileAgent || (platform === "MacIntel" && touchPoints > 1);
  const isAndroid = /Android/i.test(userAgent);
  const isPhoneApp = !!bridgesOnPage().phone;
  const isDesktopShell = !!bridgesOnPage().desktop;
  const isStandalone =
    matches("(display-mode: standalone)") ||
    (typeof navigator !== "undefined" && !!(navigator as { standalone?: boolean }).standalone);
  // The parameter must be exactly 1: "?pwa=1" and "&pwa=1&x=2" count, "?pwa=10" doesn't.
  const isInstalledWebApp =
    isStandalone || (typeof location !== "undefined" && /[?&]pwa=1(&|$)/.test(location.search));
  // The test options come last and replace single facts. Facts derived from them aren't worked out
  // again: setting `isIOS` there leaves `isMobile` as it was.
  return {
    isPhoneApp,
    isDesktopShell,
    isStandalone,
    isInstalledWebApp,
    appMode: isStandalone || isPhoneApp || isDesktopShell,
    isIOS,
    isIPhone: /iPhone|iPod/.test(userAgent),
    isApple: appleMobileAgent || vendor.startsWith("Apple"),
    isSafari: vendor.startsWith("Apple"),
    isMac: platform.startsWith("Mac") && touchPoints <= 1,
    hasAppleKeyboard: platform.startsWith("Mac") || appleMobileAgent,
    isAndroid,
    isWindows: /Win/.test(platform),
    isMobile: isIOS || isAndroid,
    ...testOptions().device,
  };
}

export type DeviceFacts = Readonly<ReturnType<typeof findFacts>>;

let facts: DeviceFacts | undefined;

export function device(): DeviceFacts {
  return (facts ??= findFacts());
}

/** Asked anew, since windows change their width. */
export function isTouchDevice(): boolean {
  const { userAgent } = readSigns();
  return device().isIOS || /Android|webOS/i.test(userAgent) || matches("(max-width: 480px)");
}

/** The bridges of the app shells stand on the page before its scripts run. */
export function bridgesOnPage(): { phone?: unknown; desktop?: unknown } {
  const bridges = (globalThis as { qmBridges?: { phone?: unknown; desktop?: unknown } }).qmBridges;
  return { ...bridges, ...testOptions().bridges };
}

function matches(query: string): boolean {
  // Node has no `matchMedia`, and there no query matches.
  return typeof matchMedia === "function" && matchMedia(query).matches;
}

function readSigns(): Signs {
  if (typeof navigator === "undefined") return { userAgent: "", platform: "", vendor: "", touchPoints: 0 };
  return {
    userAgent: navigator.userAgent ?? "",
    platform: navigator.platform ?? "",
    vendor: navigator.vendor ?? "",
    touchPoints: navigator.maxTouchPoints ?? 0,
  };
}
