/*
 * Hands out MP3 decoders that each live in a web worker, with the decoder package imported on
 * demand when a worker object is built.
 */
import { DecoderPool } from "./DecoderPool";
import type { DecodedAudio, DecoderWorker } from "./DecoderPool";

/** Loaded only where the platform can't decode MP3 itself. */
class MP3DecoderWorker implements DecoderWorker {
  /**
   * The import starts at construction; ready, decode and reset share this one promise, so calls
   * made early wait.
   */
  private readonly decoder = import("mpg123-decoder").then(async ({ MPEGDecoderWebWorker }) => {
    const decoder = new MPEGDecoderWebWorker();
    await decoder.ready;
    return decoder;
  });
  readonly ready = this.decoder;

  async decode(bytes: Uint8Array): Promise<DecodedAudio> {
    return (await this.decoder).decode(bytes);
  }

  async reset(): Promise<void> {
    await (await this.decoder).reset();
  }
}

export const MP3DecoderPool = new DecoderPool(() => new MP3DecoderWorker(), 2);
