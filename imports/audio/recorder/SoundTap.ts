import { Reports } from "../../../platform/reports";

export type StereoBlock = [left: Float32Array<ArrayBuffer>, right: Float32Array<ArrayBuffer>];

const blockFrames = 16_384;
const processorName = "sound-tap";

/** Runs on the audio thread, so a busy page loses nothing of the recording. */
const processor = `registerProcessor("${processorName}", class extends AudioWorkletProcessor {
  constructor() {
    super();
    this.begin();
    this.port.onmessage = () => { this.ended = true; };
  }
  begin() {
    this.block = [new Float32Array(${blockFrames}), new Float32Array(${blockFrames})];
    this.filled = 0;
  }
  process([input], [output]) {
    input.forEach((side, i) => this.block[i].set(side, this.filled));
    this.filled += output[0].length;
    if (this.filled === ${blockFrames}) {
      this.port.postMessage(this.block, this.block.map(({ buffer }) => buffer));
      this.begin();
    }
    return !this.ended;
  }
});`;

/** Gives all that goes through a node, block by block. */
export class SoundTap {
  private readonly node: AudioNode;

  constructor(
    private readonly source: AudioNode,
    onBlock: (block: StereoBlock) => void,
  ) {
    const { context } = source;
    this.node = context.audioWorklet ? tapOnAudioThread(context, onBlock) : tapOnPage(context, onBlock);
    source.connect(this.node);
    // It runs only while it leads somewhere; it writes nothing to its output.
    this.node.connect(context.destination);
  }

  /** Needed once for each context, before the first tap. */
  static async prepare({ audioWorklet }: BaseAudioContext): Promise<void> {
    const address = URL.createObjectURL(new Blob([processor], { type: "text/javascript" }));
    await audioWorklet?.addModule(address).finally(() => URL.revokeObjectURL(address));
  }

  end(): void {
    if (this.node instanceof ScriptProcessorNode) this.node.onaudioprocess = null;
    else (this.node as AudioWorkletNode).port.postMessage("end");
    this.node.disconnect();
    try {
      this.source.disconnect(this.node);
    } catch (error) {
      Reports.exception(error);
    }
  }
}

function tapOnAudioThread(context: BaseAudioContext, onBlock: (block: StereoBlock) => void): AudioNode {
  const node = new AudioWorkletNode(context, processorName, {
    channelCount: 2,
    channelCountMode: "explicit",
    outputChannelCount: [2],
  });
  node.port.onmessage = ({ data }: MessageEvent<StereoBlock>) => onBlock(data);
  return node;
}

/** Pages that came without encryption have no worklets. */
function tapOnPage(context: BaseAudioContext, onBlock: (block: StereoBlock) => void): AudioNode {
  const node = context.createScriptProcessor(blockFrames, 2, 2);
  node.onaudioprocess = ({ inputBuffer }) =>
    onBlock([0, 1].map((side) => inputBuffer.getChannelData(side).slice()) as StereoBlock);
  return node;
}
