/*
 * Holds one chart together with the state around it: its owner, key, tempo and meter, its
 * selections, and the order in which its cells are played. Single values sit in reactive holders,
 * while the play order is a plain object that is replaced or adjusted and then announced through a
 * dependency. An edit that can be undone first puts a snapshot into the history, then changes the
 * sections, then goes through `processChanges`, which rebuilds what is derived from them. Outside
 * edit mode a change of key goes to the preferences and leaves the written chart alone.
 */
import { Dependency, nonreactive, ReactiveValue } from "../../platform/reactive";
import { TimerGroup } from "../../platform/timing";
import type { SerializedSong } from "../../types/SerializedSong";
import type { SongUserAttributes } from "../../types/SongUserAttributes";
import type { TimeSignature } from "../../types/TimeSignature";
import { eventTracker } from "../analytics/eventTracker";
import { createAutoToolStates } from "../auto-tools/AutoToolStates";
import type { AutoToolStates } from "../auto-tools/AutoToolStates";
import type { Band } from "../band/Band";
import { capitalize } from "../lib/text";
import { Chord } from "../music/Chord";
import { migrateOldKeyStyle } from "../music/keys";
import { tpmToBpm } from "../music/tempo";
import { beatsPerCell } from "./beatsPerCell";
import type { Cell } from "./Cell";
import type { CellBeat } from "./CellBeat";
import { chartServices } from "./ChartServices";
import type { MedleySongPrefs } from "./ChartServices";
import { LinearizedSong } from "./LinearizedSong";
import type { Section } from "./Section";
import { SectionArray } from "./SectionArray";
import { SelectionEditor } from "./SelectionEditor";
import { SongEditHistory } from "./SongEditHistory";
import type { SongSnapshot } from "./SongEditHistory";
import { SongPrefs } from "./SongPrefs";
import { SongSelection } from "./SongSelection";

const defaultTpm: Record<TimeSignature, number> = { "3/4": 160, "4/4": 200, "6/8": 300, "9/8": 300 };

/** How long a selection counts as just set: the click that ends a drag must not undo it. */
const justSetMilliseconds = 200;

export interface SongOptions {
  /**
   * Without it the song starts with no sections and belongs to the signed-in user.
   */
  songData?: SerializedSong;
  /** The signed-in user's attributes of the song. */
  songPrefs?: SongUserAttributes;
  editMode?: boolean;
  /** Makes a new song of the user's own, named as their version. */
  useAsTemplate?: boolean;
  /**
   * Has an effect only together with `songData`, since the preferences of a medley are made while
   * a record is loaded.
   */
  medley?: object;
}

/** A chart that is viewed, played or edited, in three keys: as written, as heard, as shown. */
export class Song {
  readonly prefs: SongPrefs;
  /** Present in a medley, and then in place of `prefs`. */
  readonly medleyPrefs: MedleySongPrefs | undefined;
  readonly state: AutoToolStates;
  readonly sections: SectionArray;
  readonly focus: SongSelection;
  readonly loop: SongSelection;
  readonly dragSelection: SongSelection;
  readonly history: SongEditHistory;
  /**
   * Replaced as a whole by `relinearize`, so a reference kept from earlier goes stale. Code that
   * has to follow the changes reads it through `reactiveLinearized`.
   */
  linearized: LinearizedSong;
  loopJustSet = false;
  focusJustSet = false;
  updatedAt: Date | undefined;

  /**
   * Fixed for the life of the song and not reactive: it decides whether the focus or the loop
   * bounds playback, whether `setKey` rewrites the chart, and whether preferences are saved.
   */
  private readonly _editMode: boolean;
  private readonly _focusEditor: SelectionEditor;
  private readonly _dirty = new ReactiveValue(false);
  private readonly _idInternal = new ReactiveValue<string | undefined>(undefined);
  private readonly _userId = new ReactiveValue<string | undefined>(undefined);
  private readonly _userFirst = new ReactiveValue<string | undefined>(undefined);
  private readonly _userLast = new ReactiveValue<string | undefined>(undefined);
  private readonly _createdAt = new ReactiveValue<Date | undefined>(undefined);
  private readonly _tpm = new ReactiveValue<number | undefined>(undefined);
  private readonly _name = new ReactiveValue("");
  private readonly _aboutText = new ReactiveValue<string | undefined>(undefined);
  private readonly _key = new ReactiveValue<string | undefined>(undefined);
  private readonly _timeSignature = new ReactiveValue<TimeSignature>("4/4");
  /**
   * Derived from the longest line and the meter by `recalculateMaxCPL`; it is not part of the
   * serialized record.
   */
  private readonly _cpl = new ReactiveValue(8);
  private readonly _index = new ReactiveValue(0);
  /**
   * Stands in for reactivity on the plain field `linearized`. It has to be told both when the
   * object is replaced and when its skipped sections change in place.
   */
  private readonly _linearizedDep = new Dependency();
  /** What the linearisation was last told to leave out, and whether playback was to end with it. */
  private _sectionsToSkip: readonly number[] = [];
  private _lastHurrah = false;
  /** The linearisation holds the focused cells only. */
  private _linearizedFocus = false;

  constructor({ songData, songPrefs, editMode = false, useAsTemplate = false, medley }: SongOptions = {}) {
    const services = chartServices();
    this._editMode = editMode;
    // These helpers receive a song that is still being built. The reactive fields exist by now,
    // but `SongPrefs` runs before there are sections or selections, so its constructor must not
    // reach for them.
    this.prefs = new SongPrefs(this);
    this.state = createAutoToolStates();
    this.sections = new SectionArray(this);
    this.dragSelection = new SongSelection(this, { constrainToOneSectionInEditMode: true });
    this.loop = new SongSelection(this);
    this.focus = new SongSelection(this);
    this.history = new SongEditHistory(this);
    this._focusEditor = new SelectionEditor(this.focus);

    // A template takes the signed-in user as its owner and leaves the id unset below, so it counts
    // as a song that has not been saved yet. With nobody signed in the owner fields stay empty.
    if (!songData || useAsTemplate) this.setOwner(services.signedInUser());
    if (songData) {
      if (!useAsTemplate) {
        this._idInternal.set(songData._id);
        this.setOwner({ id: songData.userId, first: songData.userFirst, last: songData.userLast });
      }
      this._name.set(useAsTemplate ? this.nameOfOwnVersion(songData.name) : (songData.name ?? ""));
      this._key.set(migrateOldKeyStyle(songData.key || "C"));
      // The meter has to be in place before the preferences load, because loading the band reads
      // it from the song.
      this._timeSignature.set(songData.timeSignature ?? "4/4");
      this._tpm.set(songData.tpm);
      this._aboutText.set(songData.notes);
      this._createdAt.set(toDate(songData.createdAt));
      this.updatedAt = toDate(songData.updatedAt);
      // In a medley the user's attributes are not loaded, so `prefs` keeps its starting values
      // there.
      if (medley) this.medleyPrefs = services.createMedleySongPrefs(this, medley);
      else this.prefs.load(songPrefs, songData);
      this.sections.load(songData.sections ?? []);
      this.recalculateMaxCPL();
      // An empty chart has no first cell, hence the optional steps. This comes before the
      // listeners are attached, so opening a chart does not count as a selection just set.
      if (editMode) this.focus.setToSingleCell(this.sections[0]?.cells[0]);
    } else {
      nonreactive(() => this.band.reset());
    }

    this.setupSelectionListeners();
    this.setupAutoToolListeners();
    // Comes last because the play order is built from the sections and, in edit mode, from the
    // focus placed above.
    this.linearized = this.linearize();
  }

  editMode(): boolean {
    return this._editMode;
  }

  /** Once true it stays so: saving makes another song of the record. */
  dirty(): boolean {
    return this._dirty.get();
  }

  /** Absent until the song has been saved. */
  id(): string | undefined {
    return this._idInternal.get();
  }

  /** A song made without a connection gets its lasting id later. */
  setId(id: string): void {
    this._idInternal.set(id);
  }

  get _id(): string | undefined {
    return this.id();
  }

  userId(): string | undefined {
    return this._userId.get();
  }

  userFirst(): string | undefined {
    return this._userFirst.get();
  }

  userLast(): string | undefined {
    return this._userLast.get();
  }

  createdAt(): Date | undefined {
    return this._createdAt.get();
  }

  name(): string {
    return this._name.get();
  }

  aboutText(): string | undefined {
    return this._aboutText.get();
  }

  /** The key the chart is written in; absent in a new chart. */
  key(): string | undefined {
    return this._key.get();
  }

  keyHeard(): string | undefined {
    // The editor sounds the chart as written, so that neither a medley's key nor the user's own
    // one hides what is being edited.
    if (this._editMode) return this.key();
    return this.medleyPrefs?.key() || this.prefs.key() || this.key();
  }

  keyShown(): string | undefined {
    const heard = this.keyHeard();
    // The capo shifts what is shown down by as many semitones as it raises the sound: heard in C
    // with the capo on 3, the chart is shown in A. While editing it counts as 0, so the shown key
    // is the written one.
    const capo = this._editMode ? 0 : this.prefs.capo();
    return heard && capo ? new Chord(heard, heard).shift(-capo).toKeyString() : heard;
  }

  timeSignature(): TimeSignature {
    return this._timeSignature.get();
  }

  get beatsPerMeasure(): number {
    // Read without a dependency, so a computation that uses this is not run again when the meter
    // changes.
    return nonreactive(() => beatsPerCell(this.timeSignature()));
  }

  cellsPerBar(): number {
    return this.timeSignature() === "9/8" ? 3 : 2;
  }

  tpm(): number {
    // The user's tempo wins over the song's, and the meter's default comes last. Because of `||` a
    // stored 0 counts as no tempo: a 4/4 song without any plays at 200.
    return this.prefs.tpm() || this._tpm.get() || defaultTpm[this.timeSignature()];
  }

  bpm(): number {
    return tpmToBpm({ tpm: this.tpm(), timeSignature: this.timeSignature() });
  }

  /** Cells per line: the columns on which the chart lays out every line. */
  cpl(): number {
    return this._cpl.get();
  }

  /** The song's place in its medley. */
  index(): number {
    return this._index.get();
  }

  setIndex(index: number): void {
    this._index.set(index);
  }

  get band(): Band {
    return this.medleyPrefs?.band ?? this.prefs.band;
  }

  /** The last round, from 0, when the song ends by itself. */
  maxRound(): number | undefined {
    // Rounds count from 0, so three repetitions make 2 the last round.
    if (this.medleyPrefs) return this.medleyPrefs.reps() - 1;
    const { autoFinish } = this.prefs;
    // An absent result means that the song goes round until it is stopped;
    // `recalculateSectionsToSkip` then takes infinity as the last round.
    return autoFinish.enabled() || chartServices().listAutoAdvances() ? autoFinish.reps() - 1 : undefined;
  }

  /** Every edit of the chart's content goes through this. */
  withFocused(): SelectionEditor {
    return this._focusEditor;
  }

  reactiveLinearized(): LinearizedSong {
    this._linearizedDep.depend();
    return this.linearized;
  }

  setName(name = ""): void {
    // "ii-V-I" is written so.
    this._name.set(name.startsWith("ii") ? name : capitalize(name));
    this._dirty.set(true);
  }

  setAboutText(text: string | undefined): void {
    this._aboutText.set(text);
    this._dirty.set(true);
  }

  setCreatedAt(date: Date | undefined): void {
    this._createdAt.set(date);
    this._dirty.set(true);
  }

  setKey(keyOrChord: string | Chord, { redefineChartKey = false } = {}): void {
    const key = typeof keyOrChord === "string" ? keyOrChord : keyOrChord.toKeyString();
    // A listener changes only their own key, or the medley's. The cases below rewrite the chart:
    // an empty one is started, one with a single cell gets a new chord, and a longer one is
    // transposed unless the caller asks to redefine its key.
    if (!this._editMode) (this.medleyPrefs ?? this.prefs).setKey(key);
    else if (this.sections.length === 0) this.setKeyAndInitializeChart(key);
    else if (this.sections.length === 1 && this.sections[0]!.cells.length === 1)
      this.setKeyOfSingleChordChart(key);
    else if (redefineChartKey) this.redefineKeyOfChart(key);
    else this.transposeChart(key);
  }

  setKeyAndInitializeChart(key: string): void {
    this._key.set(key);
    this.sections.append();
    chartServices().hearFocusedChord();
  }

  setKeyOfSingleChordChart(key: string): void {
    // The lone chord is replaced by the chord on the new key, whatever it was before, so chord and
    // key agree.
    this.sections[0]!.cells[0]!.chord = new Chord(key);
    this._key.set(key);
    this.sections.updateMeta();
    this.relinearize();
  }

  /** The chords keep their letters. */
  redefineKeyOfChart(key: string): void {
    // The snapshot has to come before the change, since it records the chart as it stands at that
    // moment.
    this.history.takeSnapshot();
    this._key.set(key);
    this.processChanges();
  }

  transposeChart(key: string): void {
    this.history.takeSnapshot();
    // Read before `_key` is overwritten below, because the chords are taken relative to the old
    // key: G in C becomes A in D. If there is no old key, the chords stay as they are.
    const oldKey = nonreactive(() => this.key());
    if (oldKey) {
      for (const { cells } of this.sections) {
        // A subdivided cell is represented by its beats and not by itself, so its own chord is
        // left untouched.
        for (const part of cells.flatMap<Cell | CellBeat>((cell) => cell.subdividedBeats ?? [cell])) {
          const { chord, effect } = part;
          if (!chord) continue;
          part.chord = chord.inKey(oldKey).transpose(key);
          // The effect was read before the chord was replaced and is put back afterwards, so it
          // survives whatever setting a chord does to it.
          part.effect = effect;
        }
      }
    }
    this._key.set(key);
    this.processChanges();
  }

  setTimeSignature(timeSignature: TimeSignature): void {
    this.history.takeSnapshot();
    this._timeSignature.set(timeSignature);
    // Cells are not split in 6/8 and 9/8. Going back to another meter does not restore the splits,
    // but undo does, as the snapshot was taken first.
    if (timeSignature === "6/8" || timeSignature === "9/8")
      for (const { cells } of this.sections) for (const cell of cells) cell.split = false;
    this.band.reset();
    this.processChanges();
  }

  /**
   * Ends every edit of the chart. An edit that takes cells away puts the focus on others with `placeFocus`,
   * before the play order is made: while editing it follows the focus.
   */
  processChanges(placeFocus?: () => void): void {
    this._dirty.set(true);
    this.sections.updateMeta();
    placeFocus?.();
    this.recalculateMaxCPL();
    this.relinearize();
  }

  relinearize(): void {
    // The new object must be in place before the dependency fires, or readers that run again would
    // pick up the old one.
    this.linearized = this.linearize();
    this._linearizedDep.changed();
  }

  /** Decides what this round leaves out: intros after the first, outros until the last. */
  recalculateSectionsToSkip({
    currentRound = 0,
    currentSection,
    forceLastTime = false,
  }: { currentRound?: number; currentSection?: number; forceLastTime?: boolean } = {}): void {
    nonreactive(() => {
      // Without a last round the comparison is with infinity, so only `forceLastTime` can make
      // this the last time. With three repetitions, round 2 is the last.
      const lastTime = forceLastTime || currentRound >= (this.maxRound() ?? Infinity);
      // In a list of songs only the final one may end the playing; the others give way to the next
      // song.
      const lastHurrah = lastTime && chartServices().loadedSongs().at(-1) === this;
      // A loop plays exactly what was selected, so the section rules are suspended while it
      // exists.
      const skipped = this.loop.exists()
        ? []
        : this.sections
            .filter((section) => this.skipsSection(section, { currentRound, currentSection, lastTime }))
            .map(({ index }) => index);
      this.linearized.setSkippedSections(skipped);
      this.linearized.setLastTimeThrough(lastHurrah);
      // The object has been told in any case, but readers are woken only when something differs.
      // Otherwise each call would make them run again for nothing.
      if (skipped.join() === this._sectionsToSkip.join() && lastHurrah === this._lastHurrah) return;
      this._sectionsToSkip = skipped;
      this._lastHurrah = lastHurrah;
      this._linearizedDep.changed();
    });
  }

  recalculateMaxCPL(): void {
    nonreactive(() => {
      // A missing line length counts as one bar, as it would otherwise turn the maximum into NaN.
      // The leading 1 covers a chart without sections.
      const bars = Math.max(1, ...this.sections.flatMap(({ lineLengths }) => lineLengths.map((n) => n || 1)));
      // Short charts keep a common width. In 4/4 a longest line of 3 bars needs 6 cells and still
      // gets 8, while 5 bars get 10; in 9/8, 4 bars get 12.
      const least = this.timeSignature() === "9/8" ? 9 : 8;
      this._cpl.set(Math.max(least, bars * this.cellsPerBar()));
    });
  }

  getSnapshotData(): SongSnapshot | undefined {
    const key = this.key();
    // A chart without a key has not been started, so there is nothing to go back to.
    if (!key) return undefined;
    return {
      key,
      timeSignature: this.timeSignature(),
      sections: this.sections.serialize({ preserveIds: true }),
      focus: this.focus.bounds(),
    };
  }

  loadSnapshot({ key, timeSignature, sections, focus }: SongSnapshot): void {
    // Compared before the meter is overwritten two lines down; afterwards the two would be equal
    // in every case.
    const sameMeter = nonreactive(() => this.timeSignature()) === timeSignature;
    this._key.set(key);
    this._timeSignature.set(timeSignature);
    // The band was reset for the other time signature, whose default band doesn't suit this one.
    if (!sameMeter) this.band.reset();
    this.sections.load(sections);
    // The focus is placed from inside `processChanges`, when the restored sections have their
    // metadata and the play order is still to be made.
    this.processChanges(() => {
      if (focus) this.focus.setToBounds(focus);
      else this.focus.reset({ noCallback: true });
    });
  }

  serialize({ preserveIds = false, duplicating = false, saving = false } = {}): SerializedSong {
    const key = this.key();
    // A record is only valid with a key, so callers must not serialize a chart that is still
    // empty.
    if (!key) throw new Error("key for serializing song");
    const band = this.band.serializeSettings();
    const preset = this.band.preset();
    // Only a preset that is neither the default nor made from the author's settings is named by
    // id; for the others `presetId` is left out of the record.
    const presetId = preset && !preset.default && !preset.settingsFromAuthor ? preset.id : undefined;
    const record = {
      _id: duplicating ? undefined : this.id(),
      name: this.name() || (saving ? "Untitled" : ""),
      tpm: Math.round(this.tpm()),
      key,
      timeSignature: this.timeSignature(),
      sections: this.sections.serialize({ preserveIds }),
      band: Object.keys(band).length > 0 ? band : undefined,
      presetId,
      userId: duplicating ? chartServices().signedInUser()?.id : this.userId(),
      userFirst: this.userFirst(),
      userLast: this.userLast(),
      notes: this.aboutText() || undefined,
      createdAt: duplicating ? undefined : this.createdAt(),
    };
    // The round trip drops the fields that are undefined and turns dates into text, which `toDate`
    // reads back when the record is loaded.
    return JSON.parse(JSON.stringify(record)) as SerializedSong;
  }

  setupSelectionListeners(): void {
    const { focus, loop } = this;
    const focusTimer = new TimerGroup();
    focus.on("set", () => {
      this.sections.removeImpliedFlags();
      // A step from one single cell to another leaves the play order alone. It is rebuilt when
      // several cells are selected now, or when the last one was made for such a selection and has
      // to be widened again.
      if (this._linearizedFocus || focus.spansMultipleCells()) this.relinearize();
      if (focus.exists()) markForAMoment(focusTimer, (just) => (this.focusJustSet = just));
    });

    const loopTimer = new TimerGroup();
    loop.on("set", () => {
      const exists = loop.exists();
      chartServices().recordMilestone(exists ? "LOOP_SET" : "LOOP_CANCEL");
      if (exists) eventTracker.loopSet();
      else eventTracker.loopClear();
      if (exists) markForAMoment(loopTimer, (just) => (this.loopJustSet = just));
      // Runs for clearing as well as for setting, since the loop's bounds are built into the play
      // order.
      this.relinearize();
    });
  }

  setupAutoToolListeners(): void {
    const { autoSpeedup } = this.prefs;
    const startOver = () => this.state.autoSpeedupState.setCurrentRep(0);
    autoSpeedup.on("enabled", startOver);
    autoSpeedup.on("changedSettings", (changed) => {
      // Tests whether the setting is among the changed ones, not its value, so switching it off
      // starts the count again too.
      if ("asReps" in changed) startOver();
    });
  }

  private linearize(): LinearizedSong {
    return nonreactive(() => {
      // While editing, the focus plays the part of the loop, so that playback covers what is
      // selected.
      const loop = this._editMode ? this.focus : this.loop;
      this._linearizedFocus = this._editMode && loop.spansMultipleCells();
      // A new linearisation has not been told of any sections to skip, so the memory of what was
      // last told starts afresh. A stale list could make `recalculateSectionsToSkip` miss a
      // change.
      this._sectionsToSkip = [];
      this._lastHurrah = false;
      return new LinearizedSong({ song: this, loop });
    });
  }

  private skipsSection(
    { index, type }: Section,
    {
      currentRound,
      currentSection,
      lastTime,
    }: { currentRound: number; currentSection?: number; lastTime: boolean },
  ): boolean {
    const skipsIntros = this.medleyPrefs?.skippingIntros() ?? false;
    const skipsOutros = this.medleyPrefs?.skippingOutros() ?? false;
    // The medley's choice comes before the other rules and holds even for the section that is
    // playing.
    if ((type === "i" && skipsIntros) || (type === "o" && skipsOutros)) return true;
    // The section being played is kept, so that a recalculation in the middle of a round doesn't
    // take it away.
    if (index === currentSection) return false;
    const firstTime = currentRound === 0;
    if (type === "i") return !firstTime;
    if (this._editMode) return false;
    // With 2 as the last round, round 0 leaves out "sf" and "o", round 1 "i" and "o", round 2 "i"
    // and "sl". A song of one round is at its first and last time at once: it plays "i" and "o"
    // and leaves out both "sf" and "sl".
    return (type === "sf" && firstTime) || (type === "sl" && lastTime) || (type === "o" && !lastTime);
  }

  private setOwner(owner: { id?: string; first?: string; last?: string } | undefined): void {
    this._userId.set(owner?.id);
    this._userFirst.set(owner?.first);
    this._userLast.set(owner?.last);
  }

  /** "Cripple Creek [Ann's version]" becomes "Cripple Creek [Bob's version]". */
  private nameOfOwnVersion(name = ""): string {
    const first = chartServices().signedInUser()?.first;
    // Whatever stands in one pair of brackets at the end is replaced, so versions of versions
    // don't pile up suffixes. Without a first name the result ends in "[custom version]".
    return `${name.replace(/ +\[[^[\]]+\]$/, "")} [${first ? `${first}'s` : "custom"} version]`;
  }
}

/** Records that have been through JSON carry their dates as text. */
function toDate(date: Date | string | undefined): Date | undefined {
  return date ? new Date(date) : undefined;
}

/** Setting again within the time starts it anew. */
function markForAMoment(timer: TimerGroup, mark: (justSet: boolean) => void): void {
  // Drops the countdown still running. Set at 0 and again at 150 ms, the mark falls at 350 ms
  // instead of being cut short at 200.
  timer.clear();
  mark(true);
  timer.schedule(() => mark(false), justSetMilliseconds);
}
