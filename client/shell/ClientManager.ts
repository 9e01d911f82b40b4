/*
 * Brings together two signs of a new version: the connection announcing one and a service worker
 * waiting to take over. Both are held in module state until the application calls update, the
 * splash screen is showing, or the phone app resumes. Update tells the waiting workers to take
 * over, and the change of controller then reloads the page; with no such worker it goes straight
 * to reload, which releases the held switch. Calling start sets up the listeners that all this
 * depends on.
 */
import { connection } from "../../platform/connection";
import { device } from "../../platform/device";
import { Dialogs } from "../../platform/dialogs";
import { checkForSpace, getStorageSpace } from "../../platform/offline";
import { nonreactive, ReactiveValue } from "../../platform/reactive";
import { Reports } from "../../platform/reports";
import { splashScreen } from "./splashScreen";

const takeOverMs = 3000;
const reloadDelayMs = 500;
const resumeMs = 5000;

const updateHeld = new ReactiveValue(false);
const workerActive = new ReactiveValue(false);
const registrationStarted = new ReactiveValue(false);
const workerHandedOver = new ReactiveValue(false);

let waitingWorkers: ServiceWorker[] = [];
let heldSwitch: (() => void) | undefined;
/**
 * While true, holdSwitch lets a new version through instead of holding it.
 */
let allowSwitch = false;
let reloadedForWorker = false;
let registered = false;

const workers = () => navigator.serviceWorker as ServiceWorkerContainer | undefined;

/** Decides when the page moves to a newer version of itself, and looks after the offline mode's worker. */
export const ClientManager = {
  /** Set once a reload has begun; nobody is asked about unsaved changes then. */
  reloadStarted: false,

  updateAvailable: (): boolean => updateHeld.get(),

  // A held version is ready once a worker has been handed over. If no worker is active, a live
  // connection is enough, since the reload can fetch from the network; with an active worker and
  // none handed over, the answer stays false.
  updateReady: (): boolean =>
    updateHeld.get() && (workerHandedOver.get() || (!workerActive.get() && connection.connected())),

  serviceWorkerActive: (): boolean => workerActive.get(),

  serviceWorkerRegistrationStarted: (): boolean => registrationStarted.get(),

  getStorageSpace,

  checkForSpace,

  start(): void {
    connection.onNewVersion(holdSwitch);
    const container = workers();
    // Without service worker support, versions announced by the connection are still held, as that
    // listener is already set.
    if (!container) return;
    // Read before registering, so that a first installation can be told from a replacement later
    // on.
    const hadWorker = !!container.controller;
    workerActive.set(hadWorker);
    container.addEventListener("controllerchange", () => {
      workerActive.set(true);
      // The flag limits this to one reload per page, however often the controller changes.
      if (device().isPhoneApp || reloadedForWorker) return;
      reloadedForWorker = true;
      this.reload();
    });
    container.addEventListener(
      "message",
      ({ data }: MessageEvent<{ type?: string; error?: unknown } | null>) => {
        if (data?.type === "ERROR") Reports.exception(data.error);
      },
    );
    const { isDesktopShell, isInstalledWebApp, isPhoneApp } = device();
    // Other visitors get a worker only through installServiceWorker.
    if (hadWorker || isDesktopShell || isInstalledWebApp)
      afterLoad(() => void registerServiceWorker(hadWorker));
    if (isPhoneApp) document.addEventListener("resume", switchOnResume);
    else afterLoad(() => void reportLowSpace());
  },

  async installServiceWorker(): Promise<void> {
    try {
      await checkForSpace();
    } catch {
      void Dialogs.alert({
        title: "Insufficient Storage Space",
        message:
          "Quaver Mill doesn't have enough room to install. Please free up some storage space on your device and try again.",
      });
      return;
    }
    registrationStarted.set(true);
    await registerServiceWorker(!!workers()?.controller);
  },

  /** Applies the update now. */
  update(): void {
    splashScreen.updateMode();
    let told = false;
    for (const worker of waitingWorkers) {
      // A worker may have moved on since it was collected; only an installed one is still waiting.
      if (worker.state !== "installed") continue;
      allowSwitch = true;
      told = true;
      try {
        worker.postMessage({ type: "SKIP_WAITING" });
      } catch (error) {
        Reports.exception(error);
        continue;
      }
      // A reload on controllerchange does away with this timer. If the page is still here after 3
      // seconds, that is reported, and half a second later it reloads anyway, 3.5 seconds in all.
      setTimeout(() => {
        Reports.message("Service worker skip-waiting failed. Reloading.", { level: "warning" });
        setTimeout(() => location.reload(), reloadDelayMs);
      }, takeOverMs);
    }
    if (!told) this.reload();
  },

  reload(): void {
    this.reloadStarted = true;
    if (!heldSwitch) return location.reload();
    // Must be set before the retry, or holdSwitch would hold the same switch again.
    allowSwitch = true;
    heldSwitch();
  },

  /** Asks for storage that the browser does not clear by itself; "prompt" when the user will be asked. */
  async askForPersistentStorage(): Promise<"prompt" | undefined> {
    if (!navigator.storage?.persisted || !navigator.permissions?.query) return undefined;
    try {
      const { state } = await navigator.permissions.query({ name: "persistent-storage" });
      if (state === "prompt") return "prompt";
      // Persistence is requested only once a worker is active, that is, when there is offline use
      // to protect.
      if (nonreactive(() => workerActive.get())) void navigator.storage.persist?.();
      return undefined;
    } catch {
      return "prompt";
    }
  },
};

/** Nobody loses their place: the switch waits until a moment that the application chooses. */
function holdSwitch(retry: () => void): boolean {
  if (allowSwitch) return true;
  heldSwitch = retry;
  updateHeld.set(true);
  // Has the browser look for a newer worker too, so that one can be waiting by the time the update
  // is applied.
  workers()
    ?.ready.then((registration) => registration.update())
    .catch(Reports.exception);
  return false;
}

/** A version held while the app was in the background is applied on its return. */
function switchOnResume(): void {
  allowSwitch = true;
  setTimeout(() => heldSwitch?.());
  // The window stays open for 5 seconds, so a version announced just after the return also goes
  // through.
  setTimeout(() => (allowSwitch = false), resumeMs);
}

async function registerServiceWorker(wasControlled: boolean): Promise<void> {
  const container = workers();
  if (registered || !container) return;
  // Set before the first await, so a second call in the meantime does not register again.
  registered = true;
  try {
    const registration = await container.register("/sw.js");
    const watch = (worker: ServiceWorker | null) =>
      worker?.addEventListener("statechange", () => {
        // On a first visit the installed worker is no update and is not handed over, unless a
        // newer version is already being held.
        const isNewer = wasControlled || nonreactive(() => updateHeld.get());
        if (worker.state === "installed" && isNewer) handOver(registration.waiting);
      });
    // Three cases are covered: a worker installing now, one found later, and one that was already
    // waiting.
    watch(registration.installing);
    registration.addEventListener("updatefound", () => watch(registration.installing));
    handOver(registration.waiting);
  } catch (error) {
    console.log("Service worker registration failed: ", error);
    Reports.exception(error);
  }
}

function handOver(worker: ServiceWorker | null): void {
  if (!worker) return;
  workerHandedOver.set(true);
  waitingWorkers = [...waitingWorkers, worker];
  // Behind the splash screen nobody has started anything, so the update need not wait.
  if (splashScreen.visible()) ClientManager.update();
}

async function reportLowSpace(): Promise<void> {
  if (/HeadlessChrome|Tizen/.test(navigator.userAgent)) return;
  try {
    const { quota, usage } = await getStorageSpace();
    if (quota < 25_000_000)
      Reports.message("Storage quota is insufficient to install.", {
        extra: { quota, usage, quotaMb: `${(quota / 1_000_000).toFixed(1)} MB` },
      });
  } catch (error) {
    Reports.message(`Error reporting low space. ${String(error)}`);
  }
}

function afterLoad(fn: () => void): void {
  // The load event does not fire again once the page is complete, so the function runs at once.
  if (document.readyState === "complete") fn();
  else window.addEventListener("load", fn, { once: true });
}
