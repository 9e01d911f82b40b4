/*
 * Stands in for a real audio back end by writing down what would have sounded. Preparing
 * definitions fills the library with samples, and a sample that is played creates a playback,
 * which adds a note of itself to the shared list and registers with its channel. Time stands still
 * until moveTo is called, and that is also when finished playbacks are destroyed.
 */
import type { BackEnd, ChannelDefinition } from "../audio/engine/BackEnd";
import { Channel } from "../audio/engine/base/Channel";
import { EQ } from "../audio/engine/base/EQ";
import type { EQBand } from "../audio/engine/base/EQ";
import { Mixer } from "../audio/engine/base/Mixer";
import { Playback } from "../audio/engine/base/Playback";
import type { StopOptions } from "../audio/engine/base/Playback";
import type { PlayProps } from "../audio/engine/base/PlayProps";
import { Sample } from "../audio/engine/base/Sample";
import type { PreparedSample } from "../audio/engine/base/Sample";
import { SampleLibrary } from "../audio/engine/base/SampleLibrary";
import type { ScheduledPlay } from "../audio/mixer/ScheduledPlay";
import { rateFromCents } from "../lib/numbers";

class FakeEQ extends EQ {
  override _set(bands: readonly EQBand[]): void {
    this._bands = bands;
  }
}

class FakeChannel extends Channel {
  override readonly eq = new FakeEQ();
  override volume = 1;
  override muted = false;
  override attenuate = false;
  override pan = 0;

  override canPan(): boolean {
    return true;
  }

  protected override _linkPlaybackToChannel(): void {}
}

class FakeMixer extends Mixer {
  override readonly masterChannel = { volume: 1, pitchShift: 0 };

  protected override _createChannel(id: string): FakeChannel {
    return new FakeChannel(id);
  }
}

class FakePlayback extends Playback {
  readonly noted: ScheduledPlay;

  constructor(
    sample: Sample,
    channel: Channel,
    playProps: PlayProps,
    private readonly backEnd: FakeBackEnd,
  ) {
    super({ sample, channel, playProps, currentTime: backEnd.time });
    const { sampleId, startTime, volume, offset } = this;
    // The master channel's shift is in cents and the sample's in semitones: 50 and 1 make 150. The
    // rate is fixed here, so a later change of the master shift does not alter the note.
    const cents = backEnd.mixer.masterChannel.pitchShift + 100 * playProps.pitchShift;
    const playbackRate = rateFromCents(cents);
    this.noted = { sampleId, channel: channel.id, startTime, volume, offset, playbackRate, fades: [] };
    // The list holds this same object, so fades and stops added later show up in it.
    backEnd.plays.push(this.noted);
    channel.addPlayback(this);
  }

  /**
   * A stop ends the playback two fade lengths after its time, unless the sample is over sooner.
   * Started at 1 with a duration of 4 and stopped at 2 with a fade of 0.5, it ends at 3 and not at
   * 5.
   */
  get endTime(): number {
    const { stop } = this.noted;
    const end = this.startTime + this.playDuration;
    return stop ? Math.min(end, stop.at + 2 * stop.fadeDuration) : end;
  }

  override async fade({ to, at, duration }: { to: number; at?: number; duration: number }): Promise<void> {
    // The fade is only noted and does not change the volume. Without a time it begins now.
    this.noted.fades.push({ at: at ?? this.backEnd.time, to, duration });
  }

  override async stop({ atTime, fadeDuration = 0.01 }: StopOptions = {}): Promise<void> {
    const at = atTime ?? this.backEnd.time;
    // The earliest stop wins. After a stop at 2, one at 3 is ignored, while one at 1 replaces it.
    if (this.scheduledStopTime !== undefined && this.scheduledStopTime <= at) return;
    this.scheduledStopTime = at;
    this.noted.stop = { at, fadeDuration };
  }

  protected override _destroy(): void {
    // Tells listeners that the sound is over, which here happens when moveTo passes its end.
    this.emit("end");
  }
}

class FakeSample extends Sample {
  constructor(
    definition: PreparedSample,
    private readonly backEnd: FakeBackEnd,
  ) {
    super(definition, () => backEnd.mixer);
  }

  protected override async _load(): Promise<void> {
    this.loaded = true;
  }

  protected override _createPlayback(playProps: PlayProps, channel: Channel): FakePlayback {
    return new FakePlayback(this, channel, playProps, this.backEnd);
  }

  protected override _destroy(): void {}
}

class FakeSampleLibrary extends SampleLibrary<FakeSample> {
  constructor(private readonly backEnd: FakeBackEnd) {
    super();
  }

  override async prepare(definitions: readonly PreparedSample[]): Promise<void> {
    for (const definition of definitions) {
      // The duration comes from the test's function and overrides one in the definition. Preparing
      // an id again replaces its sample.
      const duration = this.backEnd.durationOf(definition.id);
      this.sampleMap.set(definition.id, new FakeSample({ ...definition, duration }, this.backEnd));
    }
  }
}

/** Plays nothing and notes everything, on a clock that only moves when it is told. */
export class FakeBackEnd implements BackEnd {
  readonly mixer = new FakeMixer();
  readonly sampleLibrary: FakeSampleLibrary = new FakeSampleLibrary(this);
  /** Everything that was asked for, in that order. */
  readonly plays: ScheduledPlay[] = [];
  time = 0;
  running = false;
  /** Makes the next starts fail. */
  startFailure: unknown;

  constructor(
    channels: readonly ChannelDefinition[],
    readonly durationOf: (sampleId: string) => number,
  ) {
    this.mixer.createChannels(channels);
  }

  moveTo(time: number): void {
    // Set first, so that whatever reacts to the end of a playback already reads the new time. A
    // playback that ends exactly now is destroyed too.
    this.time = time;
    for (const playback of this.mixer.allPlaybacks() as FakePlayback[])
      if (playback.endTime <= time) playback.destroy();
  }

  currentTime(): number {
    return this.time;
  }

  latency(): number {
    return 0;
  }

  async startEngine(): Promise<void> {
    // The failure stays until the test clears it, and a failed start leaves the running flag as it
    // was.
    if (this.startFailure !== undefined) throw this.startFailure;
    this.running = true;
  }

  async stopEngine(): Promise<void> {
    this.running = false;
  }

  async close(): Promise<void> {
    this.running = false;
  }
}
