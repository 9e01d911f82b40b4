import { device } from "../device";
import { checkForSpace } from "./storageSpace";

let answer: Promise<boolean> | undefined;

/**
 * Whether copies are kept on this device. One answer for the whole page: two different ones would leave
 * half of the library on the device.
 */
export function checkOfflineStorageAvailable(): Promise<boolean> {
  return (answer ??= check());
}

async function check(): Promise<boolean> {
  if (typeof indexedDB === "undefined") return false;
  if (device().isPhoneApp) return true;
  if (!navigator.serviceWorker?.controller) return false;
  return checkForSpace().then(
    () => true,
    () => false,
  );
}
