/** One tweakable parameter: an immutable value, built from its stored form, which may be absent or invalid. */
export interface InstrumentSetting {
  serialize(): unknown;
  /** Whether another stored form is the same setting, within this setting's own tolerance. */
  closeTo(stored: unknown): boolean;
}

export interface SettingDefinition<Setting extends InstrumentSetting = InstrumentSetting> {
  class: new (stored?: unknown) => Setting;
  /** The setting's key in the stored band settings. */
  serializationKey: string;
}

export type SettingDefinitions = Readonly<Record<string, SettingDefinition>>;

export type SettingsOf<Definitions extends SettingDefinitions> = {
  [Key in keyof Definitions]: InstanceType<Definitions[Key]["class"]>;
};

export function initializeInstrumentSettings<Definitions extends SettingDefinitions>(
  definitions: Definitions,
): SettingsOf<Definitions> {
  return createSettingsHashWithPreset(definitions, {});
}

/** What an instrument's settings would be with a preset chosen; keys that it doesn't name are at their defaults. */
export function createSettingsHashWithPreset<Definitions extends SettingDefinitions>(
  definitions: Definitions,
  presetSettings: Readonly<Record<string, unknown>>,
): SettingsOf<Definitions> {
  const settings: Record<string, InstrumentSetting> = {};
  for (const [key, definition] of Object.entries(definitions)) {
    if (!definition) throw new Error("Setting definition not found");
    settings[key] = new definition.class(presetSettings[key]);
  }
  return settings as SettingsOf<Definitions>;
}
