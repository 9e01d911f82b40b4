/*
 * Taps an audio node and passes its blocks to a worker, which encodes them when the recording
 * ends. Worker, tap and start time live in one field, which is set exactly while a recording runs.
 * Both finish and cancel empty it through end, but only finish asks the worker for a file.
 */
import { SoundTap } from "./SoundTap";

const bitrate = 256;

/** Records what goes through a node of the audio graph, as an MP3 file. */
export class AudioRecorder {
  private recording: { worker: Worker; tap: SoundTap; startTime: number } | undefined;

  private constructor(
    private readonly source: AudioNode,
    private readonly longestSeconds: number,
  ) {}

  static async create(source: AudioNode, longestSeconds: number): Promise<AudioRecorder> {
    // Must come before start, which builds a tap that needs its processor registered in this
    // context.
    await SoundTap.prepare(source.context);
    return new AudioRecorder(source, longestSeconds);
  }

  isRecording(): boolean {
    return this.recording !== undefined;
  }

  /** Seconds since the recording began. */
  recordingTime(): number | undefined {
    return this.recording && this.source.context.currentTime - this.recording.startTime;
  }

  start(): void {
    if (this.recording) return;
    const { sampleRate, currentTime } = this.source.context;
    const worker = new Worker(new URL("./encodeMP3.worker.ts", import.meta.url), { type: "module" });
    let framesLeft = this.longestSeconds * sampleRate;
    const tap = new SoundTap(this.source, (block) => {
      framesLeft -= block[0].length;
      // A block that would pass the limit is dropped whole, and so are later ones: 600 s at 48 kHz
      // is 28,800,000 frames, room for 1757 blocks of 16,384.
      if (framesLeft >= 0)
        worker.postMessage(
          block,
          block.map(({ buffer }) => buffer),
        );
    });
    this.recording = { worker, tap, startTime: currentTime };
  }

  /** Ends the recording and gives the file. */
  finish(): Promise<Blob> {
    if (!this.recording) return Promise.reject(new Error("There is no recording"));
    const worker = this.end()!;
    return new Promise<Blob>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<Blob>) => resolve(data);
      worker.onerror = ({ message }) => reject(new Error(message));
      // Being no array, this message tells the worker to encode the blocks posted before it.
      worker.postMessage({ sampleRate: this.source.context.sampleRate, bitrate });
    }).finally(() => worker.terminate());
  }

  cancel(): void {
    this.end()?.terminate();
  }

  private end(): Worker | undefined {
    const { recording } = this;
    recording?.tap.end();
    // Cleared at once, so a new recording can start while the old worker still encodes.
    this.recording = undefined;
    return recording?.worker;
  }
}
