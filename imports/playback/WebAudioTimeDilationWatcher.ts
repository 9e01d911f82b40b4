/*
 * Compares, about once a second, how far the audio clock and the wall clock have moved, and keeps
 * the differences newest first. When the latest ones add up to too much drift, it reports once per
 * `start`, and on Apple devices also shows a notice. The timer is shared by the module, so only
 * one context is watched at a time.
 */
import { pageSeconds } from "../../platform/audio";
import { device } from "../../platform/device";
import { Reports } from "../../platform/reports/Reports";
import { timeDilationMessage } from "../audio/engine/audioIssueMessages";
import { showAudioIssueNotice } from "../audio/engine/showAudioIssueNotice";

/**
 * The newest 8 differences decide, while up to 20 are kept for the report.
 */
const judged = 8;
const kept = 20;
const mostDrift = 0.4;

let timer: ReturnType<typeof setInterval> | undefined;

/** Watches that the audio clock keeps pace with the wall clock while the band plays. */
export const WebAudioTimeDilationWatcher = {
  start(context: BaseAudioContext): void {
    this.stop();
    let wallBefore = pageSeconds();
    let audioBefore = context.currentTime;
    let discrepancies: number[] = [];
    let reported = false;
    timer = setInterval(() => {
      const wall = pageSeconds() - wallBefore;
      const audio = context.currentTime - audioBefore;
      // Moves on to the reading just taken, even if the sample is then dropped, so that a pause
      // doesn't spill into the next one.
      wallBefore += wall;
      audioBefore += audio;
      // A timer that was held up or a context that was suspended says nothing about the rate.
      if (wall > 1.05 || audio < 0.8) return;
      discrepancies = [wall - audio, ...discrepancies].slice(0, kept);
      // Losing 0.06 s in each sample gives 8 × 0.06 = 0.48, above the limit of 0.4; losing 0.04 s
      // gives 0.32 and passes. The sign doesn't matter, so a fast clock is caught too.
      const drift = discrepancies.slice(0, judged).reduce((sum, difference) => sum + difference, 0);
      if (reported || discrepancies.length < judged || Math.abs(drift) <= mostDrift) return;
      reported = true;
      report(discrepancies, context.currentTime);
    }, 1000);
  },

  stop(): void {
    clearInterval(timer);
  },
};

function report(discrepancies: number[], contextTime: number): void {
  const { isApple, isMac } = device();
  const recentDiscrepancies = discrepancies.map((value) => value.toFixed(3)).join(",");
  console.error("AudioContext.currentTime discrepancies: " + recentDiscrepancies);
  Reports.message(`AudioContext.currentTime running at wrong rate (${isApple ? "Apple" : "not Apple"})`, {
    level: "error",
    extra: { recentDiscrepancies, contextTime: contextTime.toFixed(3) },
  });
  if (isApple)
    showAudioIssueNotice({ message: timeDilationMessage(), action: isMac ? "reload" : "restart-help" });
}
