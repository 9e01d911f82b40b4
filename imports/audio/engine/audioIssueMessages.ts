/*
 * Words the explanations for two audio failures, picked by what `device()` says at each call. One
 * is for a context that never gets going and is a plain string. The other is for playback that
 * will break off and is a `Message`, with a link when the settings hold an address for it.
 */
import { device } from "../../../platform/device";
import { markup } from "../../../platform/dialogs";
import type { Message } from "../../../platform/dialogs";
import { settings } from "../../../platform/settings";

/**
 * Tail of a sentence: it opens with a space and brings its own full stop, so both users append it
 * straight after "Native Audio".
 */
const advancedSettings =
  " in the Advanced Settings (from the top-left menu of Quaver Mill's main screen) which should resolve this issue.";

/** Why nothing is heard although the audio context says it runs. */
export function stuckContextMessage(): string {
  const { isApple, isMac, isPhoneApp } = device();
  // The order matters: with other systems and then Macs gone, what remains is worded as iOS.
  if (!isApple)
    return "Unable to start the Web Audio engine. Reloading Quaver Mill should resolve this issue for now. (If it doesn't, please restart your device.)";
  if (isMac)
    return "Unable to start the Web Audio engine due a bug in Safari/macOS. We're working on a native desktop app that will circumvent the issue, in case Apple takes a long time to fix their bug. In the meantime, reloading Quaver Mill should get things working again, and you can use Chrome or Firefox to avoid this issue altogether.";
  const cause = "Unable to start the Web Audio engine due to a bug in iOS.";
  return isPhoneApp
    ? `${cause} We recommend enabling "Native Audio"${advancedSettings}`
    : `${cause} We recommend installing the Quaver Mill app, whose own audio engine doesn't depend on the browser's.`;
}

/** Why the sound will break off on systems whose audio clock runs at the wrong rate. */
export function timeDilationMessage(): Message {
  const { isMac, isPhoneApp } = device();
  // Each piece of advice starts with a space, as it follows "15." directly; outside a Mac and the
  // phone app it is empty and the message ends there.
  const advice = isMac
    ? " Apple will most likely fix the bug in a future release of Safari/macOS, but who knows when exactly. In the meantime, we recommend using another browser like Chrome or Firefox to avoid this issue. Reloading this page and/or restarting your Mac may fix it for now as well."
    : isPhoneApp
      ? ` We recommend enabling "Native Audio"${advancedSettings}`
      : "";
  const system = isMac ? "Safari" : "iOS";
  const { audioFaultUrl } = settings;
  // Only the variant with a link needs `markup`; without an address the same sentence goes out as
  // a plain string.
  return audioFaultUrl
    ? markup`Playback will cut out shortly (if it hasn't already) due to <a href="${audioFaultUrl}" target="_blank">a bug</a> in ${system} 15.${advice}`
    : `Playback will cut out shortly (if it hasn't already) due to a bug in ${system} 15.${advice}`;
}
