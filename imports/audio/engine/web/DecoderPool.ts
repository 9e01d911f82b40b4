export interface DecodedAudio {
  channelData: Float32Array[];
  samplesDecoded: number;
  sampleRate: number;
}

/** A decoding library in a background worker. */
export interface DecoderWorker {
  ready: Promise<unknown>;
  decode(bytes: Uint8Array): Promise<DecodedAudio>;
  reset(): Promise<unknown>;
}

/** Decodes one file at a time, the workers taking turns. Everything comes out mono. */
export class DecoderPool {
  private workers: DecoderWorker[] = [];
  private nextThreadIndex = 0;
  private lastJob: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly makeWorker: () => DecoderWorker,
    private readonly threadCount: number,
  ) {}

  async decode(context: BaseAudioContext, bytes: ArrayBuffer): Promise<AudioBuffer> {
    if (this.workers.length === 0) this.workers = Array.from({ length: this.threadCount }, this.makeWorker);
    const worker = this.workers[this.nextThreadIndex]!;
    this.nextThreadIndex = (this.nextThreadIndex + 1) % this.threadCount;
    const job = this.lastJob.then(() => decodeWith(worker, bytes));
    this.lastJob = job.catch(() => undefined);
    const { channelData, samplesDecoded, sampleRate } = await job;
    const rate = sampleRate > 40000 && sampleRate < 50000 ? sampleRate : 44100;
    const buffer = context.createBuffer(1, samplesDecoded, rate);
    buffer.copyToChannel(channelData[0]!.slice(0, samplesDecoded), 0);
    return buffer;
  }
}

async function decodeWith(worker: DecoderWorker, bytes: ArrayBuffer): Promise<DecodedAudio> {
  await worker.ready;
  // Also after a file it could not read, or the next one fails with it.
  const decoded = await worker.decode(new Uint8Array(bytes)).finally(() => worker.reset());
  if (!decoded.samplesDecoded) throw new Error("The MP3 decoder library failed to decode the audio");
  return decoded;
}
