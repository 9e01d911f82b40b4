/*
 * Holds the tempo step, the repetitions between steps and an optional upper limit. Callers may
 * work in BPM or ticks per minute; BPM values are converted with the song's time signature before
 * they are stored. Loading and the setters share the same normalising helpers, but only the
 * setters emit changes.
 */
import { nonreactive } from "../../platform/reactive";
import type { SongUserAttributes } from "../../types/SongUserAttributes";
import type { TimeSignature } from "../../types/TimeSignature";
import { bounded } from "../lib/numbers";
import { bpmToTpm, tpmToBpm } from "../music/tempo";
import { AutoTool, wholeNumberOr1 } from "./AutoTool";
import type { ToolSong } from "./AutoTool";

export interface SpeedupSong extends ToolSong {
  timeSignature(): TimeSignature;
  prefs: { tpmBounds(): { min: number; max: number } };
}

const repetitions = (value: unknown) => wholeNumberOr1(value, 1, 9);

/** Raises the tempo every few repetitions, up to a limit. Steps and limit are kept in ticks per minute. */
export class AutoSpeedupSettings extends AutoTool<SpeedupSong> {
  constructor(song: SpeedupSong) {
    super("as", song);
  }

  /**
   * The base call comes first because it empties the settings. A stored value that isn't a number
   * is passed over, so its getter falls back to the default.
   */
  override init(record: SongUserAttributes): void {
    super.init(record);
    nonreactive(() => {
      if (typeof record.asDeltaT === "number") this.settings.set("asDeltaT", this.tpmStep(record.asDeltaT));
      if (typeof record.asReps === "number") this.settings.set("asReps", repetitions(record.asReps));
      if (typeof record.asMaxT === "number") this.settings.set("asMaxT", this.tpmLimit(record.asMaxT));
    });
  }

  tpmDelta(): number {
    return this.number("asDeltaT") ?? this.toTpm(1);
  }

  setTpmDelta(value: unknown): void {
    this.setSetting(
      "asDeltaT",
      nonreactive(() => this.tpmStep(value)),
    );
  }

  /**
   * A step that lands on 0 is stored as the equivalent of 1 BPM, because tpmStep treats 0 as no
   * value.
   */
  adjustTpmDelta(step: number): void {
    this.setTpmDelta(nonreactive(() => this.tpmDelta()) + step);
  }

  bpmDelta(): number {
    return this.toBpm(this.tpmDelta());
  }

  /** In sixths of a BPM, so that every metre can follow. */
  setBpmDelta(value: unknown): void {
    // 1.3 becomes 8/6, about 1.33. Zero, text that isn't a number and anything that rounds to 0
    // become 1.
    const sixths = Math.round(Number(value) * 6) / 6 || 1;
    this.setTpmDelta(nonreactive(() => this.toTpm(bounded(sixths, -20, 20))));
  }

  adjustBpmDelta(step: number): void {
    this.setBpmDelta(nonreactive(() => this.bpmDelta()) + step);
  }

  reps(): number {
    return this.number("asReps") ?? 1;
  }

  setReps(value: unknown): void {
    this.setSetting("asReps", repetitions(value));
  }

  maxTpm(): number | undefined {
    return this.number("asMaxT");
  }

  setMaxTpm(value: unknown): void {
    this.setSetting(
      "asMaxT",
      nonreactive(() => this.tpmLimit(value)),
    );
  }

  /**
   * Only ever raises an existing limit; where none is set, none is introduced. The new value still
   * passes through tpmLimit and its bounds.
   */
  ensureMaxTpmIsAtLeast(tpm: number): void {
    const limit = nonreactive(() => this.maxTpm());
    if (limit !== undefined && limit < tpm) this.setMaxTpm(tpm);
  }

  maxBpm(): number | undefined {
    const limit = this.maxTpm();
    return limit === undefined ? undefined : this.toBpm(limit);
  }

  setMaxBpm(value: unknown): void {
    this.setMaxTpm(nonreactive(() => this.toTpm(Number(value) || 0)));
  }

  /**
   * Negative steps are allowed, down to -60, and fractions are rounded to whole ticks.
   */
  private tpmStep(value: unknown): number {
    return bounded(Math.round(Number(value)) || this.toTpm(1), -60, 60);
  }

  /**
   * Null stands for no limit: 0, fractions below 1 and unreadable input give it, and maxTpm then
   * returns undefined.
   */
  private tpmLimit(value: unknown): number | null {
    const limit = Math.floor(Number(value));
    if (!limit) return null;
    const { min, max } = this.song.prefs.tpmBounds();
    return bounded(limit, min, max);
  }

  private toTpm(bpm: number): number {
    return bpmToTpm({ bpm, timeSignature: this.song.timeSignature() });
  }

  private toBpm(tpm: number): number {
    return tpmToBpm({ tpm, timeSignature: this.song.timeSignature() });
  }
}
