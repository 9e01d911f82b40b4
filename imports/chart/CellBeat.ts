import type { CellEffect } from "../../types/SerializedSong";
import { Chord } from "../music/Chord";
import type { ChartKeys } from "./ChartKeys";

/** A chord and an effect: those of a whole cell, or of one beat of a split cell. */
export class CellBeat {
  effect: CellEffect | undefined;
  /** In the key the band plays and in the key the chart shows. */
  chordHeard: Chord | undefined;
  chordShown: Chord | undefined;
  private _chord: Chord | undefined;

  constructor({ chord, effect }: { chord?: string | Chord; effect?: CellEffect } = {}) {
    this._chord = chord ? new Chord(chord) : undefined;
    this.effect = effect;
    this.chordHeard = this.chordShown = this._chord;
  }

  get chord(): Chord | undefined {
    return this._chord;
  }

  set chord(chord: Chord | undefined) {
    this._chord = chord;
    this.effect = undefined;
  }

  updateChordHeardAndShown({ keyCharted, keyHeard, keyShown }: ChartKeys): void {
    this.chordHeard = this._chord?.inKey(keyCharted).transpose(keyHeard);
    this.chordShown = keyShown === keyHeard ? this.chordHeard : this.chordHeard?.transpose(keyShown);
  }
}
