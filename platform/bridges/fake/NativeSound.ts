/*
 * Turns audio commands into a web audio graph. `run` takes one command at a time: sample data is
 * decoded into `buffers`, settings change the nodes of a channel or of the master, and
 * `playSample` starts a source that runs through its channel into the master. The `playbackId`
 * ties a playback to its later fade or stop.
 */
import { makeAudioContext } from "../../audio";

type Argument = Record<string, unknown>;

interface Band {
  type?: string;
  freq: number;
  q: number;
  gain: number;
}

interface ChannelNodes {
  input: AudioNode;
  bands: BiquadFilterNode[];
  volume: GainNode;
  mute: GainNode;
  pan: StereoPannerNode;
}

/** What the native engine would let be heard, through a web audio graph. */
export class NativeSound {
  private readonly context = makeAudioContext();
  private readonly master = this.context.createGain();
  private readonly masterBands = makeBands(this.context);
  private readonly channels = new Map<string, ChannelNodes>();
  private readonly buffers = new Map<string, Promise<AudioBuffer>>();
  private readonly playing = new Map<
    string,
    { source: AudioBufferSourceNode; gain: GainNode; volume: number }
  >();
  /**
   * Read when a playback starts, so a new pitch shift leaves sounds already playing as they are.
   */
  private rate = 1;

  constructor() {
    connectRow([this.master, ...this.masterBands, this.context.destination]);
  }

  run(command: string, argument: Argument): void {
    const number = (name: string) => argument[name] as number;
    const channel = () => this.channel(argument.channel as string);
    switch (command) {
      case "startEngine":
        return void this.context.resume();
      case "stopEngine":
        return void this.context.suspend();
      case "storeSample": {
        const bytes = argument.audioData as Uint8Array<ArrayBuffer>;
        // decodeAudioData detaches the buffer it gets, so it gets a copy and the caller's bytes
        // stay usable. The promise is stored at once, so a playSample that comes before decoding
        // ends waits for it.
        this.buffers.set(argument.sampleId as string, this.context.decodeAudioData(bytes.slice().buffer));
        return;
      }
      case "setMasterVolume":
        this.master.gain.value = number("volume") / 4;
        return;
      case "setMasterEQ":
        return setBands(this.masterBands, argument as unknown as Band[]);
      case "setMasterPitchShift":
        // 1200 cents double the rate, -1200 halve it.
        this.rate = 2 ** (number("cents") / 1200);
        return;
      case "setChannelVolume":
        channel().volume.gain.value = number("volume");
        return;
      case "setChannelMuted":
        channel().mute.gain.value = argument.muted ? 0 : 1;
        return;
      case "setChannelPan":
        channel().pan.pan.value = number("pan");
        return;
      case "setChannelEQ":
        setBands(channel().bands, argument.bands as Band[]);
        return;
      case "playSample":
        return void this.play(argument);
      case "fadePlayback":
      case "stopPlayback":
        return this.fade(argument, command === "stopPlayback");
    }
  }

  /** Commands carry times of the page's clock. */
  private audioTime(pageSeconds: number): number {
    // With the context at 5 s and the page at 12 s, a time of 12.5 becomes 5.5. A negative start
    // time would throw, hence the floor of 0.
    return Math.max(0, this.context.currentTime + pageSeconds - performance.now() / 1000);
  }

  private async play(argument: Argument): Promise<void> {
    const buffer = await this.buffers.get(argument.sampleId as string);
    if (!buffer) return;
    const { context } = this;
    const source = context.createBufferSource();
    const gain = context.createGain();
    const volume = argument.volume as number;
    const at = this.audioTime(argument.atTime as number);
    const fadeIn = argument.fadeInDuration as number;
    source.buffer = buffer;
    source.playbackRate.value = this.rate * (argument.playbackRate as number);
    gain.gain.value = fadeIn ? 0 : volume;
    // A third of the duration as time constant brings the gain to about 95% of `volume` when the
    // fade-in is over.
    if (fadeIn) gain.gain.setTargetAtTime(volume, at, fadeIn / 3);
    source.connect(gain).connect(this.channel(argument.channel as string).input);
    source.start(at, argument.offset as number);
    const id = argument.playbackId as string;
    this.playing.set(id, { source, gain, volume });
    source.onended = () => this.playing.delete(id);
  }

  private fade(argument: Argument, stops: boolean): void {
    const playing = this.playing.get(argument.playbackId as string);
    if (!playing) return;
    const at = this.audioTime(argument.atTime as number);
    const duration = argument.fadeDuration as number;
    // The level is relative to the volume the playback began with: level 0.5 of volume 0.8 gives
    // 0.4.
    const level = stops ? 0 : (argument.level as number) * playing.volume;
    playing.gain.gain.setTargetAtTime(level, at, Math.max(0.001, duration / 3));
    // For a duration of 0.3 s the time constant is 0.1 s, and after 0.6 s about 0.25% of the gain
    // is left to cut off.
    if (stops) playing.source.stop(at + 2 * duration);
  }

  /**
   * Builds the channel on first use, so its settings may come before its first sound.
   */
  private channel(id: string): ChannelNodes {
    const known = this.channels.get(id);
    if (known) return known;
    const { context } = this;
    const bands = makeBands(context);
    const nodes = {
      input: bands[0]!,
      bands,
      volume: context.createGain(),
      mute: context.createGain(),
      pan: context.createStereoPanner(),
    };
    connectRow([...bands, nodes.volume, nodes.pan, nodes.mute, this.master]);
    this.channels.set(id, nodes);
    return nodes;
  }
}

function makeBands(context: BaseAudioContext): BiquadFilterNode[] {
  return Array.from({ length: 5 }, () => new BiquadFilterNode(context, { type: "peaking" }));
}

function connectRow(nodes: readonly AudioNode[]): void {
  nodes.reduce((from, to) => from.connect(to));
}

function setBands(filters: readonly BiquadFilterNode[], bands: readonly Band[]): void {
  // Bands match filters by position: there may be at most five, and fewer leave the remaining
  // filters as they were.
  bands.forEach(({ type, freq, q, gain }, i) => {
    const filter = filters[i]!;
    filter.type = !type || type === "peak" ? "peaking" : (type as BiquadFilterType);
    filter.frequency.value = freq;
    filter.Q.value = q;
    filter.gain.value = gain;
  });
}
