import {
  preferenceSettings,
  type PreferenceKey,
  type PreferenceSetting,
  type PreferenceValue,
} from "./preferenceSettings";

/** Keeps what the signed-in user has set. Reads are reactive; signed out there is nothing to read or keep. */
export interface PreferenceStore {
  /** Undefined for what was never set; null is a value. */
  get(key: PreferenceKey): unknown;
  set(key: PreferenceKey, value: unknown): void;
}

let store: PreferenceStore | undefined;

/** The user's choices for all songs, on every device. */
export const UserPreferences = {
  settings: preferenceSettings,

  /** The client hands in the user's profile at its start; until then every preference has its default. */
  keepIn(preferenceStore: PreferenceStore | undefined): void {
    store = preferenceStore;
  },

  get<Key extends PreferenceKey>(key: Key): PreferenceValue<Key> {
    const setting: PreferenceSetting | undefined = preferenceSettings[key];
    if (!setting) throw new Error(`There is no preference "${key}"`);
    const own = store?.get(key);
    const value =
      own !== undefined ? own : setting.defaultFunc ? setting.defaultFunc(readByName) : setting.default;
    return value as PreferenceValue<Key>;
  },

  set(key: PreferenceKey, value: unknown): void {
    const isNumber = typeof preferenceSettings[key].default === "number";
    // Sliders hand over text.
    const converted = isNumber && typeof value === "string" ? Number(value) : value;
    if (!Number.isNaN(converted)) store?.set(key, converted);
  },
};

const readByName = (key: string) => UserPreferences.get(key as PreferenceKey);
