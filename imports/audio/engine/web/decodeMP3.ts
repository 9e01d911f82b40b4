/*
 * Asks canNativelyDecode first and turns to MP3DecoderPool on a no or on a failed decode.
 */
import { decodeAudio } from "../../../../platform/audio";
import { Reports } from "../../../../platform/reports/Reports";
import { canNativelyDecode } from "./canNativelyDecode";
import { MP3DecoderPool } from "./MP3DecoderPool";

/** By the platform's own decoder where it can, else by ours. */
export async function decodeMP3(context: BaseAudioContext, bytes: ArrayBuffer): Promise<AudioBuffer> {
  if (!(await canNativelyDecode({ context, format: "mp3" }))) return MP3DecoderPool.decode(context, bytes);
  try {
    // The await keeps a rejection inside the try; returned bare, it would skip the fallback.
    return await decodeAudio(context, bytes);
  } catch (error) {
    Reports.exception(error);
    return MP3DecoderPool.decode(context, bytes);
  }
}
