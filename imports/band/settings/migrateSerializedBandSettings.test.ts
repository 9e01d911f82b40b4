/*
 * Runs stored settings through the migration and compares the whole result, so an old key left
 * behind or a new one not written fails its row. The shared body also checks that the input stays
 * untouched.
 */
import { expect, test } from "vitest";
import { migrateSerializedBandSettings } from "./migrateSerializedBandSettings";

// In the row with weights 1, 1 and 2, half of the runs are played ones: e is 0.6 * 2 / 4 = 0.3,
// qeb is 1 / 2, and l is 0.6 * 2 = 1.2.
test.each([
  [{ b_bt: 0.02 }, { b_bt: [0.02] }],
  [{ b_bt: [0.02] }, { b_bt: [0.02] }],
  [{ g_b1t: 0.05 }, { g_bt: [0.05, 0] }],
  [{ m_b1t: 0.01, m_b2wt: -0.03 }, { m_bt: [0, -0.03, 0] }],
  [
    { g_do: { s: 1, d: true }, g_ds: { v: 0.4 } },
    { g_dot: { s: 1 }, g_dss: { b1: 0.4, b2: 0.4 } },
  ],
  [
    { g_do: { s: 1 }, g_ds: { v: 0.4 } },
    { g_dot: { s: 1 }, g_dss: { b1: 1, b2: 0.4 } },
  ],
  [
    { g_s: "bgh", g_sb3: { e: 1 } },
    { g_s: "bgh", g_sb3: { e: 1 }, g_c: "bg", g_ss: { r: 1, t: 0.9 }, g_bcbr: { v: 0.857 } },
  ],
  [
    { g_s: "sds", g_du: { v: 0.9 } },
    { g_s: "sds", g_c: "d", g_dot: { s: 1 }, g_dss: { b1: 1 / 12, b2: 0 }, g_df: { e: 0.75 } },
  ],
  [
    { g_s: "bgm", g_bcbn: { p: true, sb: "m" }, g_br: { e: 0.6, wq: 1, we: 1, ws: 2 } },
    {
      ...{ g_s: "bgm", g_bcbn: { p: true, sb: "m" }, g_c: "bg", g_bcbr: { v: 0.786 } },
      ...{ g_br: { e: 0.3, qeb: 0.5 }, g_bn: { m: "r", l: 1.2 } },
    },
  ],
  [
    { g_s: "bgm", g_br: { e: 0.5, wq: 0, ws: 1 } },
    { g_s: "bgm", g_c: "bg", g_bn: { l: 0.5 } },
  ],
  [{ g_s: "constructor" }, { g_s: "constructor" }],
  [
    { g_s: "bc", g_c: "bg", f_s: "qr" },
    { g_s: "bc", g_c: "bg", f_s: "qr", f_c: "cr" },
  ],
])("%j becomes today's form", (stored, migrated) => {
  // Taken before the call and deep, so that a write into a nested object shows too; the migration
  // itself copies only the top level.
  const before = structuredClone(stored);
  expect(migrateSerializedBandSettings(stored)).toEqual(migrated);
  expect(stored).toEqual(before);
});
