/*
 * One mixer channel as a chain of audio nodes: equaliser, volume, pan if there is one,
 * attenuation, mute. Playbacks enter at inputNode, and outputNode is what the mixer connects to
 * the master. Setters glide to their value through moveSmoothly, and getters read the node's
 * present value, so during a glide they report where it is and not where it is going.
 */
import { Reports } from "../../../../platform/reports/Reports";
import { bounded } from "../../../lib/numbers";
import { Channel } from "../base/Channel";
import type { EQBand } from "../base/EQ";
import type { Playback } from "../base/Playback";
import { moveSmoothly, quick } from "./smoothly";
import { stereoGain } from "./stereoGain";
import { WebAudioEQ } from "./WebAudioEQ";
import type { WebAudioPlayback } from "./WebAudioPlayback";

const attenuated = 0.15;

/** Equaliser, volume, pan, attenuation, mute. */
export class WebAudioChannel extends Channel {
  override readonly eq: WebAudioEQ;
  readonly gainNode: GainNode;
  readonly panNode: StereoPannerNode | undefined;
  readonly attenuateNode: GainNode;
  readonly muteNode: GainNode;

  constructor(
    readonly context: BaseAudioContext,
    id: string,
    bands?: readonly EQBand[],
  ) {
    super(id);
    this.eq = new WebAudioEQ(context, bands);
    this.gainNode = stereoGain(context);
    this.panNode = makePanner(context);
    this.attenuateNode = context.createGain();
    this.muteNode = stereoGain(context);
    this.eq.outputNode.connect(this.gainNode);
    // connect returns the node it was given, which makes the chain; without a panner the volume
    // goes straight on to the attenuation.
    if (this.panNode) this.gainNode.connect(this.panNode).connect(this.attenuateNode);
    else this.gainNode.connect(this.attenuateNode);
    this.attenuateNode.connect(this.muteNode);
  }

  get inputNode(): AudioNode {
    return this.eq.inputNode;
  }

  get outputNode(): AudioNode {
    return this.muteNode;
  }

  /** The context's time, or 0 when the platform gives nonsense. */
  get currentTime(): number {
    const { currentTime } = this.context;
    // AudioParam methods throw on a time that isn't finite, whereas 0 lies in the past and takes
    // effect at once.
    if (Number.isFinite(currentTime)) return currentTime;
    Reports.message("currentTime is " + currentTime, { level: "error" });
    return 0;
  }

  override canPan(): boolean {
    return !!this.panNode;
  }

  override get volume(): number {
    return this.gainNode.gain.value;
  }

  override set volume(volume: number) {
    moveSmoothly(this.gainNode.gain, volume, this.currentTime, quick);
  }

  override get muted(): boolean {
    // Exactly 0 counts as muted, so this still says false while the sound is fading out.
    return this.muteNode.gain.value === 0;
  }

  override set muted(muted: boolean) {
    moveSmoothly(this.muteNode.gain, muted ? 0 : 1, this.currentTime, {
      timeConstant: 0.06,
      exactAfter: 0.4,
    });
  }

  override get attenuate(): boolean {
    // True as soon as the gain drops below 1, and after release until it is back at 1.
    return this.attenuateNode.gain.value < 1;
  }

  override set attenuate(attenuate: boolean) {
    moveSmoothly(this.attenuateNode.gain, attenuate ? attenuated : 1, this.currentTime, {
      timeConstant: 0.12,
      exactAfter: 0.8,
    });
  }

  override get pan(): number {
    return this.panNode?.pan.value ?? 0;
  }

  override set pan(pan: number) {
    // A panner takes -1 for left to 1 for right. Without one the value is dropped, and pan goes on
    // reading 0.
    if (this.panNode) moveSmoothly(this.panNode.pan, bounded(pan, -1, 1), this.currentTime, quick);
  }

  protected override _linkPlaybackToChannel(playback: Playback): void {
    // The node exists only once the sample is loaded and started; a playback destroyed before that
    // never gets connected.
    void (playback as WebAudioPlayback).outputNodePromise.then((node) => node.connect(this.inputNode));
  }
}

function makePanner(context: BaseAudioContext): StereoPannerNode | undefined {
  try {
    const panner = context.createStereoPanner();
    // Takes its input as two channels whatever arrives, so the mono sound from the equaliser is
    // panned by the stereo rule.
    panner.channelCount = 2;
    panner.channelCountMode = "explicit";
    return panner;
  } catch {
    // Where the platform has no stereo panner the call above throws, and canPan() then says false.
    return undefined;
  }
}
