/*
 * Holds one instrument's switch, levels, swing, style core and settings, and turns measures into
 * playing through the subclass's processMeasures. Setters announce a change under prefixed keys,
 * and the listening band answers with loadSerializedData, which replaces the state from the merged
 * settings. Volume and pan have two levels: a custom value that belongs to the band, and a global
 * one in the user's preferences that serves when no custom value is set.
 */
import { EventEmitter } from "../../../platform/events";
import { ReactiveValue } from "../../../platform/reactive";
import type { SerializedBandSettings } from "../../../types/SerializedBandSettings";
import type { TimeSignature } from "../../../types/TimeSignature";
import { eventTracker } from "../../analytics/eventTracker";
import type { LinearizedMeasure } from "../../chart/LinearizedMeasure";
import { bounded } from "../../lib/numbers";
import { UserPreferences } from "../../user/UserPreferences";
import type { InstrumentCore } from "./InstrumentCore";
import { formMeasureChains } from "./MeasureChain";
import { createSettingsHashWithPreset, initializeInstrumentSettings } from "./settings/InstrumentSetting";
import type { InstrumentSetting, SettingDefinitions, SettingsOf } from "./settings/InstrumentSetting";
import { defaultSwingOption, swingOptions } from "./swingOptions";
import type { SwingOption } from "./swingOptions";

export type InstrumentId = "guitar" | "bass" | "mandolin" | "feet";

export interface InstrumentKind<Definitions extends SettingDefinitions> {
  id: InstrumentId;
  name: string;
  /** Prefix of the instrument's keys in the stored band settings. */
  shortCode: string;
  cores: ReadonlyMap<string, InstrumentCore<SettingsOf<Definitions>>>;
  /** What plays a meter that the current style doesn't cover. */
  fallbackCores: Readonly<Record<TimeSignature, InstrumentCore<SettingsOf<Definitions>>>>;
  /**
   * Also decides which keys setSetting accepts and under which names settings are stored.
   */
  settingDefinitions: Definitions;
}

/**
 * A member of the band. It never stores an edit itself: every change is announced as "updatedData", and the
 * band loads the merged settings back.
 */
export abstract class Instrument<Definitions extends SettingDefinitions = any> extends EventEmitter<{
  updatedData: SerializedBandSettings;
}> {
  readonly id: InstrumentId;
  readonly name: string;
  readonly shortCode: string;
  readonly cores: InstrumentKind<Definitions>["cores"];
  readonly fallbackCores: InstrumentKind<Definitions>["fallbackCores"];
  readonly settingDefinitions: Definitions;

  /**
   * Undefined until settings are loaded, and counted as off.
   */
  private readonly _enabled = new ReactiveValue<boolean | undefined>(undefined);
  private readonly _customVolume = new ReactiveValue<number | undefined>(undefined);
  private readonly _customPan = new ReactiveValue<number | undefined>(undefined);
  private readonly _swing = new ReactiveValue<SwingOption | undefined>(undefined);
  private readonly _noEmbellishments = new ReactiveValue(false);
  private readonly _core = new ReactiveValue<InstrumentCore<SettingsOf<Definitions>> | undefined>(undefined);
  /**
   * A plain field, so reading it registers nothing; Band announces new settings through its own
   * dependency.
   */
  private _settings: SettingsOf<Definitions>;

  constructor(kind: InstrumentKind<Definitions>) {
    super();
    this.id = kind.id;
    this.name = kind.name;
    this.shortCode = kind.shortCode;
    this.cores = kind.cores;
    this.fallbackCores = kind.fallbackCores;
    this.settingDefinitions = kind.settingDefinitions;
    // Gives settings() something to return before any data has been loaded.
    this._settings = initializeInstrumentSettings(kind.settingDefinitions);
  }

  /** Turns one run of measures in one meter into instructions on its beats. */
  abstract processMeasures(
    measures: readonly LinearizedMeasure[],
    core: InstrumentCore<SettingsOf<Definitions>>,
    settings: SettingsOf<Definitions>,
    options: { swing: SwingOption; tpm: number },
  ): void;

  enabled(): boolean {
    return !!this._enabled.get();
  }

  setEnabled(enabled: boolean): void {
    this._enabled.set(enabled);
    this.announce({ e: enabled });
    eventTracker.bandInstrumentToggle({ instrument: this.id, enabled });
  }

  customVolume(): number | undefined {
    return this._customVolume.get();
  }

  setCustomVolume(volume: number | undefined): void {
    // Undefined takes the custom volume away, since the band drops a key whose new value is
    // undefined; a number is held between 0 and 1.
    const heard = volume === undefined ? undefined : bounded(volume, 0, 1);
    this._customVolume.set(heard);
    this.announce({ v: heard });
    eventTracker.bandCustomVolumeSet({ instrument: this.id, volume: heard });
  }

  customPan(): number | undefined {
    return this._customPan.get();
  }

  setCustomPan(pan: number | undefined): void {
    const heard = pan === undefined ? undefined : bounded(pan, -1, 1);
    this._customPan.set(heard);
    this.announce({ p: heard });
    eventTracker.bandCustomPanSet({ instrument: this.id, pan: heard });
  }

  globalVolume(): number {
    // Held at 0.001 or more, so a global volume of 0 still yields a small positive number.
    return Math.max(0.001, UserPreferences.get(`${this.id}Volume`) as number);
  }

  setGlobalVolume(volume: number): void {
    // Goes to the preferences and not to the band, so it emits no "updatedData" and a preset stays
    // chosen.
    UserPreferences.set(`${this.id}Volume`, volume);
    eventTracker.bandGlobalVolumeSet({ volume });
  }

  globalPan(): number {
    return UserPreferences.get(`${this.id}Pan`) as number;
  }

  setGlobalPan(pan: number): void {
    UserPreferences.set(`${this.id}Pan`, pan);
    eventTracker.bandGlobalPanSet({ pan });
  }

  globalMute(): boolean {
    return UserPreferences.get(`${this.id}Muted`) as boolean;
  }

  setGlobalMute(mute: boolean): void {
    UserPreferences.set(`${this.id}Muted`, mute);
    eventTracker.bandGlobalMuteSet({ mute });
  }

  volume(): number {
    // A custom volume of 0 counts as set: with 0 here and 0.8 globally the result is 0.
    return this.customVolume() ?? this.globalVolume();
  }

  pan(): number {
    return this.customPan() ?? this.globalPan();
  }

  swing(): SwingOption {
    return this._swing.get() ?? defaultSwingOption;
  }

  noEmbellishments(): boolean {
    return this._noEmbellishments.get();
  }

  toggleEmbellishments(on: boolean): void {
    this._noEmbellishments.set(!on);
  }

  core(): InstrumentCore<SettingsOf<Definitions>> | undefined {
    return this._core.get();
  }

  coreOrFallbackForTimeSignature(timeSignature: TimeSignature): InstrumentCore<SettingsOf<Definitions>> {
    const core = this.core();
    if (core?.timeSignatures.includes(timeSignature)) return core;
    // Next comes the core that the chosen style names for this meter, if it names one, and last
    // the instrument's own fallback. With no style chosen the fallback answers directly.
    return core?.equivilantCoresInOtherTimeSignatures?.()[timeSignature] ?? this.fallbackCores[timeSignature];
  }

  relevantSettingsKeys(timeSignature?: TimeSignature): string[] {
    // Given a meter, the keys are those of the core that would really play it; without one, those
    // of the chosen style, or none if there is no style.
    const core = timeSignature ? this.coreOrFallbackForTimeSignature(timeSignature) : this.core();
    return core ? [...core.linkedSettingsKeys, ...core.otherSettingsKeys] : [];
  }

  settings(): SettingsOf<Definitions> {
    return this._settings;
  }

  setSetting(key: string, setting: InstrumentSetting): void {
    // An own-property check, so that an inherited name such as "constructor" counts as an invalid
    // key.
    const definition = Object.hasOwn(this.settingDefinitions, key) ? this.settingDefinitions[key] : undefined;
    if (!definition) throw new Error(`Called ${this.name}.setSetting with invalid key "${key}"`);
    const serialized = setting.serialize();
    const current = this._settings[key as keyof Definitions] as InstrumentSetting;
    // Compared in stored form. An equal value emits nothing, so the band doesn't give up its
    // preset for a change that makes no difference.
    if (JSON.stringify(serialized) === JSON.stringify(current.serialize())) return;
    // The field _settings is left alone here; the new value arrives when the band loads the merged
    // settings back.
    this.emit("updatedData", { [definition.serializationKey]: serialized });
    eventTracker.bandSettingSet({ instrument: this.id, key, serialized });
  }

  /** The stored forms of a preset under their keys in the stored band settings. */
  serializePresetSettings(presetSettings: Readonly<Record<string, unknown>>): SerializedBandSettings {
    const serialized: SerializedBandSettings = {};
    for (const [key, stored] of Object.entries(presetSettings))
      if (Object.hasOwn(this.settingDefinitions, key))
        serialized[this.settingDefinitions[key]!.serializationKey] = stored;
    return serialized;
  }

  loadCoreAndPreset(core: InstrumentCore, presetSettings: Readonly<Record<string, unknown>>): void {
    // Core and settings go out in one event, so the band merges and persists once. Keys that the
    // preset doesn't mention keep their values in the band.
    this.emit("updatedData", {
      [`${this.shortCode}_c`]: core.id,
      ...this.serializePresetSettings(presetSettings),
    });
  }

  /** Puts back a state captured earlier with `serialize`, plus the swing. */
  setSavedData(saved: SerializedBandSettings): void {
    const coreKey = `${this.shortCode}_c`;
    // Keys missing from the saved state are passed on as undefined, which makes the band remove
    // them; otherwise settings made after the capture would survive. Switch, volume and pan aren't
    // touched.
    const data: SerializedBandSettings = { [coreKey]: saved[coreKey] };
    for (const { serializationKey } of Object.values(this.settingDefinitions))
      data[serializationKey] = saved[serializationKey];
    this.emit("updatedData", { ...data, sw: saved.sw });
  }

  loadSerializedData(data: SerializedBandSettings): void {
    // Expects the complete merged settings, as a missing key clears its value. The loaders write
    // the fields directly and not through the setters, which would announce the change again and
    // send the band round in a loop.
    this.loadTheBasics(data);
    this.loadCoreFromSerialized(data);
    this.loadSettingsFromSerialized(data);
  }

  serialize(): SerializedBandSettings {
    return { ...this.serializeTheBasics(), ...this.serializeCoreAndSettings() };
  }

  generatePlans(measures: readonly LinearizedMeasure[], { tpm }: { tpm: number }): void {
    if (!this.enabled()) return;
    // Cuts where the meter changes: 4/4, 4/4, 3/4, 4/4 makes three runs, each with its own core.
    const chains = formMeasureChains(measures, (a, b) => a.timeSignature === b.timeSignature);
    for (const chain of chains) {
      const core = this.coreOrFallbackForTimeSignature(chain.measures[0]!.timeSignature);
      this.processMeasures(chain.measures, core, this._settings, { swing: this.swing(), tpm });
    }
  }

  private loadTheBasics(data: SerializedBandSettings): void {
    this._enabled.set(data[`${this.shortCode}_e`] as boolean | undefined);
    this._customVolume.set(storedNumber(data[`${this.shortCode}_v`], 0, 1));
    this._customPan.set(storedNumber(data[`${this.shortCode}_p`], -1, 1));
    this._swing.set(swingOptions.get(data.sw as string));
  }

  private loadCoreFromSerialized(data: SerializedBandSettings): void {
    // An unknown or missing id leaves no core, and playing then relies on the fallback cores.
    this._core.set(this.cores.get(data[`${this.shortCode}_c`] as string));
  }

  private loadSettingsFromSerialized(data: SerializedBandSettings): void {
    const stored: Record<string, unknown> = {};
    for (const [key, { serializationKey }] of Object.entries(this.settingDefinitions))
      stored[key] = data[serializationKey];
    // Rebuilt from the definitions, so stored keys that none of them names don't get in.
    this._settings = createSettingsHashWithPreset(this.settingDefinitions, stored);
  }

  private serializeTheBasics(): SerializedBandSettings {
    const enabled = this._enabled.get();
    const data: SerializedBandSettings = { [`${this.shortCode}_e`]: enabled };
    // The levels of a disabled instrument are left out.
    if (!enabled) return data;
    if (this.customVolume() !== undefined) data[`${this.shortCode}_v`] = this.customVolume();
    if (this.customPan() !== undefined) data[`${this.shortCode}_p`] = this.customPan();
    return data;
  }

  private serializeCoreAndSettings(): SerializedBandSettings {
    const core = this.core();
    const data: SerializedBandSettings = core ? { [`${this.shortCode}_c`]: core.id } : {};
    // Without a core there is nothing to narrow the list, so every defined setting counts as used.
    const used = core ? this.relevantSettingsKeys() : Object.keys(this.settingDefinitions);
    for (const [key, { serializationKey }] of Object.entries(this.settingDefinitions)) {
      const setting = this._settings[key as keyof Definitions] as InstrumentSetting;
      // Null marks a setting that the current core doesn't use; fed back into the band, it removes
      // the key.
      data[serializationKey] = used.includes(key) ? setting.serialize() : null;
    }
    return data;
  }

  private announce(changes: Record<string, unknown>): void {
    const data: SerializedBandSettings = {};
    // With the short code "x", a change of { v: 0.5 } goes out as { x_v: 0.5 }.
    for (const [suffix, value] of Object.entries(changes)) data[`${this.shortCode}_${suffix}`] = value;
    this.emit("updatedData", data);
  }
}

/** Stored levels come from other people's songs too: nothing but a number within bounds reaches the mixer. */
function storedNumber(stored: unknown, min: number, max: number): number | undefined {
  // For a volume, 1.4 becomes 1, while the string "0.5" and NaN become undefined and leave the
  // global level in force.
  return typeof stored === "number" && Number.isFinite(stored) ? bounded(stored, min, max) : undefined;
}
