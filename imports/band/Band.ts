/*
 * Layers the user's own settings, a preset and the time signature's defaults into one settings
 * object and hands it to the instruments. Loading and choosing go through play, edits through
 * updateSerialized, and both end in processChanges, which merges anew and tells reactive readers.
 * An instrument's edit arrives as "updatedData", so a change travels up to the band and comes back
 * down within the merged whole. What is to be stored leaves as "persistPlease", except while a
 * preset editor is open. Apart from that, regeneratePlans registers on the inputs and schedules
 * generatePlans, which writes the playing onto the song's measures.
 */
import { EventEmitter } from "../../platform/events";
import { Dependency, nonreactive, ReactiveValue } from "../../platform/reactive";
import { throttle } from "../../platform/timing";
import type { SerializedBandSettings } from "../../types/SerializedBandSettings";
import type { TimeSignature } from "../../types/TimeSignature";
import { eventTracker } from "../analytics/eventTracker";
import type { LinearizedMeasure } from "../chart/LinearizedMeasure";
import { allDevKnobs } from "../lib/devKnobs";
import { beatDuration } from "../playback/beatDuration";
import { ClickTrack } from "./ClickTrack";
import { Bass } from "./instruments/bass/Bass";
import { Feet } from "./instruments/feet/Feet";
import { Guitar } from "./instruments/guitar/Guitar";
import type { Instrument, InstrumentId } from "./instruments/Instrument";
import { Mandolin } from "./instruments/mandolin/Mandolin";
import { defaultSwingOption, swingOptions } from "./instruments/swingOptions";
import type { SwingOption } from "./instruments/swingOptions";
import type { BandPreset } from "./presets/BandPreset";
import { BandPresets } from "./presets/BandPresets";
import { defaultSettingsForTimeSignature } from "./settings/defaultSettingsForTimeSignature";
import { migrateSerializedBandSettings } from "./settings/migrateSerializedBandSettings";

export type PresetEditorModes = undefined | "edit" | "rename" | "delete";

/** What the band reads of its song. */
export interface BandSong {
  timeSignature(): TimeSignature;
  /** A new chart has none yet. */
  keyHeard(): string | undefined;
  editMode(): boolean;
  tpm(): number;
  /**
   * The array is read-only, but generatePlans replaces the plans on its cells and beats.
   */
  linearized: { measures: readonly LinearizedMeasure[] };
  /**
   * Called for its dependency alone; regeneratePlans drops the result.
   */
  reactiveLinearized(): unknown;
}

/**
 * Both fields null means that there is no choice of the user's own to store.
 */
export interface StoredBandChoice {
  band: SerializedBandSettings | null;
  presetId: string | null;
}

/**
 * The band of one song as one user hears it: the user's own settings over the chosen preset over the
 * defaults of the time signature. It stores nothing itself; "persistPlease" asks its owner to.
 */
export class Band extends EventEmitter<{ persistPlease: StoredBandChoice }> {
  readonly instruments: Record<InstrumentId, Instrument> = {
    guitar: new Guitar(),
    bass: new Bass(),
    mandolin: new Mandolin(),
    feet: new Feet(),
  };
  /**
   * Receives a band that is still being constructed; this works because ClickTrack's constructor
   * merely keeps the reference.
   */
  readonly clickTrack = new ClickTrack(this);
  /** The band that the song's author gave it, when the song is somebody else's. */
  authorPreset: BandPreset | undefined;
  /** The song record names a band of its own, so that choosing the default band must be written down. */
  songNamesBand = false;
  /**
   * Runs untracked, so what the generation reads adds no dependencies; regeneratePlans has to
   * register them itself.
   */
  readonly throttledRegeneratePlans = throttle(() => nonreactive(() => this.generatePlans()), 250);

  /**
   * While no editor mode is open, at most one of this and _customSettings is set. In "edit" mode
   * both can be, with the custom settings holding just the unsaved changes.
   */
  private _preset: BandPreset | undefined;
  private _previousPreset: BandPreset | undefined;
  private _customSettings: SerializedBandSettings | undefined;
  private _previousCustomSettings: SerializedBandSettings | undefined;
  /**
   * Flips with each step back to the previous band or preset, and is cleared by a fresh edit or
   * choice.
   */
  private _didUndo = false;
  private _computedSettings: SerializedBandSettings = {};
  private readonly _presetEditorMode = new ReactiveValue<PresetEditorModes>(undefined);
  private readonly _presetEditorName = new ReactiveValue("");
  private readonly _presetWasDiscarded = new ReactiveValue(false);
  private readonly _swing = new ReactiveValue<SwingOption | undefined>(undefined);
  /**
   * Stands for the plain fields here and in the instruments that aren't reactive by themselves;
   * processChanges announces it.
   */
  private readonly _settingsDep = new Dependency();

  constructor(readonly song: BandSong) {
    super();
    for (const instrument of this.allInstruments())
      instrument.on("updatedData", (change) => this.updateSerialized(change));
  }

  reset(): void {
    this._previousPreset = undefined;
    this._previousCustomSettings = undefined;
    this._didUndo = false;
    this.play(undefined, undefined);
  }

  /** Plays a preset; one of another time signature gives the default band. */
  loadPreset(preset: BandPreset): void {
    this.play(preset.timeSignature === this.timeSignature() ? preset : undefined, undefined);
  }

  /**
   * Doesn't persist, so loading a stored choice doesn't ask the owner to store it again. Null or
   * undefined leads to the default band.
   */
  loadSettings(settings?: SerializedBandSettings | null): void {
    this.play(undefined, settings ? migrateSerializedBandSettings(settings) : undefined);
  }

  /** The user's choice of a preset. */
  setPreset(preset: BandPreset): void {
    // Has to come before loading, which replaces the custom settings.
    this.rememberCustomSettings();
    this.loadPreset(preset);
    this._didUndo = false;
    this.persist();
  }

  loadPreviousCustomBand(): void {
    // Kept so that loadPreviousPreset can lead back here. The custom band itself stays in
    // _previousCustomSettings.
    if (this._preset) this._previousPreset = this._preset;
    this._didUndo = !this._didUndo;
    this.loadSettings(this._previousCustomSettings);
    this.persist();
  }

  loadPreviousPreset(): void {
    const previous = this._previousPreset;
    if (!previous) return;
    this.rememberCustomSettings();
    this.loadPreset(previous);
    this._didUndo = !this._didUndo;
    this.persist();
  }

  /** Keeps the sound of a preset that is going away. */
  clearPreset(): void {
    // The merged difference from the defaults becomes a custom band with no preset under it. If
    // nothing differs, processChanges falls back to the default preset.
    this.loadSettings({ ...this.serializeSettings() });
  }

  presetMode(): PresetEditorModes {
    return this._presetEditorMode.get();
  }

  enterNormalPresetMode(): void {
    // With a preset, the custom settings are unsaved edits on top of it and are dropped. Without
    // one they are the band itself and must stay.
    if (this._preset) this._customSettings = undefined;
    // Must precede processChanges, which won't fall back to the default preset while a mode is
    // open.
    this._presetEditorMode.set(undefined);
    this.processChanges();
    eventTracker.bandPresetModeNormal();
  }

  enterEditPresetMode(preset: BandPreset): void {
    this.loadPreset(preset);
    // Set after loading, because play closes whatever mode was open.
    this._presetEditorMode.set("edit");
    this._presetEditorName.set(preset.name);
    eventTracker.bandPresetModeEdit({ presetId: preset.id, name: preset.name });
  }

  enterRenamePresetMode(): void {
    this._presetEditorMode.set("rename");
    this._presetEditorName.set(this._preset?.name ?? "");
  }

  enterDeletePresetMode(): void {
    this._presetEditorMode.set("delete");
  }

  presetEditorName(): string {
    return this._presetEditorName.get();
  }

  setPresetEditorName(name: string): void {
    this._presetEditorName.set(name);
  }

  savePreset(): void {
    const preset = this.presetToSave();
    const name = nonreactive(() => this._presetEditorName.get());
    const settings = this.serializeSettings();
    const renamed = !!name && name !== preset.name;
    // Both sides are compared in stored form, where plain values equal to the defaults are left
    // out of the settings.
    const changed = JSON.stringify(settings) !== JSON.stringify(preset.band);
    if (renamed) BandPresets.updateAndRename(preset, settings, name);
    else if (changed) BandPresets.update(preset, settings);
    const saved = this.findSaved(preset);
    // Done even when nothing changed: it leaves the editor mode through play, and only then can
    // persist emit.
    this.setPreset(saved);
    if (renamed || changed) eventTracker.bandPresetSave({ presetId: saved.id, name: saved.name });
  }

  updatePresetName(name: string): void {
    const preset = this.presetToSave();
    if (name && name !== preset.name) {
      BandPresets.rename(preset, name);
      const saved = this.findSaved(preset);
      this.setPreset(saved);
      eventTracker.bandPresetSave({ presetId: saved.id, name: saved.name });
    }
    // Needed for an empty or unchanged name, where setPreset hasn't closed the mode.
    this.enterNormalPresetMode();
  }

  saveAsNewPreset(name = nonreactive(() => this._presetEditorName.get())): void {
    if (!name) throw new Error("Tried to save new preset without a name");
    const created = BandPresets.create({
      name,
      timeSignature: this.timeSignature(),
      band: this.serializeSettings(),
    });
    this.setPreset(created);
    eventTracker.bandPresetCreate({ presetId: created.id, name: created.name });
  }

  preset(): BandPreset | undefined {
    this._settingsDep.depend();
    return this._preset;
  }

  previousPreset(): BandPreset | undefined {
    this._settingsDep.depend();
    return this._previousPreset;
  }

  previousCustomSettings(): SerializedBandSettings | undefined {
    this._settingsDep.depend();
    return this._previousCustomSettings;
  }

  /** A custom edit has taken the place of a preset that wasn't a default band. */
  presetWasDiscarded(): boolean {
    return this._presetWasDiscarded.get();
  }

  didUndo(): boolean {
    this._settingsDep.depend();
    return this._didUndo;
  }

  timeSignature(): TimeSignature {
    return this.song.timeSignature();
  }

  currentKey(): string | undefined {
    return this.song.keyHeard();
  }

  reactiveInstruments(): Record<InstrumentId, Instrument> {
    this._settingsDep.depend();
    return this.instruments;
  }

  activeInstruments(): InstrumentId[] {
    return this.allInstruments()
      .filter((instrument) => instrument.enabled())
      .map(({ id }) => id);
  }

  inactiveInstruments(): InstrumentId[] {
    return this.allInstruments()
      .filter((instrument) => !instrument.enabled())
      .map(({ id }) => id);
  }

  swing(): SwingOption {
    return this._swing.get() ?? defaultSwingOption;
  }

  setSwing(swing: SwingOption): void {
    // Compared with the merged value, so picking the swing already heard doesn't turn a preset
    // into a custom band.
    if (swing.id === this._computedSettings.sw) return;
    this._swing.set(swing);
    this.updateSerialized({ sw: swing.id });
  }

  /** The band less what its time signature gives it anyway. */
  serializeSettings(): SerializedBandSettings {
    const defaults = defaultSettingsForTimeSignature(this.timeSignature());
    const settings: SerializedBandSettings = {};
    for (const key of keysOf(this._customSettings, this._preset?.band)) {
      // Null or undefined in the custom layer lets the preset's value through, while false and 0
      // count as values.
      const value = this._customSettings?.[key] ?? this._preset?.band[key] ?? undefined;
      // Compares by identity, so an object or array counts as different from an equal one in the
      // defaults.
      if (value !== defaults[key]) settings[key] = value;
    }
    return settings;
  }

  /** Merges changed settings into the user's own band; null or absent removes a key. */
  updateSerialized(change: SerializedBandSettings): void {
    // Makes sure that the band has a settings object of its own, since the loop below changes it
    // in place and a preset's must stay as it is.
    this.prepareToEditCustomSettings();
    const settings = this._customSettings;
    if (!settings) throw new Error("Something went very wrong in Band.updateSerialized");
    for (const key of Object.keys(change)) {
      if (change[key] == null) delete settings[key];
      else settings[key] = change[key];
    }
    // If the last key was just removed, this also brings the default preset back.
    this.processChanges();
    this._didUndo = false;
    this.persist();
  }

  prepareToEditCustomSettings(): void {
    if (this._customSettings) return;
    // Editing keeps the preset in place and collects the changes in an empty layer above it, so
    // they can be saved into the preset or thrown away.
    if (nonreactive(() => this.presetMode()) === "edit") {
      this._customSettings = withoutPrototype();
      return;
    }
    // Otherwise the preset's values are copied first, so that the band sounds the same apart from
    // the edit. The preset then becomes the previous one.
    this._customSettings = withoutPrototype(this._preset?.band);
    if (!this._preset) return;
    this._previousPreset = this._preset;
    this._presetWasDiscarded.set(!this._preset.default);
    this._preset = undefined;
  }

  /** Merges the layers anew and loads the result into every instrument. */
  processChanges(): void {
    this.fallBackToDefaultPresetIfNecessary();
    const defaults = defaultSettingsForTimeSignature(this.timeSignature());
    const computed = withoutPrototype();
    // Each key takes its first value that isn't null or undefined. With false in the custom layer,
    // true in the preset and true in the defaults, the result is false; with null in the custom
    // layer it is true.
    for (const key of keysOf(this._customSettings, this._preset?.band, defaults))
      computed[key] = this._customSettings?.[key] ?? this._preset?.band[key] ?? defaults[key];
    this._computedSettings = computed;
    for (const instrument of this.allInstruments()) instrument.loadSerializedData(computed);
    this._swing.set(swingOptions.get(computed.sw as string));
    // Comes last, when the instruments and the swing already hold the new values.
    this._settingsDep.changed();
  }

  fallBackToDefaultPresetIfNecessary(): void {
    // An empty custom layer counts as none, so a band is custom only while at least one key is
    // set.
    if (this._preset || keysOf(this._customSettings).length > 0) return;
    if (nonreactive(() => this.presetMode())) return;
    this._preset = nonreactive(() => BandPresets.defaultForTimeSignature(this.timeSignature()));
    this._customSettings = undefined;
  }

  persist(): void {
    // Edits made in a preset editor aren't the user's choice yet; savePreset stores them by way of
    // setPreset.
    if (nonreactive(() => this.presetMode())) return;
    const preset = this._preset;
    // The author's band is what the song gives anyway, so playing it is stored as no choice.
    if (preset && preset === this.authorPreset) {
      this.emit("persistPlease", { band: null, presetId: null });
      return;
    }
    const settings = this.serializeSettings();
    // Switches equal to the plain defaults still tell a custom band from no choice at all.
    for (const key of keysOf(this._customSettings))
      if (key.endsWith("_e")) settings[key] = this._customSettings![key];
    const band: SerializedBandSettings = {};
    for (const [key, value] of Object.entries(settings)) band[key] = isEmpty(value) ? null : value;
    // A default preset is implied just when neither the author nor the song record names another
    // band; otherwise its id has to be stored to win over theirs.
    const defaultGoesWithoutSaying = preset?.default && !this.authorPreset && !this.songNamesBand;
    this.emit("persistPlease", {
      band: Object.keys(band).length > 0 ? band : null,
      presetId: preset && !defaultGoesWithoutSaying ? preset.id : null,
    });
  }

  /** Registers on everything the plans are made from, and has them made soon. */
  regeneratePlans(): void {
    this._settingsDep.depend();
    // Read here for the dependency, as this flag isn't part of the merged settings and changing it
    // doesn't announce _settingsDep.
    for (const instrument of this.allInstruments()) instrument.noEmbellishments();
    this.clickTrack.depend();
    this.song.reactiveLinearized();
    beatDuration.get();
    allDevKnobs.get();
    this.throttledRegeneratePlans();
  }

  /** Makes them now. */
  generatePlans(): void {
    const { measures } = this.song.linearized;
    // Clears the last run before anything is written. A disabled instrument returns early and
    // removes nothing itself, so its old playing would otherwise remain.
    for (const measure of measures) {
      for (const cell of measure.cells) cell.plans = {};
      for (const beat of measure.beats) {
        beat.plans = {};
        beat.playerInstructions = {};
      }
    }
    // A beat lasting 0.4 gives 60 / 0.4 = 150.
    const tpm = 60 / beatDuration.get();
    for (const instrument of this.allInstruments()) instrument.generatePlans(measures, { tpm });
    // Any instrument would give the same swing, since processChanges loads one "sw" into them all.
    this.clickTrack.addClickToMeasures(measures, { tpm, swing: this.instruments.guitar.swing() });
  }

  /** In the order in which they load settings and make plans. */
  private allInstruments(): Instrument[] {
    return Object.values(this.instruments);
  }

  private play(preset: BandPreset | undefined, settings: SerializedBandSettings | undefined): void {
    // Closed before processChanges, or the fallback to the default preset would be skipped.
    this._presetEditorMode.set(undefined);
    this._presetWasDiscarded.set(false);
    this._preset = preset;
    this._customSettings = settings && withoutPrototype(settings);
    this.processChanges();
  }

  private rememberCustomSettings(): void {
    // A deep copy, because updateSerialized changes the live object in place. With no custom
    // settings the older memory stays, so going from preset to preset doesn't lose it.
    if (this._customSettings) this._previousCustomSettings = structuredClone({ ...this._customSettings });
  }

  private presetToSave(): BandPreset {
    if (!this._preset) throw new Error("Trying to save preset, but none set");
    return this._preset;
  }

  private findSaved({ id }: BandPreset): BandPreset {
    // Looked up by id again, so that the band goes on with what the store holds after the save.
    const saved = nonreactive(() => BandPresets.findById(id));
    if (!saved) throw new Error("Preset disappeared even though we just saved it!");
    return saved;
  }
}

function keysOf(...layers: (SerializedBandSettings | undefined)[]): string[] {
  // A key found in several layers comes once, at its first place; missing layers are skipped.
  return [...new Set(layers.flatMap((layer) => (layer ? Object.keys(layer) : [])))];
}

/** Keys come from stored data, other people's too: nothing inherited may answer for them. */
function withoutPrototype(settings?: SerializedBandSettings): SerializedBandSettings {
  // The copy is shallow: nested values are shared with the source. Without an argument the result
  // is empty.
  return Object.assign(Object.create(null) as SerializedBandSettings, settings);
}

function isEmpty(value: unknown): boolean {
  // Empty arrays and objects count as empty; false, 0 and "" don't.
  return value == null || (typeof value === "object" && Object.keys(value).length === 0);
}
