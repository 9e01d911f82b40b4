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

export interface NativeExtrasBridge {
  [command: string]: NativeCommand | undefined;
}

export interface PhoneBridge {
  /** Settles when the shell has set up its plug-ins, for latecomers too. */
  deviceReady: Promise<void>;
  open?(address: string, target: string, options?: string): void;
  splash?: { show(): void; hide(): void };
  /** There on Apple devices. */
  statusBar?: { show(): void; style(style: "light" | "default"): void };
  /** Links to this site that the device opens in the app. */
  onUniversalLink?(fn: (address: string) => void): void;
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

/** The bridges of the phone app once they work. In a browser it never settles, so nothing may wait for it there. */
export function deviceReady(): Promise<Bridges> {
  return (ready ??= findBridges());
}

async function findBridges(): Promise<Bridges> {
  const asked = testOptions().bridges;
  if (asked) {
    const { makeFakeBridges } = await import("./fake/makeFakeBridges");
    return makeFakeBridges(asked);
  }
  const bridges = bridgesOnPage() as Bridges;
  if (!bridges.phone) return new Promise(() => {});
  await bridges.phone.deviceReady;
  return bridges;
}
