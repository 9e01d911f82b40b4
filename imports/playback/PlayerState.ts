/*
 * Moves through the music one beat per call of `advance`. A tick either counts in, turns the
 * pending `startingPosition` into the `playbackPosition`, or steps that position on. When no beat
 * follows, the round ends, which leads to another round, the next song of a medley or the finish.
 * Which sections a round skips is recalculated before the next place is looked up, since the
 * lookup depends on it. `setStartingPosition` stops playing, so `playing` has to be set after it.
 */
import type { ChartPlace } from "../../types/ChartPosition";
import type { CountInState, PlayerStateInfo } from "../../types/PlayerStateInfo";
import type { Song } from "../chart/Song";
import type { PlayerPosition } from "./PlayerPosition";

/** What the sequencer asks of the rest of the application. */
export interface SequencerSurroundings {
  /**
   * The order matters: a song's `index()` is taken as its place in this list, and the next song of
   * a medley is the one after it.
   */
  loadedSongs(): readonly Song[];
  countIn: { beatCount(): number; labelForBeat(index: number): string | undefined };
  countsInEveryRound(): boolean;
  /** A song begins once more: the practice tools act. */
  newRound(song: Song): void;
}

/**
 * The sequencer: one tick further with every beat, through count-ins, repetitions and the songs of a medley.
 * It runs ahead of what is heard.
 */
export class PlayerState {
  playing = false;
  countIn: CountInState | undefined;
  /** Where the next tick starts, after any count-in. */
  startingPosition: PlayerPosition | undefined;
  /**
   * Undefined during the count-in to a new round and once the song is over.
   */
  playbackPosition: PlayerPosition | undefined;
  /** Finish at the end of the round. */
  footOut: boolean | undefined;
  songOver: boolean | undefined;
  /** The last round; absent while the song repeats without end. */
  maxRound: number | undefined;

  constructor(private readonly surroundings: () => SequencerSurroundings) {}

  reset(): void {
    this.playing = false;
    this.countIn = undefined;
    this.startingPosition = undefined;
    this.playbackPosition = undefined;
    this.footOut = undefined;
    this.songOver = undefined;
  }

  position(): PlayerPosition | undefined {
    return this.startingPosition ?? this.playbackPosition;
  }

  setRound(round: number): void {
    const position = this.position();
    if (!position) return;
    position.setRound(round);
    this.recalculateSections(position, round);
  }

  setFootOut(footOut: boolean): void {
    this.footOut = footOut;
    const position = this.position();
    if (!position) return;
    // Round 0 counts as missing here because of `||`: in round 0 with a `maxRound` of 3 the
    // sections are worked out for round 3, and without a `maxRound` for round 1.
    this.recalculateSections(position, position.round || this.maxRound || 1);
    position.song.band.regeneratePlans();
  }

  setStartingPosition(place: ChartPlace): void {
    // Both must be read before `reset`, which clears the positions.
    const previousRound = (this.playbackPosition ?? this.startingPosition)?.round ?? 0;
    const previousSong = this.playbackPosition?.song.index();
    this.reset();
    const songIndex = place.song ?? 0;
    const song = this.surroundings().loadedSongs()[songIndex];
    if (!song) throw new Error("Tried to set starting position with out-of-bounds songIndex");
    // A start inside a section that the round would leave out plays that section.
    song.linearized.unskipSection(place.section);
    const position = song.linearized.lookupByChartPosition(place);
    // A place without a round keeps the round if the same song was being played: from round 2 of
    // song 1, another place in song 1 stays in round 2, while one in song 0 starts at round 0.
    if (position.round === undefined) position.setRound(previousSong === songIndex ? previousRound : 0);
    this.startingPosition = position;
    this.recalculateSections(position, position.round);
  }

  /** One tick forward. */
  advance(): void {
    if (!this.playing) return;
    // The tick that ends the count also starts the music. With four beats and an index of 0, three
    // ticks show 1, 2 and 3; the fourth reaches 4, clears the count and falls through to `start`.
    if (this.countIn && this.advanceCountIn(this.countIn)) return;
    if (this.startingPosition) {
      this.start(this.startingPosition);
      return;
    }
    const position = this.playbackPosition;
    if (!position) return;
    const { song } = position;
    this.maxRound = song.maxRound();
    // On a measure's last beat the skipped sections are brought up to date before the step, so
    // that the step out of the measure already respects them.
    if (position.beat === position.measure.beats.at(-1)) this.recalculateSections(position, position.round);
    const next = song.linearized.getSequencerPositionAdvancedByOneBeat(position);
    if (next) this.playbackPosition = next;
    else this.endRound(song, (position.round ?? 0) + 1);
  }

  /**
   * The count-in is copied because `advanceCountIn` changes it in place; a snapshot waiting to be
   * shown would otherwise run ahead.
   */
  getInfoForDisplay(): PlayerStateInfo {
    return {
      playing: this.playing,
      footOut: this.footOut,
      countIn: this.countIn && { ...this.countIn },
      startingPosition: this.startingPosition?.toChartPosition(),
      position: this.playbackPosition?.toChartPosition(),
    };
  }

  /** False once the count is over. */
  private advanceCountIn(countIn: CountInState): boolean {
    const counts = this.surroundings().countIn;
    countIn.index++;
    if (countIn.index >= counts.beatCount()) {
      this.countIn = undefined;
      return false;
    }
    countIn.label = counts.labelForBeat(countIn.index) ?? countIn.label;
    return true;
  }

  private start(startingPosition: PlayerPosition): void {
    const { song } = startingPosition;
    // The chart may have been rebuilt since the place was chosen.
    const position = song.linearized.getValidSequencerPosition(startingPosition);
    if (position.round === undefined) position.setRound(startingPosition.round ?? 0);
    this.playbackPosition = position;
    this.startingPosition = undefined;
    song.band.regeneratePlans();
  }

  private endRound(song: Song, nextRound: number): void {
    // Rounds count from 0 and `maxRound` is itself still played: with 3, the end of round 2 leads
    // to round 3, and the end of round 3 gives 4 > 3 and is over.
    const over = this.maxRound !== undefined && nextRound > this.maxRound;
    if (over || this.footOut) {
      // Cleared here so that the next song of a medley doesn't end after its first round too.
      this.footOut = undefined;
      this.goToNextSongOfMedley(song);
      return;
    }
    song.recalculateSectionsToSkip({ currentRound: nextRound });
    // With every section skipped there would be no beat to go to, so playback finishes.
    if (song.linearized.skippedSections.length >= song.sections.length) {
      this.finish();
      return;
    }
    this.surroundings().newRound(song);
    song.band.regeneratePlans();
    const position = song.linearized.firstValidPosition({ round: nextRound });
    if (!this.surroundings().countsInEveryRound()) {
      this.playbackPosition = position;
      return;
    }
    this.countIn = { index: 0, label: this.surroundings().countIn.labelForBeat(0) ?? "" };
    // The new round waits as a pending start, which `advance` takes up once the count is over.
    this.startingPosition = position;
    this.playbackPosition = undefined;
  }

  private goToNextSongOfMedley(song: Song): void {
    // Outside a medley, or when `reps()` is zero or missing, there is no next song. Past the last
    // song the index finds undefined, which finishes as well.
    const next = song.medleyPrefs?.reps() ? this.surroundings().loadedSongs()[song.index() + 1] : undefined;
    if (!next) {
      this.finish();
      return;
    }
    next.recalculateSectionsToSkip({ currentRound: 0 });
    this.playbackPosition = next.linearized.firstValidPosition({ round: 0 });
  }

  private finish(): void {
    this.songOver = true;
    this.playbackPosition = undefined;
  }

  private recalculateSections(position: PlayerPosition, round: number | undefined): void {
    position.song.recalculateSectionsToSkip({
      currentRound: round ?? 0,
      currentSection: position.position.section,
      forceLastTime: this.footOut,
    });
  }
}
