/*
 * Plays every core style of every instrument in every meter through a set of short charts, with
 * the other instruments switched off. Each sound must come from a known sample on the instrument's
 * own channel, at a sensible level and time, and nothing may be reported as an exception. Where
 * the fourth cell carries a rest, stop or diamond, the sounds that begin in it are checked as
 * well.
 */
import { afterEach, expect, test, vi } from "vitest";
import { Reports } from "../../platform/reports/Reports";
import { timeSignatures } from "../../types/TimeSignature";
import { hasSample } from "../audio/samples/sampleIds";
import { beatsPerCell } from "../chart/beatsPerCell";
import { playBand } from "../testing/playBand";
import { staticInstruments } from "./staticInstruments";

afterEach(() => void vi.restoreAllMocks());

/** In each the fourth cell is the one that matters. */
const situations = {
  plain: "G G D C G G",
  "half bar": "G G || D:half C:half || G G",
  "split cells": "G G || (C . D7) (G C .) || G G",
  rest: "G G D C:rest G G",
  stop: "G G D C:stop G G",
  diamond: "G G D C:diamond G G",
  "effects in split cells": "G G || (C D:stop .) (G:rest . C:diamond) || G G",
  "other chord types": "Gm7 C69 F#o Bb+ Eb^ G/B",
  "end of the song": "G C",
};

/**
 * Read from the instruments' own cores, so a style added there is tested without a change here.
 */
const styles = Object.values(staticInstruments()).flatMap(({ id, shortCode, cores }) =>
  [...cores.keys()].flatMap((style) => timeSignatures.map((meter) => ({ id, shortCode, style, meter }))),
);

test.each(styles)("$id $style in $meter", ({ id, shortCode, style, meter }) => {
  const complained = vi.spyOn(Reports, "exception");
  const settings = { g_e: false, b_e: false, m_e: false, f_e: false };
  const options = { data: { timeSignature: meter } };
  const play = (chart: string) =>
    playBand(chart, { ...settings, [`${shortCode}_e`]: true, [`${shortCode}_c`]: style }, options);
  for (const [name, chart] of Object.entries(situations)) {
    const sounds = play(chart);
    expect(complained.mock.calls, name).toEqual([]);
    expect(sounds.length, name).toBeGreaterThan(0);
    for (const { sample, channel, db = 0, at } of sounds) {
      expect([sample, hasSample(sample), channel], name).toEqual([sample, true, id]);
      expect(Math.abs(db), `${name}: ${sample}`).toBeLessThan(40);
      expect(at, `${name}: ${sample}`).toBeGreaterThan(-0.5);
    }
    // Feet keep tapping through all marks, and the half-time bass through all but rests.
    const marked = name === "rest" || ((name === "stop" || name === "diamond") && style !== "ht");
    // The three marks of the split-cell chart are not looked at here, because its name matches
    // none of those above.
    if (id === "feet" || !marked) continue;
    const start = 3 * beatsPerCell(meter);
    // Samples whose names end in L or contain "stop" do not count as beginnings, so they may fall
    // inside a marked cell. Times become relative to the start of the fourth cell.
    const begun = sounds.filter(({ sample }) => !/L$|stop/.test(sample)).map(({ at }) => at - start);
    // The margins let in the cell's own attack when it comes slightly early, and keep out what
    // leads early into the next cell. With two beats a cell, this looks at beats 5.9 to 7.4 of the
    // chart.
    const within = begun.filter((at) => at > -0.1 && at < beatsPerCell(meter) - 0.6);
    expect(Math.max(0, ...within), name).toBeLessThan(0.1);
    // A rest must leave the window empty; a stop or diamond needs at least one attack, which the
    // line before holds to the first tenth of a beat.
    expect(within.length > 0, name).toBe(name !== "rest");
  }
});
