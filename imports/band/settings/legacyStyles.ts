import type { SerializedBandSettings } from "../../../types/SerializedBandSettings";

/** What the guitar styles of older stored bands ("g_s") have become. */
export const legacyGuitarStyles: ReadonlyMap<string, SerializedBandSettings> = new Map(
  Object.entries({
    bc: { g_c: "bc" },
    bgm: { g_c: "bg" },
    bgh: { g_c: "bg", g_ss: { r: 0.75, t: 0.75 }, g_bcbr: { v: 0.857 } },
    bgs: { g_c: "bg", g_ss: { r: 0.2, t: 0.75 }, g_bcbr: { v: 0.071 } },
    bca: { g_c: "bg", g_ss: { r: 0.75, t: 0.625 } },
    bck: { g_c: "sb", g_bcbr: { v: 0.714 } },
    d_du_udu: { g_c: "sb", g_bcbr: { v: 0.929 } },
    cr: { g_c: "cr" },
    ssds: { g_c: "d", g_dot: { s: 1 }, g_dss: { b1: 1, b2: 0 } },
    sbds: { g_c: "d", g_dot: { s: 0 }, g_dss: { b1: 1, b2: 0 } },
    sds: { g_c: "d", g_dot: { s: 1 }, g_dss: { b1: 1 / 12, b2: 0 } },
    sdbds: { g_c: "d", g_dot: { s: 0 }, g_dss: { b1: 1 / 12, b2: 0 } },
    sgb: { g_c: "d", g_dot: { s: 1 }, g_dss: { b1: 1 / 12, b2: 0 } },
    htf: { g_c: "ht" },
    bcw: { g_c: "bcw" },
    bgmw: { g_c: "bgw" },
    bghw: { g_c: "bgw", g_bcbr: { v: 0.857 }, g_ss: { r: 0.75, t: 0.75 } },
    bgsw: { g_c: "aw" },
    ssdsw: { g_c: "dw", g_dot: { s: 1 }, g_dss: { b1: 1, b2: 0 } },
    sbdsw: { g_c: "dw", g_dot: { s: 0 }, g_dss: { b1: 1, b2: 0 } },
    sdsw: { g_c: "dw", g_dot: { s: 1 }, g_dss: { b1: 1 / 12, b2: 0 } },
    sdbdsw: { g_c: "dw", g_dot: { s: 0 }, g_dss: { b1: 1 / 12, b2: 0 } },
    bcj: { g_c: "bcj" },
    cj: { g_c: "cj" },
    bcsj: { g_c: "bcsj" },
    csj: { g_c: "csj" },
  }),
);

/** What the feet styles of older stored bands ("f_s") have become. */
export const legacyFeetStyles: ReadonlyMap<string, string> = new Map(
  Object.entries({
    dt: "dt",
    dtw: "dtw",
    dtj: "dtj",
    dtsj: "dtsj",
    qr: "cr",
    qj: "cj",
    qsj: "csj",
  }),
);

/** The brushiness that the old strummed-boom choice stands for. */
export const legacyBrushiness: ReadonlyMap<unknown, { v: number }> = new Map([
  ["n", { v: 0.5 }],
  ["s", { v: 0.643 }],
  ["m", { v: 0.786 }],
  ["a", { v: 0.857 }],
]);
