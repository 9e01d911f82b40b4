import { nonreactive, ReactiveValue } from "../../platform/reactive";
import { Reports } from "../../platform/reports/Reports";
import type { ChartPlace } from "../../types/ChartPosition";
import type { AudioManager } from "../audio/engine/AudioManager";
import type { ScheduledEvent } from "../audio/engine/clock/ScheduledEvent";
import { autoModulateReset, autoSpeedupReset, rememberStartOfAutoTools } from "../auto-tools/autoToolRules";
import type { Song } from "../chart/Song";
import { bpmToTpm } from "../music/tempo";
import { beatDuration } from "./beatDuration";
import { executePlayerInstructions } from "./executePlayerInstructions";
import type { LoadedMedley } from "./LoadedMedley";
import { MissedAudioDeadlineTracker } from "./MissedAudioDeadlineTracker";
import { PlayerDisplayState } from "./PlayerDisplayState";
import { PlayerState } from "./PlayerState";
import type { SequencerSurroundings } from "./PlayerState";
import { PlayerStateDelayedUpdater } from "./PlayerStateDelayedUpdater";

const durationWithNothingLoaded = 0.5;
/** A beat later than this is left silent: better a gap than a stumble. */
const latestPlayable = 0.05;
/** The display runs this much ahead of the sound. */
const displayLead = 0.05;
/** A second restart within this time goes to the start of the song. */
const restartAgainWithin = 2500;
const hiddenPageLookAhead = 2.5;

/** What the conductor works with; start-up provides the real ones. */
export interface ConductorParts extends SequencerSurroundings {
  audio: typeof AudioManager;
  initializeAudio(): Promise<unknown>;
  startTickLoop(options: {
    tickCallback(event: ScheduledEvent): void;
    interval: number;
    bailOutCheck(): boolean;
  }): Promise<ScheduledEvent>;
  /** Brings the engine up, or what stands in for it; false when nothing can play. */
  startEngine(): Promise<boolean>;
  loadedSong(): Song | undefined;
  loadedMedley(): LoadedMedley | undefined;
  countPlayer: SequencerSurroundings["countIn"] & {
    update(song: Song): void;
    playCountAtIndex(tick: { countIndex: number; deadline: number; beatDuration: number }): void;
  };
  watchTimeDilation(on: boolean): void;
  recorderArmed(): boolean;
  /** The song has ended: the list may go on to the next. */
  songEnded(): void;
  /** The browser keeps the audio clock still. */
  playbackPrevented(error: unknown): void;
}

/** Drives playback: loads music into the audio system, starts and stops the beat loop, and tells the display. */
export class PlaybackConductor {
  readonly displayState = new PlayerDisplayState();
  /** The repeating beat event of the current playback. */
  tickScheduler: ScheduledEvent | undefined;

  private readonly _audioReady = new ReactiveValue(false);
  private readonly sequencer = new PlayerState(() => this.parts());
  private readonly delayedUpdater = new PlayerStateDelayedUpdater(() => this.parts().audio);
  private _lastRestartTime = 0;
  /** Counts the starts, so that one that was overtaken while it waited ends there. */
  private startNumber = 0;
  private stopListening: (() => void) | undefined;

  constructor(private readonly parts: () => ConductorParts) {}

  loadSong(song: Song): void {
    this.reset();
    this.stopListening?.();
    this.stopListening = this.listenTo(song);
    this.prepareAudio();
  }

  loadMedley(): void {
    this.reset();
    this.stopListening?.();
    this.stopListening = undefined;
    if (nonreactive(() => this.parts().loadedMedley())) this.prepareAudio();
  }

  ready(): boolean {
    const loaded = this.parts().loadedSong() ?? this.parts().loadedMedley()?.songs()[0];
    return !!loaded && this._audioReady.get();
  }

  playing(): boolean {
    return this.displayState.playing();
  }

  paused(): boolean {
    return !this.playing() && !!this.displayState.position();
  }

  stopped(): boolean {
    return !this.playing() && !this.displayState.position();
  }

  beatDuration(): number {
    return beatDuration.get();
  }

  recalculateBeatDuration(): void {
    nonreactive(() => {
      const song = (this.sequencer.playbackPosition ?? this.sequencer.startingPosition)?.song;
      beatDuration.set(song ? 60 / this.tpmOf(song) : durationWithNothingLoaded);
    });
  }

  /** Sets the round being played or about to be played. */
  setRound(round: number): void {
    if (nonreactive(() => this.parts().loadedMedley()) || !this.sequencer.position()) return;
    const shown = nonreactive(() => this.shownRound());
    // Near the end of a round the sequencer is already in the next one.
    const lead = shown === undefined ? 0 : (this.sequencer.position()!.round ?? 0) - shown;
    this.sequencer.setRound(Math.max(0, round + lead));
    nonreactive(() => this.displayState.setRound(round));
    this.delayedUpdater.updateRound(shown ?? -1, round);
  }

  setRoundExplicitly(round: number): void {
    const song = nonreactive(() => this.parts().loadedSong());
    if (!song) return;
    if (this.sequencer.position()) {
      this.setRound(round);
      return;
    }
    const position = song.linearized.firstValidPosition();
    this.sequencer.startingPosition = position;
    this.sequencer.setRound(round);
    this.displayState.setPosition(position.toChartPosition());
  }

  /** Finish at the end of the round; in a medley, go on to the next song. */
  setFootOut(footOut: boolean): void {
    this.sequencer.setFootOut(footOut);
    this.displayState.setFootOut(footOut);
    this.delayedUpdater.updateFootOut(footOut);
  }

  async play({ skipCountIn = false } = {}): Promise<void> {
    const parts = this.parts();
    const song = nonreactive(() => parts.loadedSong() ?? parts.loadedMedley()?.songs()[0]);
    if (!song || !nonreactive(() => this.ready()) || this.sequencer.playing) return;

    if (nonreactive(() => this.stopped())) rememberStartOfAutoTools(song);
    this.sequencer.startingPosition ??= song.linearized.firstValidPosition();
    if (!skipCountIn) this.sequencer.countIn = { index: -1, label: "" };
    this.sequencer.playing = true;
    Reports.breadcrumb({ category: "audio", level: "debug", message: "Conductor.play" });
    this.tickScheduler?.clear();
    this.delayedUpdater.clear();

    const startNumber = ++this.startNumber;
    const overtaken = () => startNumber !== this.startNumber || !this.sequencer.playing;
    const engineRuns = await parts.startEngine();
    if (overtaken()) {
      // Stopped while the engine started: nobody else will stop it.
      if (!this.sequencer.playing) void parts.audio.gonnaStop();
      return;
    }
    if (!engineRuns) {
      this.stop();
      return;
    }
    if (!parts.recorderArmed()) parts.audio.playSample({ id: "count-primer", channel: "count", volume: 0.2 });
    MissedAudioDeadlineTracker.reset();
    this.showSequencer();
    parts.countPlayer.update(this.sequencer.startingPosition?.song ?? song);
    this.recalculateBeatDuration();
    try {
      const event = await parts.startTickLoop({
        tickCallback: (event) => this.onTick(event),
        interval: nonreactive(() => this.beatDuration()),
        bailOutCheck: overtaken,
      });
      // A short song may be over before its beat event is here.
      if (overtaken()) {
        event.clear();
        return;
      }
      this.tickScheduler = event;
      parts.watchTimeDilation(true);
    } catch (error) {
      if (overtaken()) return;
      this.stop();
      parts.playbackPrevented(error);
    }
  }

  playFrom(place: ChartPlace, options?: { skipCountIn?: boolean }): Promise<void> {
    this._stopPlaybackImmediately();
    this.sequencer.setStartingPosition(place);
    return this.play(options);
  }

  /** Stops at once and keeps the place: the cell heard last. */
  pause(): void {
    const countingIn = nonreactive(() => !!this.displayState.countIn());
    this._stopPlaybackImmediately();
    if (countingIn) {
      this.resetPosition();
      return;
    }
    nonreactive(() => {
      this.displayState.setPlaying(false);
      this.displayState.setBeat(0);
      const position = this.displayState.position()?.toChartPosition();
      if (position) this.sequencer.setStartingPosition({ ...position, beat: 0 });
    });
    this.setFootOut(false);
  }

  stop(): void {
    this._stopPlaybackImmediately();
    this.resetPosition();
    this.resetAutoTools();
  }

  reset(): void {
    if (nonreactive(() => this.playing()) || this.sequencer.playing) this._stopPlaybackImmediately();
    this.delayedUpdater.clear();
    this.resetPosition();
    this.resetAutoTools();
  }

  /** Once: the start of the section. Twice: the start of the song. */
  goToBeginningOfSectionOrSong(): void {
    if (nonreactive(() => this.playing())) this._stopPlaybackImmediately();
    const position = this.sequencer.playbackPosition?.toChartPosition();
    if (position && position.section > 0 && Date.now() - this._lastRestartTime > restartAgainWithin) {
      this.resetPosition();
      this.sequencer.setStartingPosition({ ...position, rep: 0, cell: 0, beat: 0 });
    } else {
      this.resetPosition();
      this.resetAutoTools();
    }
    this.delayedUpdater.clear();
    void this.play();
    this._lastRestartTime = Date.now();
  }

  resetPosition(): void {
    nonreactive(() => {
      const song = this.parts().loadedSong();
      song?.state.autoSpeedupState.setCurrentRep(0);
      song?.recalculateSectionsToSkip();
      this.sequencer.reset();
      this.delayedUpdater.clear();
      this.showSequencer();
    });
  }

  _stopPlaybackImmediately(): void {
    const { audio } = this.parts();
    this.endTickLoop();
    void audio.mixer?.stopAllPlaybacks();
    this.delayedUpdater.clear();
    this.sequencer.playing = false;
  }

  /** The song is over: the last notes ring out, and the display follows to the end. */
  _stopPlaybackAtTime(time: number): void {
    this.endTickLoop();
    this.delayedUpdater.addCallback(time, () => {
      this.resetPosition();
      this.resetAutoTools();
      this.parts().songEnded();
    });
  }

  /** Once a beat, ahead of its time. */
  onTick(event: ScheduledEvent): void {
    nonreactive(() => {
      const parts = this.parts();
      const [song, medley] = [parts.loadedSong(), parts.loadedMedley()];
      if ((song && song.sections.length === 0) || (medley && medley.songs().length === 0)) {
        event.clear();
        this.stop();
        return;
      }
      this.sequencer.advance();
      this.recalculateBeatDuration();
      const duration = this.beatDuration();
      if (event.repeatTime !== undefined) event.repeatTime = duration;
      if (this.sequencer.songOver) {
        // The beats due at once run before the conductor holds this event.
        event.clear();
        this.sequencer.reset();
        this._stopPlaybackAtTime(event.deadline);
        return;
      }
      const { deadline } = event;
      const { countIn, playbackPosition } = this.sequencer;
      if (deadline - parts.audio.currentTime() < -latestPlayable)
        MissedAudioDeadlineTracker.handleMissedDeadline(event, event.toleranceEarly);
      else if (countIn)
        parts.countPlayer.playCountAtIndex({ countIndex: countIn.index, deadline, beatDuration: duration });
      else if (playbackPosition)
        for (const instructions of Object.values(playbackPosition.beat.playerInstructions))
          executePlayerInstructions(instructions, deadline, duration);
      this.delayedUpdater.addStateUpdate(
        deadline - displayLead,
        this.sequencer.getInfoForDisplay(),
        (state) => this.displayState.replaceState(state),
      );
    });
  }

  /** A hidden page is woken seldom: the beats are handed over further ahead. */
  pageHidden({ appleMobile }: { appleMobile: boolean }): void {
    const { audio } = this.parts();
    const onWeb = audio.mode === "web-audio";
    if (onWeb && appleMobile) this.pause();
    else if (onWeb) this.tickScheduler?.tolerance({ early: hiddenPageLookAhead });
    // While the band plays its rests must not end the engine; stopping asks for it.
    if (!this.sequencer.playing) void audio.gonnaStop(true);
  }

  pageShown(): void {
    this.tickScheduler?.tolerance({ early: this.parts().audio.clock.toleranceEarly });
  }

  private prepareAudio(): void {
    this.parts()
      .initializeAudio()
      .then(
        () => this._audioReady.set(true),
        (error) => Reports.exception(error),
      );
  }

  private listenTo(song: Song): () => void {
    const { autoFinish } = song.prefs;
    const enabled = () => this.setRound(0);
    const changed = ({ afReps }: { afReps?: number | null }) => {
      if (afReps) this.setRound(Math.min(this.sequencer.playbackPosition?.round ?? 0, afReps - 1));
    };
    const loopSet = () => {
      if (!nonreactive(() => song.loop.exists())) this.stop();
      if (nonreactive(() => this.stopped())) this.resetPosition();
    };
    autoFinish.on("enabled", enabled).on("changedSettings", changed);
    song.loop.on("set", loopSet);
    return () => {
      autoFinish.off("enabled", enabled).off("changedSettings", changed);
      song.loop.off("set", loopSet);
    };
  }

  private tpmOf(song: Song): number {
    const medley = this.parts().loadedMedley();
    if (!medley || !song.medleyPrefs) return song.tpm();
    const timeSignature = song.timeSignature();
    const bpm = medley.bpm() * (song.medleyPrefs.bpmX() ?? 1);
    return bpmToTpm({ bpm, timeSignature, ignoreUserPreferences: true });
  }

  private shownRound(): number | undefined {
    return (this.displayState.startingPosition() ?? this.displayState.position())?.round();
  }

  private showSequencer(): void {
    this.displayState.replaceState(this.sequencer.getInfoForDisplay());
  }

  private endTickLoop(): void {
    this.tickScheduler?.clear();
    this.parts().watchTimeDilation(false);
    // In a hidden page the engine goes as soon as it is silent.
    void this.parts().audio.gonnaStop(typeof document !== "undefined" && document.hidden);
  }

  private resetAutoTools(): void {
    const song = nonreactive(() => this.parts().loadedSong());
    autoSpeedupReset(song);
    autoModulateReset(song);
  }
}

/** The parts are looked up when they are needed: some of them need the conductor themselves. */
export const Conductor = new PlaybackConductor(() => conductorParts());

let provided: ConductorParts | undefined;

export function provideConductorParts(parts: ConductorParts): void {
  provided = parts;
}

function conductorParts(): ConductorParts {
  if (!provided) throw new Error("The conductor was asked to work before start-up gave it its parts");
  return provided;
}
