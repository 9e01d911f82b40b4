import type { ChartPlace } from "../../types/ChartPosition";
import { makeLinkedListInPlace } from "../lib/lists";
import { PlayerPosition } from "../playback/PlayerPosition";
import type { Cell } from "./Cell";
import { getLinearizedMeasuresForSong } from "./getLinearizedMeasuresForSong";
import type { LinearizedBeat } from "./LinearizedBeat";
import type { LinearizedCell } from "./LinearizedCell";
import type { LinearizedMeasure } from "./LinearizedMeasure";
import type { Song } from "./Song";
import type { SongSelection } from "./SongSelection";

/**
 * One time through the song, beat by beat. The chart or the loop changing makes a new one; which
 * sections a round leaves out changes in place.
 */
export class LinearizedSong {
  readonly song: Song;
  /** In the order of playing, with those of skipped sections. */
  readonly measures: readonly LinearizedMeasure[];
  readonly measureSet: ReadonlySet<LinearizedMeasure>;
  measuresInPlay: readonly LinearizedMeasure[] = [];
  skippedSections: readonly number[];
  /** The last measure in play, when playback ends with it. */
  endingMeasure: LinearizedMeasure | undefined;
  /** By repetition. Weak, so that cells removed from the chart can go. */
  private readonly cellWeakLookupByRep: WeakMap<Cell, LinearizedCell>[] = [];

  constructor({
    song,
    loop,
    skippedSections = [],
  }: {
    song: Song;
    loop: SongSelection;
    skippedSections?: readonly number[];
  }) {
    this.song = song;
    this.skippedSections = skippedSections;
    this.measures = getLinearizedMeasuresForSong({ linearization: this, song, loop });
    this.measureSet = new Set(this.measures);
    for (const { position, cells } of this.measures) {
      const lookup = (this.cellWeakLookupByRep[position.rep] ??= new WeakMap());
      for (const cell of cells) lookup.set(cell.originalCell, cell);
    }
    this.linkMeasuresInPlayAndChildren();
  }

  setSkippedSections(sections: readonly number[]): void {
    if (sections.join() === this.skippedSections.join()) return;
    this.skippedSections = [...sections];
    this.linkMeasuresInPlayAndChildren();
  }

  unskipSection(section: number): void {
    this.setSkippedSections(this.skippedSections.filter((skipped) => skipped !== section));
  }

  setLastTimeThrough(last: boolean): void {
    this.endingMeasure = last ? this.measuresInPlay.at(-1) : undefined;
  }

  hasMeasureObject(measure: LinearizedMeasure): boolean {
    return this.measureSet.has(measure);
  }

  linkMeasuresInPlayAndChildren(): void {
    const inPlay = this.measures.filter(({ position }) => !this.skippedSections.includes(position.section));
    this.measuresInPlay = inPlay.length > 0 ? inPlay : this.measures;
    for (const measure of this.measures) measure.firstInRep = measure.lastInRep = false;
    makeLinkedListInPlace(this.measuresInPlay);
    makeLinkedListInPlace(this.measuresInPlay.flatMap(({ cells }) => cells));
    makeLinkedListInPlace(this.measuresInPlay.flatMap(({ beats }) => beats));
    if (this.measuresInPlay.length > 0) {
      this.measuresInPlay[0]!.firstInRep = true;
      this.measuresInPlay.at(-1)!.lastInRep = true;
    }
    this.setChangedAttributes();
  }

  setChangedAttributes(): void {
    for (const measure of this.measuresInPlay) {
      measure.timeSignatureChanged = !!measure.prev && measure.prev.timeSignature !== measure.timeSignature;
      for (const beat of measure.beats) {
        const before = beat.prev?.chord;
        // Most beats go on with the very chord object of the beat before.
        beat.chordChanged = before !== beat.chord && !before?.equals(beat.chord);
        beat.chordRootChanged = before !== beat.chord && before?.chroma !== beat.chord.chroma;
      }
    }
  }

  firstValidPosition({ round = 0 }: { round?: number } = {}): PlayerPosition {
    return this.at(this.firstBeat(this.firstMeasureInPlay()), round);
  }

  /** The position itself if it is of this linearisation, else the same place in this one. */
  getValidSequencerPosition(position: PlayerPosition): PlayerPosition {
    if (this.hasMeasureObject(position.measure)) return position;
    return (
      this.lookupBySequencerPosition(position) ??
      this.lookupByChartPosition({
        ...position.measure.position,
        cell: position.cell.originalCell.index,
        beat: position.beat.beatInCell,
      })
    );
  }

  /** Nothing after the last beat of the round. */
  getSequencerPositionAdvancedByOneBeat(position: PlayerPosition): PlayerPosition | undefined {
    const here = this.hasMeasureObject(position.measure)
      ? position
      : (this.lookupBySequencerPosition(position) ??
        this.lookupByChartPositionWithoutFallback(position.position));
    if (!here) return this.firstValidPosition({ round: position.round });
    const next = this.beatAfter(here.beat);
    return next && new PlayerPosition({ song: position.song, round: position.round, beat: next });
  }

  lookupBySequencerPosition({
    cell,
    measure,
    beat,
    song,
    round,
  }: PlayerPosition): PlayerPosition | undefined {
    const inRep = (rep: number) => this.cellWeakLookupByRep[rep]?.get(cell.originalCell);
    const found = (inRep(measure.position.rep) ?? inRep(0))?.beats[beat.beatInCell];
    return found && new PlayerPosition({ song, round, beat: found });
  }

  /** The section's or the song's first beat when the place is not played. */
  lookupByChartPosition(place: ChartPlace): PlayerPosition {
    const first = this.firstMeasureInPlay();
    const found = this.lookupByChartPositionWithoutFallback(place);
    if (found) return found;
    const sameSection = this.measures.find(({ position }) => position.section === place.section);
    return this.at(this.firstBeat(sameSection ?? first), place.round);
  }

  lookupByChartPositionWithoutFallback(place: ChartPlace): PlayerPosition | undefined {
    const inRep = (rep: number) =>
      this.measures.find(
        ({ position }) =>
          position.section === place.section && position.rep === rep && position.cells.includes(place.cell),
      );
    const measure = inRep(place.rep) ?? inRep(0);
    if (!measure) return undefined;
    const { beats } = measure.cells[measure.position.cells.indexOf(place.cell)]!;
    return this.at(beats[Math.min(place.beat ?? 0, beats.length - 1)]!, place.round);
  }

  private at(beat: LinearizedBeat, round: number | undefined): PlayerPosition {
    return new PlayerPosition({ song: this.song, round, beat });
  }

  private firstMeasureInPlay(): LinearizedMeasure {
    const measure = this.measuresInPlay[0];
    if (!measure) throw new Error("No first measure");
    return measure;
  }

  private firstBeat(measure: LinearizedMeasure): LinearizedBeat {
    const beat = measure.beats[0];
    if (!beat) throw new Error("No first measure beat");
    return beat;
  }

  /**
   * A player can start inside a section that the round leaves out. Playback then runs to the end of that
   * section and goes on with what is in play.
   */
  private beatAfter(beat: LinearizedBeat): LinearizedBeat | undefined {
    const { measure } = beat;
    if (this.measuresInPlay.includes(measure)) return beat.next;
    const inMeasure = measure.beats[measure.beats.indexOf(beat) + 1];
    if (inMeasure) return inMeasure;
    const { section } = measure.position;
    return this.measures
      .slice(this.measures.indexOf(measure) + 1)
      .find((later) => later.position.section === section || this.measuresInPlay.includes(later))?.beats[0];
  }
}
