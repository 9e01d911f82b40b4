/*
 * Gets the audio engine going in up to three steps: a plain start, a restart of the audio system,
 * and a change to Web Audio. Later steps are tried only when the error shows a lost session, and
 * the restart only where the engine can be torn down. Failures are reported at every step, but the
 * user hears of them only after the change to Web Audio or when that fails too.
 */
import { device } from "../../platform/device";
import { Dialogs, markup, ToastAlert } from "../../platform/dialogs";
import { Reports } from "../../platform/reports/Reports";
import { AudioManager } from "../audio/engine/AudioManager";
import { AudioSystem } from "../audio/AudioSystem";

const pause = 0.3;
/** The native engine has lost its session, and only a new one helps. */
const lostSession = /Code=(51|-50)/;

/** Starts the audio engine, or what can stand in for it. False when nothing can play; the user has been told. */
export async function startEngine(): Promise<boolean> {
  try {
    await AudioManager.gonnaPlay();
    return true;
  } catch (error) {
    Reports.message("Failed to start AudioManager (first attempt)", { level: "error", extra: { error } });
    // Any other error has been reported by now, and the caller is told to go on.
    if (!lostSession.test(describe(error))) return true;
    if (AudioManager.canTearDown) {
      Reports.message("Restarting audio system due to iOS 17 bug...", { extra: { error } });
      try {
        await AudioSystem.restart({ pause });
        await AudioManager.gonnaPlay();
        return true;
      } catch (secondError) {
        Reports.message("The native audio engine failed to restart", {
          level: "error",
          extra: { error: secondError },
        });
      }
    }
    // Reached when the engine cannot be torn down, or when the restart or the start after it has
    // failed.
    return fallBackToWebAudio();
  }
}

async function fallBackToWebAudio(): Promise<boolean> {
  Reports.message("Falling back to Web Audio API...");
  // Read before the switch, because the choice of message below depends on the engine that failed.
  const { canTearDown } = AudioManager;
  AudioManager.fallbackToWebAudio();
  try {
    await AudioSystem.restart({ pause });
    await AudioManager.gonnaPlay();
  } catch (error) {
    Reports.message("Unable to fall back to Web Audio API", { level: "error", extra: { error } });
    tellItCannotPlay(error);
    return false;
  }
  if (canTearDown)
    ToastAlert.alert(
      "We had to fall back to an older audio system due to a bug in iOS 17. If you don't hear any audio, please ensure your device is not in silent mode.",
      "danger",
    );
  else
    void Dialogs.alert({
      message:
        "We had to fall back to an older audio system due to an Apple bug in iOS 17. The latest version of the iOS app includes a better workaround for this issue.",
    });
  return true;
}

function tellItCannotPlay(error: unknown): void {
  const wayOut = device().isPhoneApp
    ? markup`<a href="/help/restart-ios" class="js-global-openHelpWindow" data-help-page="restart-ios">restart the app</a>`
    : markup`<a href="">reload this page</a>`;
  ToastAlert.alert(
    markup`Unable to start playback due to a problem with the audio system. We recommend that you ${wayOut} to get it working again.<br><br>Error message: ${describe(error)}`,
    "danger",
  );
}

/** As JSON, in which an error has its message. */
function describe(error: unknown): string {
  // A plain error turns into "{}" as JSON, since its message is not enumerable, and the test for a
  // lost session would find nothing. With this, an error "Code=51" becomes {"message":"Code=51"}
  // and matches.
  if (error instanceof Error && !("toJSON" in error)) return JSON.stringify({ message: error.message });
  // JSON.stringify gives undefined for undefined or a function, and String fills in for it.
  return JSON.stringify(error) ?? String(error);
}
