import type { SerializedBandSettings } from "../../../types/SerializedBandSettings";
import { rounded } from "../../lib/numbers";
import { legacyBrushiness, legacyFeetStyles, legacyGuitarStyles } from "./legacyStyles";

type Fields = Record<string, any>;

/**
 * A copy of a stored band with everything that older versions wrote brought up to date. The stored form
 * carries no version, so old keys are known by their names and shapes.
 */
export function migrateSerializedBandSettings(stored: SerializedBandSettings): SerializedBandSettings {
  const settings: Fields = { ...stored };
  if (typeof settings.b_bt === "number") settings.b_bt = [settings.b_bt];
  for (const code of ["g", "m"]) {
    mergeTimingKeys(settings, code, ["b1t", "b2t"]);
    mergeTimingKeys(settings, code, ["b1wt", "b2wt", "b3wt"]);
  }
  migrateDampenedGuitar(settings);
  if (typeof settings.g_s === "string" && typeof settings.g_c !== "string") migrateGuitarStyle(settings);
  if (typeof settings.f_s === "string" && typeof settings.f_c !== "string") {
    const style = legacyFeetStyles.get(settings.f_s);
    if (style) settings.f_c = style;
  }
  return settings;
}

/** One timing value a beat stood under a key of its own. */
function mergeTimingKeys(settings: Fields, code: string, suffixes: string[]): void {
  const keys = suffixes.map((suffix) => `${code}_${suffix}`);
  if (!keys.some((key) => key in settings)) return;
  settings[`${code}_bt`] = keys.map((key) => settings[key] || 0);
  for (const key of keys) delete settings[key];
}

function migrateDampenedGuitar(settings: Fields): void {
  const { g_do: onbeats, g_ds: sustain } = settings;
  if (onbeats == null && sustain == null) return;
  const offbeatSustain = sustain?.v ?? 0;
  settings.g_dot = { s: onbeats?.s ?? 0 };
  settings.g_dss = { b1: onbeats?.d === true ? offbeatSustain : 1, b2: offbeatSustain };
  delete settings.g_do;
  delete settings.g_ds;
}

function migrateGuitarStyle(settings: Fields): void {
  const style: string = settings.g_s;
  Object.assign(settings, legacyGuitarStyles.get(style));

  if (typeof settings.g_du?.v === "number") {
    settings.g_df = { e: settings.g_du.v / 1.2 };
    delete settings.g_du;
  } else if (settings.g_c === "d") settings.g_df = { e: 0.5 };

  const strength: number = settings.g_sb3?.e ?? 0;
  if (strength > 0 && style === "bgh")
    settings.g_ss = { r: rounded(0.75 + 0.25 * strength, 3), t: rounded(0.75 + 0.15 * strength, 3) };
  if (strength > 0 && style === "bgm") settings.g_ss = { r: rounded(strength, 3), t: 0.125 };

  const booms: Fields = settings.g_bcbn ?? {};
  if (booms.p === true) settings.g_bn = { m: "r" };
  if (booms.sb != null && ["bgm", "bgh", "bca", "bck"].includes(style))
    settings.g_bcbr = legacyBrushiness.get(booms.sb);

  migrateBassRuns(settings, settings.g_br ?? {});
}

/** Three weights of run kinds have become one eagerness with a balance, and the frequency of leading notes. */
function migrateBassRuns(settings: Fields, runs: Fields): void {
  if (!runs.e) return;
  const quarters = runs.wq ?? 1;
  const eighths = runs.we ?? 0;
  const single = runs.ws ?? 0;
  const played = quarters + eighths;
  if (quarters || eighths)
    settings.g_br = { e: (runs.e * played) / (played + single), qeb: eighths / played };
  else delete settings.g_br;
  if (single) settings.g_bn = { ...settings.g_bn, l: runs.e * single };
}
