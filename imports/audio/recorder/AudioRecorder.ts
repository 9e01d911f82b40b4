import { Reports } from "../../../platform/reports";

const blockFrames = 16_384;
const bitrate = 256;

/** Records what goes through a node of the audio graph, as an MP3 file. */
export class AudioRecorder {
  private recording: { worker: Worker; tap: ScriptProcessorNode; frames: number } | undefined;

  constructor(
    private readonly source: AudioNode,
    private readonly longestSeconds: number,
  ) {}

  isRecording(): boolean {
    return this.recording !== undefined;
  }

  /** Seconds since the recording began. */
  recordingTime(): number | undefined {
    return this.recording && this.recording.frames / this.source.context.sampleRate;
  }

  start(): void {
    if (this.recording) return;
    const { context } = this.source;
    const worker = new Worker(new URL("./encodeMP3.worker.ts", import.meta.url), { type: "module" });
    const tap = context.createScriptProcessor(blockFrames, 2, 2);
    const recording = (this.recording = { worker, tap, frames: 0 });
    tap.onaudioprocess = ({ inputBuffer }) => {
      recording.frames += inputBuffer.length;
      if (recording.frames > this.longestSeconds * context.sampleRate) return;
      const [left, right] = [0, 1].map((channel) => inputBuffer.getChannelData(channel).slice());
      worker.postMessage([left, right], [left!.buffer, right!.buffer]);
    };
    this.source.connect(tap);
    // It runs only while it leads somewhere; it writes nothing to its output.
    tap.connect(context.destination);
  }

  /** Ends the recording and gives the file. */
  finish(): Promise<Blob> {
    const { recording } = this;
    if (!recording) return Promise.reject(new Error("There is no recording"));
    const { worker } = recording;
    this.detach();
    return new Promise<Blob>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<Blob>) => resolve(data);
      worker.onerror = ({ message }) => reject(new Error(message));
      worker.postMessage({ sampleRate: this.source.context.sampleRate, bitrate });
    }).finally(() => worker.terminate());
  }

  cancel(): void {
    const worker = this.recording?.worker;
    this.detach();
    worker?.terminate();
  }

  private detach(): void {
    const tap = this.recording?.tap;
    this.recording = undefined;
    if (!tap) return;
    tap.onaudioprocess = null;
    tap.disconnect();
    try {
      this.source.disconnect(tap);
    } catch (error) {
      Reports.exception(error);
    }
  }
}
