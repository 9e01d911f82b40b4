/*
 * Supplies the old-time presets as plain data for 4/4 and 3/4. The modal preset has fewer shapes
 * in g_ov than the plain one, "gd" against "gacde", and a lower e for its runs, 0.25 against 0.5.
 */
import type { PresetTable } from "./PresetTable";

/**
 * Old ids lead to "ot-s" and "otw-s" through legacyPresets. "ot-m" is both a preset id and a
 * category id; the two are looked up separately.
 */
export const oldTimePresetDefinitions: PresetTable = {
  "4/4": [
    {
      id: "ot-s",
      name: "Old-Time",
      genreId: "ot",
      genreCategoryId: "ot-n",
      description: "Old-time backup for major songs and tunes, with automatic guitar bass runs.",
      band: {
        g_c: "bc",
        g_bn: { m: "a", l: 0.75 },
        g_br: { e: 0.5, qeb: 0, jf: "sm" },
        g_ov: { mj: "gacde", gv: "G" },
        m_cd: { i: 0, s: 2 },
      },
    },
    {
      id: "ot-m",
      name: "Old-Time - Modal",
      genreId: "ot",
      genreCategoryId: "ot-m",
      description: "Backup for modal songs and tunes; avoid thirds in chord voicings and runs.",
      band: {
        g_c: "bc",
        g_bn: { m: "a" },
        g_br: { e: 0.25, qeb: 0, jf: "b" },
        g_ov: { mj: "gd" },
        m_cd: { i: 0, s: 1 },
      },
    },
  ],
  "3/4": [
    {
      id: "otw-s",
      name: "Old-Time Waltz",
      genreId: "ot",
      genreCategoryId: "ot-n",
      description: "Simple boom-chuck backup for waltzes.",
      band: { g_c: "bcw", g_bn: { m: "a", l: 0.5 }, m_cd: { i: 0, s: 2 } },
    },
  ],
};
