/*
 * Checks how reads fall back from stored values to defaults, how writes convert text and how
 * sliders word their values. `signIn` puts a plain object behind the module-wide store, and the
 * hook after each test takes it out again.
 */
import { afterEach, expect, test } from "vitest";
import type { PreferenceKey } from "./preferenceSettings";
import { UserPreferences } from "./UserPreferences";

/**
 * Returns the very object that the store writes to, so that a test can change a value from outside
 * or look at what was written.
 */
function signIn(values: Partial<Record<PreferenceKey, unknown>>) {
  UserPreferences.keepIn({ get: (key) => values[key], set: (key, value) => (values[key] = value) });
  return values;
}

afterEach(() => UserPreferences.keepIn(undefined));

test("signed out, every preference has its default and none can be set", () => {
  UserPreferences.set("chordSystem", "roman");
  expect(UserPreferences.get("chordSystem")).toBe("letters");
  expect(UserPreferences.get("clickFreqStd")).toBe("2");
  expect(UserPreferences.get("clickFreqWaltz")).toBe("3");
});

test("the clicks of a measure follow the tempo unit until they are chosen", () => {
  // Unit 1 is not 2, which gives "4" for standard time; unit 3 gives "1" for waltzes.
  const values = signIn({ tpbStandard: 1, tpbWaltzes: 3, clickFreqJig: 6 });
  expect(UserPreferences.get("clickFreqStd")).toBe("4");
  expect(UserPreferences.get("clickFreqWaltz")).toBe("1");
  values.clickFreqStd = 8;
  expect(UserPreferences.get("clickFreqStd")).toBe(8);
});

test("null is a value; only text for a number is converted", () => {
  const values = signIn({ recorder: null });
  expect(UserPreferences.get("recorder")).toBeNull();
  UserPreferences.set("countInVolume", "0.25");
  // The default here is text, so "2o" is kept as it is; "loud" becomes NaN for a numeric setting
  // and is dropped.
  UserPreferences.set("clickFreqStd", "2o");
  UserPreferences.set("guitarVolume", "loud");
  expect(values).toEqual({ recorder: null, countInVolume: 0.25, clickFreqStd: "2o" });
});

test("sliders show percents and sides", () => {
  const { guitarVolume, guitarPan } = UserPreferences.settings;
  expect(guitarVolume.displayFunc(0.35)).toBe("35%");
  expect([0, 0.3, -1].map(guitarPan.displayFunc)).toEqual(["center", "30% R", "100% L"]);
});
