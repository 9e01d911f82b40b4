/*
 * Supplies the blues preset as plain data for builtInPresets, which adds the meter from the key.
 * It is filed under the genre "of", category "of-bls", not under "bls".
 */
import type { PresetTable } from "./PresetTable";

export const bluesPresetDefinitions: PresetTable = {
  "4/4": [
    {
      id: "bls-str",
      name: "Blues - Strummy",
      genreId: "of",
      genreCategoryId: "of-bls",
      description: "Down-up shuffle strum with walking bass. ",
      band: {
        sw: "2:1",
        g_bcbr: { v: 12 / 14 },
        g_br: { qeb: 1, jf: "b" },
        g_c: "bg",
        g_ov: { mj: "ea" },
        g_ss: { r: 1, t: 0.625 },
        b_c: "wb",
        m_c: "d",
        m_db: { v: 0 },
        m_ds: { b1: 1, b2: 1 / 3 },
      },
    },
  ],
};
