/*
 * Renders and encodes sounds in a worker thread. A message brings a list of jobs, which are done
 * in turn, and each is answered by its own message once it is encoded.
 */
import { parentPort } from "node:worker_threads";
import { encodeMP3 } from "./mp3";
import { renderSample } from "./render";
import { SoundBank } from "./SoundBank";

export interface Job {
  packageId: string;
  id: string;
}

export interface RenderedSample extends Job {
  bytes: Uint8Array;
  frames: number;
}

/**
 * Opening starts with the thread; all messages await this one promise, so the bank is opened only
 * once.
 */
const bank = SoundBank.open();

parentPort!.on("message", async (jobs: readonly Job[]) => {
  const opened = await bank;
  for (const job of jobs) {
    const sound = renderSample(job.packageId, job.id, opened);
    const rendered: RenderedSample = { ...job, bytes: await encodeMP3(sound), frames: sound.length };
    parentPort!.postMessage(rendered);
  }
});
