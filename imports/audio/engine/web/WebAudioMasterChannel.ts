/*
 * The last stretch before the speakers: volume, compressor, final gain, destination. Mixer
 * channels are connected to the volume node. The pitch shift touches no node here; it is kept as a
 * number that playbacks read as a rate when they start.
 */
import { boundedPitchShift } from "../base/Mixer";
import type { MasterChannel } from "../base/Mixer";
import { masterCompressor } from "../base/masterCompressor";
import { moveSmoothly, quick } from "./smoothly";
import { stereoGain } from "./stereoGain";

/**
 * The twelfth root of two: twelve such steps double the frequency.
 */
const semitone = 1.059463094659;

export class WebAudioMasterChannel implements MasterChannel {
  readonly gainNode: GainNode;
  readonly compressorNode: DynamicsCompressorNode;
  readonly finalOutputNode: GainNode;
  private _pitchShift = 0;

  constructor(private readonly context: BaseAudioContext) {
    this.gainNode = stereoGain(context);
    this.compressorNode = context.createDynamicsCompressor();
    this.compressorNode.channelCount = 2;
    this.compressorNode.channelCountMode = "explicit";
    // The settings' keys serve as names of the compressor's parameters, so a key that isn't one
    // would fail here.
    for (const name of Object.keys(masterCompressor) as (keyof typeof masterCompressor)[])
      this.compressorNode[name].value = masterCompressor[name];
    this.finalOutputNode = stereoGain(context);
    this.gainNode.connect(this.compressorNode).connect(this.finalOutputNode).connect(context.destination);
  }

  connectToOutput(node: AudioNode): void {
    node.connect(this.gainNode);
  }

  disconnectFromOutput(node: AudioNode): void {
    node.disconnect(this.gainNode);
  }

  get volume(): number {
    return this.gainNode.gain.value;
  }

  set volume(volume: number) {
    // The volume lies before the compressor, so turning it up also makes the compressor work
    // harder.
    moveSmoothly(this.gainNode.gain, volume, this.context.currentTime, quick);
  }

  get pitchShift(): number {
    return this._pitchShift;
  }

  set pitchShift(cents: number) {
    this._pitchShift = boundedPitchShift(cents);
  }

  /** For sounds started from now on. */
  get masterPlaybackRate(): number {
    // The shift is in cents, 100 to the semitone: 200 gives 1.0595 squared, about 1.122, and -100
    // gives about 0.944.
    return this._pitchShift === 0 ? 1 : semitone ** (this._pitchShift / 100);
  }
}
