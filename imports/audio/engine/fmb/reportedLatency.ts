/*
 * Gives the latest output latency in seconds and starts asking the phone for it on first use. The
 * value and the polling flag belong to the module, so all callers share one poll.
 */
import { deviceReady } from "../../../../platform/bridges";
import type { NativeExtrasBridge } from "../../../../platform/bridges";
import { device } from "../../../../platform/device";
import { Reports } from "../../../../platform/reports";
import { bounded } from "../../../lib/numbers";

const longestMs = 3000;

let seconds = 0;
let polling = false;

/** What the phone says lies between its engine and the ear; headphones change it while the band plays. */
export function reportedLatency(): number {
  if (!polling) {
    // Set before the bridge is ready, so that calls made meanwhile don't start a second poll.
    polling = true;
    void deviceReady().then(({ nativeExtras }) => nativeExtras && poll(nativeExtras));
  }
  return seconds;
}

function poll(extras: NativeExtrasBridge): void {
  // The next question is planned only after an answer or a failure.
  const again = () => setTimeout(() => poll(extras), device().isAndroid ? 10_000 : 3000);
  const fail = (error: unknown) => {
    // The error's text is the key, so a failure that repeats is reported once while polling goes
    // on.
    Reports.once("latency " + String(error), () => Reports.exception(error));
    again();
  };
  try {
    extras.getLatency?.(
      undefined,
      (milliseconds) => {
        const reported = Number(milliseconds);
        // 250 ms gives 0.25 and 5000 ms gives 3; what isn't a number gives 0.
        seconds = Number.isNaN(reported) ? 0 : bounded(reported, 0, longestMs) / 1000;
        again();
      },
      fail,
    );
  } catch (error) {
    fail(error);
  }
}
