/*
 * Fetches a sample's file and decodes it according to its format, once per id.
 */
import { decodeAudio } from "../../../../platform/audio";
import { AudioPackageLoader } from "../../samples/AudioPackageLoader";
import { decodeMP3 } from "./decodeMP3";

/** Outlives engine restarts: a decoded buffer serves every later context. */
const buffers = new Map<string, Promise<AudioBuffer>>();

export function getBufferForSample(context: BaseAudioContext, id: string): Promise<AudioBuffer> {
  let promise = buffers.get(id);
  // The promise is stored before decoding is done, so callers that ask for the same id meanwhile
  // share one decoding.
  if (!promise) buffers.set(id, (promise = decode(context, id)));
  return promise;
}

async function decode(context: BaseAudioContext, id: string): Promise<AudioBuffer> {
  const { buffer, format } = await AudioPackageLoader.getFileForSample(id);
  return format === "mp3" ? decodeMP3(context, buffer) : decodeAudio(context, buffer);
}
