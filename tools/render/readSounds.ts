/*
 * Reads each audio package once, then decodes the samples one after another with a single MP3
 * decoder, keeping the first channel of each. One sample rate is returned for all, the last one
 * decoded, so the samples have to share it.
 */
import { readFile } from "node:fs/promises";
import path from "node:path";
import { MPEGDecoder } from "mpg123-decoder";
import { AudioPackage } from "../../imports/audio/samples/AudioPackage";
import { allSampleDefinitions } from "../../imports/audio/samples/sampleDefinitions";

const folder = path.join(import.meta.dirname, "../../sounds/packages");

/** Every sound of the band out of its package, decoded. */
export async function readSounds(): Promise<{ sounds: Map<string, Float32Array>; sampleRate: number }> {
  const decoder = new MPEGDecoder();
  await decoder.ready;
  const packages = new Map<string, AudioPackage>();
  for (const packageId of new Set(allSampleDefinitions.map((definition) => definition.packageId))) {
    const file = await readFile(path.join(folder, `${packageId}_mp3.audiopkg`));
    // Copying into a new Uint8Array gives a buffer that holds just this file; a Node Buffer may be
    // a view into a larger one.
    packages.set(packageId, new AudioPackage(new Uint8Array(file).buffer, "mp3"));
  }
  const sounds = new Map<string, Float32Array>();
  let sampleRate = 0;
  for (const { id, packageId } of allSampleDefinitions) {
    const decoded = decoder.decode(new Uint8Array(packages.get(packageId)!.getFileBuffer(id)));
    sounds.set(id, decoded.channelData[0]!);
    sampleRate = decoded.sampleRate;
    // Clears the decoder's state, so that one sample's stream doesn't run on into the next.
    await decoder.reset();
  }
  decoder.free();
  return { sounds, sampleRate };
}
