import { decodeAudio } from "../../../../platform/audio";
import { device } from "../../../../platform/device";
import { probeFiles } from "./probeFiles";

const answers = new Map<string, Promise<boolean>>();

/** Whether the platform decodes a format, found out once with a tiny file. */
export async function canNativelyDecode({
  context,
  format,
}: {
  context: BaseAudioContext;
  format: string;
}): Promise<boolean> {
  // These versions decode the probe and then fail on longer files.
  if (format === "opus" && device().isSafari && /Version\/1[0-4]/.test(navigator.userAgent)) return false;
  const probe = probeFiles.get(format);
  if (!probe) return true;
  let answer = answers.get(format);
  if (!answer) answers.set(format, (answer = decodes(context, probe())));
  return answer;
}

async function decodes(context: BaseAudioContext, file: Uint8Array<ArrayBuffer>): Promise<boolean> {
  try {
    await decodeAudio(context, file.buffer);
    return true;
  } catch {
    return false;
  }
}
