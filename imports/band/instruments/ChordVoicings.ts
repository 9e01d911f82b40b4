/*
 * Files voicings under chroma and chord type, and puts them in order of height on the first lookup
 * after an addition.
 */
import type { Chord } from "../../music/Chord";

/** Voicings by pitch class and chord type, those nearest the nut first. */
export class ChordVoicings<Voicing extends { readonly chord: Chord }> {
  private readonly byChroma = Array.from({ length: 12 }, () => new Map<string, Voicing[]>());
  private sorted = true;
  size = 0;

  constructor(private readonly height: (voicing: Voicing) => number) {}

  addChord(voicing: Voicing): void {
    const { chroma, type } = voicing.chord;
    const byType = this.byChroma[chroma];
    // Thrown before anything is stored, so a refused voicing leaves the size unchanged.
    if (!byType) throw new RangeError("Chroma out of range");
    const list = byType.get(type);
    if (list) list.push(voicing);
    else byType.set(type, [voicing]);
    this.size++;
    this.sorted = false;
  }

  sort(): void {
    for (const byType of this.byChroma)
      for (const list of byType.values()) list.sort((a, b) => this.height(a) - this.height(b));
    this.sorted = true;
  }

  getChords(chord: Chord): readonly Voicing[] {
    if (!this.sorted) this.sort();
    // An unknown chord gives an empty list.
    return this.byChroma[chord.chroma]?.get(chord.type) ?? [];
  }
}
