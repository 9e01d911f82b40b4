/*
 * Checks that band settings have an audible effect in the right direction. Each case names a
 * player, a style, one setting and a row of values, and the same chart is played once for each
 * value. A measure boils the sounds of each playing down to a number, and these numbers must rise
 * along the row. Measures are functions that wrap one another, so a case can ask for, say, the
 * count of picked notes off the beat.
 */
import { expect, test } from "vitest";
import type { TimeSignature } from "../../types/TimeSignature";
import { gainFromDb } from "../lib/numbers";
import { playBand } from "../testing/playBand";
import type { HeardSound } from "../testing/playBand";

/** What is heard of a passage, as one number. */
type Measure = (sounds: HeardSound[]) => number;

/**
 * Narrows the sounds by sample name before measuring, so that among(picked, count) counts picked
 * notes only.
 */
const among =
  (pattern: RegExp, measure: Measure): Measure =>
  (sounds) =>
    measure(sounds.filter(({ sample }) => pattern.test(sample)));
const count: Measure = (sounds) => sounds.length;
/**
 * Adds up gains, not decibels, with a missing db counting as 0 dB. More sounds raise the sum just
 * as louder ones do.
 */
const loudness: Measure = (sounds) => sounds.reduce((sum, { db = 0 }) => sum + gainFromDb(db), 0);
/**
 * Counts different samples, so it grows when a setting brings in new notes, even if the number of
 * sounds stays the same.
 */
const kinds: Measure = (sounds) => new Set(sounds.map(({ sample }) => sample)).size;
/**
 * Up to a tenth of a beat early counts as belonging to the coming beat: 3.95 gives -0.05 and not
 * 0.95, while 3.5 gives 0.5. Without the 0.1, playing ahead of the beat would look very late.
 */
const partOfBeat = ({ at }: HeardSound) => at - Math.floor(at + 0.1);
/**
 * An average, so the number of sounds doesn't matter. With no sounds it is 0 / 0, which is NaN and
 * fails the comparison at the end.
 */
const lateness: Measure = (sounds) =>
  sounds.reduce((sum, sound) => sum + partOfBeat(sound), 0) / sounds.length;
/** Nearer 0 than the middle between two beats. */
const onBeat =
  (measure: Measure, every = 1, first = 0): Measure =>
  (sounds) =>
    measure(
      sounds.filter((sound) => partOfBeat(sound) < 0.3 && Math.floor(sound.at + 0.1) % every === first),
    );
/**
 * The counterpart of onBeat with the same limit of 0.3, so a sound is in one or the other. A
 * straight eighth at 0.5 and a swung one at 0.67 are both off the beat.
 */
const offBeat =
  (measure: Measure): Measure =>
  (sounds) =>
    measure(sounds.filter((sound) => partOfBeat(sound) >= 0.3));
/**
 * Dividing cancels the overall level and leaves the balance: onBeat(loudness, 2, 1) over
 * onBeat(loudness, 2, 0) sets beats 1, 3, 5 against 0, 2, 4. If b measures 0, the result is
 * Infinity or NaN.
 */
const ratio =
  (a: Measure, b: Measure): Measure =>
  (sounds) =>
    a(sounds) / b(sounds);

/**
 * The ending of the sample name tells how a string is sounded; a strummed name may have carets
 * after its Z.
 */
const picked = /S$/;
const strummed = /Z\^*$/;

interface Case {
  /**
   * The key is the prefix of the player's settings: ["g", "bc"] becomes g_e: true and g_c: "bc".
   */
  style: [key: string, id: string];
  meter?: TimeSignature;
  setting: string;
  /** What is measured grows from value to value. */
  values: unknown[];
  measure: Measure;
}

/**
 * The values stand in the order of their effect, not of their size: in "guitar: feel" t falls from
 * 0.5 to 0, as that makes the off-beats louder. A case needs at least two values, or nothing is
 * compared.
 */
const cases: Record<string, Case> = {
  "guitar: eager bass runs": {
    style: ["g", "bc"],
    setting: "g_br",
    values: [{}, { e: 0.5 }, { e: 1 }],
    measure: among(picked, count),
  },
  "guitar: runs in eighths": {
    style: ["g", "bc"],
    setting: "g_br",
    values: [{ e: 1 }, { e: 1, qeb: 0.5 }, { e: 1, qeb: 1 }],
    measure: among(picked, offBeat(count)),
  },
  "guitar: descending runs": {
    style: ["g", "bc"],
    setting: "g_br",
    values: [{ e: 1 }, { e: 1, d: true }],
    measure: among(picked, kinds),
  },
  "guitar: bluesy runs": {
    style: ["g", "bc"],
    setting: "g_br",
    values: [
      { e: 1, jf: "sm" },
      { e: 1, jf: "b" },
    ],
    // B flat, and F.
    measure: among(/^g(\+1\+\+\+\+|\+\+3\+\+\+|6\+|1\+) S/, count),
  },
  "guitar: leading notes": {
    style: ["g", "bc"],
    setting: "g_bn",
    values: [{}, { l: 1 }],
    measure: among(picked, kinds),
  },
  "guitar: alternating bass": {
    style: ["g", "bc"],
    setting: "g_bn",
    values: [{ m: "r" }, { m: "a" }],
    measure: among(picked, kinds),
  },
  "guitar: syncopated leading notes": {
    style: ["g", "sb"],
    setting: "g_sln",
    values: [{}, { l: 0.5 }, { l: 1 }],
    measure: among(picked, kinds),
  },
  "guitar: chucks over booms": {
    style: ["g", "bc"],
    setting: "g_bcb",
    values: [{ v: -1 }, { v: 0 }, { v: 1 }],
    measure: ratio(onBeat(loudness, 2, 1), onBeat(loudness, 2, 0)),
  },
  "guitar: chucks over booms in a waltz": {
    style: ["g", "bcw"],
    meter: "3/4",
    setting: "g_bcwb",
    values: [{ v: -1 }, { v: 0 }, { v: 1 }],
    measure: ratio(onBeat(loudness, 3, 1), onBeat(loudness, 3, 0)),
  },
  "guitar: brushiness": {
    style: ["g", "bg"],
    setting: "g_bcbr",
    values: [{ v: 0.07 }, {}, { v: 0.93 }],
    measure: among(strummed, count),
  },
  "guitar: feel": {
    style: ["g", "bg"],
    setting: "g_ss",
    values: [
      { r: 1, t: 0.5 },
      { r: 1, t: 0 },
    ],
    measure: offBeat(loudness),
  },
  "guitar: on-beat strums": {
    style: ["g", "d"],
    setting: "g_dot",
    values: [{ s: 0 }, { s: 0.5 }, { s: 1 }],
    measure: onBeat(count),
  },
  "guitar: sustain on the beat": {
    style: ["g", "d"],
    setting: "g_dss",
    values: [{ b1: 0.2 }, { b1: 0.5 }, { b1: 0.8 }],
    measure: among(/L$/, lateness),
  },
  "guitar: backbeat": {
    style: ["g", "d"],
    setting: "g_db",
    values: [{ v: 0 }, { v: 0.5 }, { v: 0.9 }],
    measure: ratio(onBeat(loudness, 2, 1), onBeat(loudness, 2, 0)),
  },
  "guitar: fills": {
    style: ["g", "d"],
    setting: "g_df",
    values: [{}, { e: 0.5 }, { e: 1 }],
    measure: offBeat(count),
  },
  "guitar: from C shapes": {
    style: ["g", "bc"],
    setting: "g_ov",
    values: [{ mj: "gcd" }, { mj: "ea" }],
    // A capo on the third fret.
    measure: among(/3/, count),
  },
  "guitar: behind the beat": {
    style: ["g", "bc"],
    setting: "g_bt",
    values: [[-0.05, -0.05], [], [0.05, 0.05]],
    measure: onBeat(lateness),
  },
  "bass: root and fifth": {
    style: ["b", "b"],
    setting: "b_on",
    values: [{ m: "r" }, { m: "a" }],
    measure: kinds,
  },
  "bass: root octaves": {
    style: ["b", "b"],
    setting: "b_on",
    values: [{ m: "r" }, { m: "r", ro: "h" }],
    measure: among(/bass-[dg]\d/, count),
  },
  "bass: octaves": {
    style: ["b", "b"],
    setting: "b_on",
    values: [{ ao: "l" }, { ao: "m" }, { ao: "h" }],
    measure: among(/bass-[dg]\d/, count),
  },
  "bass: sustain": {
    style: ["b", "b"],
    setting: "b_os",
    values: [{ v: 0.1 }, { v: 0.3 }, { v: 0.4 }],
    measure: among(/stop/, lateness),
  },
  "bass: sustain in a waltz": {
    style: ["b", "bw"],
    meter: "3/4",
    setting: "b_osw",
    values: [{ v: 0.1 }, { v: 0.2 }, { v: 0.28 }],
    measure: among(/stop/, lateness),
  },
  "bass: behind the beat": {
    style: ["b", "b"],
    setting: "b_bt",
    values: [[-0.05], [], [0.05]],
    measure: among(/bass-[eadg]\d/, lateness),
  },
  "mandolin: loud chops": {
    style: ["m", "c"],
    setting: "m_cd",
    values: [
      { i: 0, s: 1 },
      { i: 1, s: 1 },
      { i: 2, s: 1 },
    ],
    measure: loudness,
  },
  "mandolin: voiced chops": {
    style: ["m", "c"],
    setting: "m_cd",
    values: [
      { i: 1, s: 0 },
      { i: 1, s: 1 },
      { i: 1, s: 2 },
    ],
    measure: among(/^m\+*[^F+]/, loudness),
  },
  "mandolin: accents": {
    style: ["m", "c"],
    setting: "m_ca",
    values: [
      { r: 1, t: 0.25 },
      { r: 0, t: 0 },
    ],
    measure: count,
  },
  "mandolin: sustain": {
    style: ["m", "d"],
    setting: "m_ds",
    values: [{ b1: 0 }, { b1: 1 }],
    measure: among(/^m\+*[^F+]/, count),
  },
  "mandolin: backbeat": {
    style: ["m", "d"],
    setting: "m_db",
    values: [{ v: 0 }, { v: 0.5 }, { v: 0.9 }],
    measure: ratio(onBeat(loudness, 2, 1), onBeat(loudness, 2, 0)),
  },
  "mandolin: behind the beat": {
    style: ["m", "c"],
    setting: "m_bt",
    values: [[-0.05, -0.05], [], [0.05, 0.05]],
    measure: onBeat(lateness),
  },
  "feet: behind the beat": {
    style: ["f", "dt"],
    setting: "f_bt",
    values: [[-0.05, -0.05], [], [0.05, 0.05]],
    measure: lateness,
  },
  swing: {
    style: ["g", "bg"],
    setting: "sw",
    values: ["1:1", "3:2", "2:1"],
    measure: offBeat(lateness),
  },
};

test.each(Object.entries(cases))(
  "%s",
  (_, { style: [player, id], meter = "4/4", setting, values, measure }) => {
    // Sixteen chords 8 times make 128 cells, enough for settings that work by chance to show in
    // the totals.
    const chart = "G G C C D D G G Em Em C C D D7 G G ".repeat(8);
    // All four players are switched off first and the tested one back on after that, so the
    // computed keys must stay last. Other instruments would blur the measure.
    const settings = {
      g_e: false,
      b_e: false,
      m_e: false,
      f_e: false,
      [`${player}_e`]: true,
      [`${player}_c`]: id,
    };
    // Only the tested setting changes between the playings. It is spread in after the base
    // settings and so would win over one of the same name.
    const measured = values.map((value) =>
      measure(
        playBand(chart, { ...settings, [setting]: value }, { data: { key: "G", timeSignature: meter } }),
      ),
    );
    // Each number must exceed the one before by more than 2 percent: after 100, 102 fails and 103
    // passes. After 0 anything positive will do, and after a negative number such as -0.05 the bar
    // is -0.051, so there the margin is no real demand. The joined numbers appear in the failure
    // message.
    for (let i = 1; i < measured.length; i++)
      expect(measured[i], measured.join(" ")).toBeGreaterThan(measured[i - 1]! * 1.02);
  },
);
