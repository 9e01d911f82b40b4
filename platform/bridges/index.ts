import { bridgesOnPage } from "../device";
import { testOptions } from "../testOptions";

/** A command of a native plug-in: its argument, then who hears of success and of failure. */
export type NativeCommand = (
  argument: unknown,
  succeed: (answer?: unknown) => void,
  fail: (error: unknown) => void,
) => void;

export interface NativeAudioBridge {
  apiVersion?: number;
  [command: string]: NativeCommand | number | undefined;
}

/** What the phone does besides sound; older apps lack some of it. */
export type NativeExtrasBridge = Partial<
  Record<
    "getBuildInfo" | "getLatency" | "detectMuteSwitch" | "disableIdleTimeout" | "enableIdleTimeout" | "share",
    NativeCommand
  >
>;

/** The shell also sends "resume", "pause", "keyboardDidShow" and "keyboardDidHide" to the document. */
export interface PhoneBridge {
  /** Settles when the shell has set up its plug-ins, for latecomers too. */
  deviceReady: Promise<void>;
  open?(address: string, target: string, options?: string): void;
  splash?: { show(): void; hide(): void };
  /** There on Apple devices. */
  statusBar?: { show(): void; style(style: "light" | "default"): void };
  /** Links to this site that the device opens in the app. */
  onUniversalLink?(fn: (address: string) => void): void;
  /** Prints the page. */
  print?(): void;
  /** Serves the downloaded version from now on; the next reload shows it. */
  switchToDownloadedVersion?(): Promise<void>;
}

export interface DesktopBridge {
  platform: string;
  openExternal(address: string): void;
  onClose(fn: () => void): void;
}

export interface Bridges {
  phone?: PhoneBridge;
  nativeAudio?: NativeAudioBridge;
  nativeExtras?: NativeExtrasBridge;
  desktop?: DesktopBridge;
}

let ready: Promise<Bridges> | undefined;
let found: Promise<Bridges> | undefined;

/** The bridges of the phone app once they work. In a browser it never settles, so nothing may wait for it there. */
export function deviceReady(): Promise<Bridges> {
  return (ready ??= findBridges().then(async (bridges) => {
    await (bridges.phone?.deviceReady ?? new Promise(() => {}));
    return bridges;
  }));
}

/** The desktop shell around the page, if there is one. */
export async function desktopShell(): Promise<DesktopBridge | undefined> {
  return (await findBridges()).desktop;
}

function findBridges(): Promise<Bridges> {
  return (found ??= loadBridges());
}

async function loadBridges(): Promise<Bridges> {
  const asked = testOptions().bridges;
  if (!asked) return bridgesOnPage() as Bridges;
  const { makeFakeBridges } = await import("./fake/makeFakeBridges");
  return makeFakeBridges(asked);
}
