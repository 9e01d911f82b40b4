/*
 * Mixes through a plug-in: setters bound the value, keep it here and send it on, and getters
 * answer from the kept copy without asking the plug-in. Calls aren't awaited, so a setter returns
 * before the plug-in has answered, and a rejected call is reported while the kept value stays.
 * `FMBMixer` hands the one plug-in to the master, to each channel and to its equaliser, and
 * channels are addressed by id.
 */
import { Reports } from "../../../../platform/reports";
import { bounded } from "../../../lib/numbers";
import { Channel } from "../base/Channel";
import { EQ } from "../base/EQ";
import type { EQBand } from "../base/EQ";
import { boundedPitchShift, Mixer } from "../base/Mixer";
import type { MasterChannel } from "../base/Mixer";
import type { FMBPlugin } from "./FMBPlugin";

const attenuated = 0.15;
/**
 * Applied only on the way out: a master volume of 0.5 is sent as 2 but still reads as 0.5.
 */
const masterGain = 4;

/**
 * Ends each plug-in call's promise chain, as no caller is there to catch a rejection.
 */
const report = (error: unknown) => Reports.exception(error);

export class FMBMixer extends Mixer {
  override readonly masterChannel: FMBMasterChannel;

  constructor(private readonly plugin: FMBPlugin) {
    super();
    this.masterChannel = new FMBMasterChannel(plugin);
  }

  protected override _createChannel(id: string): FMBChannel {
    return new FMBChannel(id, this.plugin);
  }
}

class FMBMasterChannel implements MasterChannel {
  private _volume = 1;
  private _pitchShift = 0;

  constructor(private readonly plugin: FMBPlugin) {}

  get volume(): number {
    return this._volume;
  }

  set volume(volume: number) {
    this._volume = bounded(volume, 0, 1);
    this.plugin.setMasterVolume(masterGain * this._volume).catch(report);
  }

  get pitchShift(): number {
    return this._pitchShift;
  }

  set pitchShift(cents: number) {
    // 150 cents become 100 and NaN becomes 0, and the getter returns that bounded value.
    this._pitchShift = boundedPitchShift(cents);
    this.plugin.setMasterPitchShift(this._pitchShift).catch(report);
  }
}

class FMBEQ extends EQ {
  constructor(
    private readonly channel: string,
    private readonly plugin: FMBPlugin,
  ) {
    super();
  }

  /**
   * Sends the whole set of bands even when `setBandAt` changed just one.
   */
  override _set(bands: readonly EQBand[]): void {
    this._bands = bands;
    this.plugin.setChannelEQ(this.channel, bands).catch(report);
  }
}

/** The plug-in mixes; here stand the values it was told. */
export class FMBChannel extends Channel {
  override readonly eq: FMBEQ;
  private _volume = 1;
  private _attenuate = false;
  private _muted = false;
  private _pan = 0;

  constructor(
    id: string,
    private readonly plugin: FMBPlugin,
  ) {
    super(id);
    this.eq = new FMBEQ(id, plugin);
  }

  override canPan(): boolean {
    return true;
  }

  override get volume(): number {
    return this._volume;
  }

  override set volume(volume: number) {
    // Keeps the volume without the attenuation, so that lifting the latter brings back the full
    // level.
    this._volume = bounded(volume, 0, 1);
    this.sendVolume();
  }

  override get attenuate(): boolean {
    return this._attenuate;
  }

  override set attenuate(attenuate: boolean) {
    this._attenuate = !!attenuate;
    this.sendVolume();
  }

  override get muted(): boolean {
    return this._muted;
  }

  /**
   * Muting is a command of its own and leaves the volume alone, so unmuting needn't send the
   * volume again.
   */
  override set muted(muted: boolean) {
    this._muted = !!muted;
    this.plugin.setChannelMuted(this.id, this._muted).catch(report);
  }

  override get pan(): number {
    return this._pan;
  }

  override set pan(pan: number) {
    this._pan = bounded(pan, -1, 1);
    this.plugin.setChannelPan(this.id, this._pan).catch(report);
  }

  /** The plug-in routes each sound by the channel its command names. */
  protected override _linkPlaybackToChannel(): void {}

  /**
   * Volume and attenuation share one plug-in value, so a change to either sends their product: 0.5
   * attenuated goes out as 0.075.
   */
  private sendVolume(): void {
    const volume = this._volume * (this._attenuate ? attenuated : 1);
    this.plugin.setChannelVolume(this.id, volume).catch(report);
  }
}
