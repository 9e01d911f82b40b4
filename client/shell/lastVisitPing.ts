import { rpcTouchLastVisit } from "../../imports/methods/general";
import { Account, connection } from "../../platform/connection";
import { device } from "../../platform/device";
import { autorun } from "../../platform/reactive";
import { router } from "../../platform/router";

const quietMs = 10_000;
const delayMs = 3000;

/** Tells the server now and then that the user is here: once for a run of quick changes of page. */
export function startLastVisitPing(): void {
  let lastTrigger = -Infinity;
  autorun(
    () => {
      router.path();
      if (!connection.connected() || !Account.userId()) return;
      const now = performance.now();
      const isQuiet = now - lastTrigger >= quietMs;
      lastTrigger = now;
      if (!isQuiet) return;
      setTimeout(() => {
        rpcTouchLastVisit(device().isPhoneApp ? { cordova: true } : {}).catch(() => {});
      }, delayMs);
    },
    { detached: true },
  );
}
