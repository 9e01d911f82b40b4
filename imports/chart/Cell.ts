import type { CellEffect, SerializedCell } from "../../types/SerializedSong";
import type { TimeSignature } from "../../types/TimeSignature";
import { quickRandomId } from "../lib/ids";
import { Chord } from "../music/Chord";
import { beatsPerCell } from "./beatsPerCell";
import { CellBeat } from "./CellBeat";
import type { CellLayout } from "./CellLayout";
import type { ChartKeys } from "./ChartKeys";
import type { Section } from "./Section";

export type CellRecord = Omit<SerializedCell, "chord"> & { chord?: string | Chord };

type SubdividedBeats = [CellBeat, CellBeat, CellBeat];

/** The chart's box: one chord for two or three beats or, when split, a chord and an effect for each beat. */
export class Cell {
  readonly _id: string;
  /** Three beats always; in 4/4 the third is kept unseen and unheard. */
  subdividedBeats: SubdividedBeats | undefined;
  /** The cell is a bar by itself. */
  half: boolean;
  /** A time signature that begins here. */
  timeSig: TimeSignature | undefined;
  /** Repetitions of the section, from 1, that play from here on. */
  volta: number[] | undefined;
  /** Just added as a copy of the cell before: the next chord typed takes its place. */
  implied = false;
  /** In bars; waits for the next layout to give it to the line. */
  lineLengthOverride: number | undefined;

  /** What follows is derived by `updateMeta` of the section's cells. */
  section!: Section;
  index = 0;
  /** How many cells follow in the section. */
  negativeIndex = 0;
  /** Neighbours in the same section. */
  prev: Cell | undefined;
  next: Cell | undefined;
  layout = {} as CellLayout;
  effectiveTimeSignature: TimeSignature = "4/4";
  effectiveChangeToTimeSignature: TimeSignature | undefined;

  private readonly firstBeat: CellBeat;
  private _repeated = false;
  private _repConstraint: readonly number[] | undefined;

  constructor(record: CellRecord) {
    this._id = record._id || quickRandomId();
    this.firstBeat = new CellBeat({ chord: new Chord(record.chord ?? ""), effect: record.effect });
    this.half = !!record.half;
    this.volta = record.volta && [...record.volta];
    this.timeSig = record.timeSig;
    if (record.split)
      this.subdividedBeats = [this.firstBeat, new CellBeat(record.beat2), new CellBeat(record.beat3)];
  }

  get chord(): Chord {
    return this.firstBeat.chord!;
  }

  set chord(chord: Chord) {
    this.split = false;
    this.firstBeat.chord = chord;
    this.implied = false;
  }

  get effect(): CellEffect | undefined {
    return this.firstBeat.effect;
  }

  set effect(effect: CellEffect | undefined) {
    this.split = false;
    this.firstBeat.effect = effect;
  }

  get chordHeard(): Chord {
    return this.firstBeat.chordHeard!;
  }

  get chordShown(): Chord {
    return this.firstBeat.chordShown!;
  }

  /** An empty beat of a split cell goes on with the chord before it. */
  chordHeardOnBeat(beat: number): Chord {
    for (let index = beat; index > 0; index--) {
      const chord = this.subdividedBeats?.[index]?.chordHeard;
      if (chord) return chord;
    }
    return this.chordHeard;
  }

  get split(): boolean {
    return !!this.subdividedBeats;
  }

  set split(split: boolean) {
    if (split === this.split) return;
    if (split) this.firstBeat.effect = undefined;
    this.subdividedBeats = split ? [this.firstBeat, new CellBeat(), new CellBeat()] : undefined;
  }

  get beatCount(): number {
    return beatsPerCell(this.effectiveTimeSignature);
  }

  /** The chord of the cell before goes on. */
  get repeated(): boolean {
    return this._repeated;
  }

  /** The repetitions of the section, from 1, in which the cell is played; absent for all. */
  get repConstraint(): readonly number[] | undefined {
    return this._repConstraint;
  }

  setLengthOfLine(bars: number): void {
    this.lineLengthOverride = bars;
  }

  addVolta(repetition: number): void {
    this.volta = [...(this.volta ?? []), repetition].sort((a, b) => a - b);
  }

  removeVolta(repetition: number): void {
    this.volta = this.volta?.filter((one) => one !== repetition);
  }

  updateChordHeardAndShown(keys: ChartKeys): void {
    for (const beat of this.subdividedBeats ?? [this.firstBeat]) beat.updateChordHeardAndShown(keys);
  }

  updateRepeated(): void {
    const { prev } = this;
    this._repeated =
      !!prev && !prev.split && !this.split && prev.effect !== "rest" && prev.chord.equals(this.chord);
  }

  updateRepConstraint(): void {
    this._repConstraint = this.volta ? [...this.volta] : this.prev?.repConstraint;
  }

  serialize({ preserveIds = false } = {}): SerializedCell {
    const record: SerializedCell = { chord: this.chord.toString() };
    if (preserveIds) record._id = this._id;
    if (this.effect) record.effect = this.effect;
    if (this.volta?.length) record.volta = [...this.volta];
    if (this.timeSig) record.timeSig = this.timeSig;
    if (this.half) record.half = true;
    if (this.subdividedBeats) {
      record.split = true;
      const [, second, third] = this.subdividedBeats.map(serializeBeat);
      if (second) record.beat2 = second;
      if (third) record.beat3 = third;
    }
    return record;
  }
}

function serializeBeat({ chord, effect }: CellBeat): SerializedCell["beat2"] {
  if (!chord && !effect) return undefined;
  return { ...(chord && { chord: chord.toString() }), ...(effect && { effect }) };
}
