/*
 * Defines the foot patterns: plain downbeats, a 4/4 pattern with offbeat toe taps, and one pattern
 * of three-beat groups shared by 6/8 and 9/8. A small factory wraps each pattern as an instrument
 * core whose processMeasure has the pattern write its taps directly onto the beats. Position in
 * the repetition and chance decide where the heavier sounds fall. The map at the end finds the
 * cores by id.
 */
import type { PlayerInstruction } from "../../../../types/PlayerInstruction";
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { random } from "../../../lib/random";
import type { InstrumentCore } from "../InstrumentCore";
import { offbeatPosition } from "../swingOptions";
import type { FeetSettings } from "./feetSettingDefinitions";
import { tap } from "./FootActions";

type FeetCore = InstrumentCore<FeetSettings, never>;

const bigStartProbability = 0.8;

/** The feet write their instructions straight onto the beats; there are no slots to lay out. */
function feetCore(
  core: Pick<FeetCore, "id" | "title" | "timeSignatures"> & {
    preset: string;
    timed?: boolean;
    play(measure: LinearizedMeasure, swing: number): void;
  },
): FeetCore {
  return {
    id: core.id,
    title: core.title,
    timeSignatures: core.timeSignatures,
    linkedSettingsKeys: [],
    otherSettingsKeys: core.timed ? ["timing"] : [],
    presets: [{ name: core.preset, settings: {} }],
    // The empty result goes with the direct writing: the taps are already on the beats when this
    // returns.
    processMeasure(measure, _settings, { swing }) {
      core.play(measure, swing);
      return [];
    },
    generateViz: () => [],
  };
}

/**
 * Replaces the feet of the beat instead of adding to them, so taps that share a beat must be
 * passed in one call. A beat that the measure doesn't have is skipped.
 */
function put(measure: LinearizedMeasure, beat: number, ...taps: PlayerInstruction[]): void {
  const target = measure.beats[beat];
  if (target) target.playerInstructions.feet = taps;
}

function beginsSection(measure: LinearizedMeasure): boolean {
  return measure.position.cells[0] === 0;
}

export const DownbeatFeetCore = feetCore({
  id: "dt",
  title: "Downbeat foot taps",
  timeSignatures: ["4/4"],
  preset: "Tap on the downbeats",
  timed: true,
  play(measure) {
    // A measure of only two beats gets just the first stomp.
    for (const beat of [0, 2]) if (measure.beats[beat]) put(measure, beat, tap("stomp", 9));
  },
});

export const CanadianReelFeetCore = feetCore({
  id: "cr",
  title: "One and-a two and-a...",
  timeSignatures: ["4/4"],
  preset: "One and-a two and-a...",
  timed: true,
  play(measure, swing) {
    const offbeat = offbeatPosition(swing);
    // A shorter measure plays only the first half of the pattern.
    const whole = measure.beats.length >= 4;
    // Checked before the start of a repetition, so a measure that is both first and last gets the
    // ending.
    if (measure.lastInRep) {
      // A name with a hyphen picks that very recording, whereas a plain one such as "flam" gets a
      // random take.
      put(measure, 0, tap("bigflam-02", 1));
      put(measure, 1, tap("bigflam-01", 3));
      if (!whole) return;
      put(measure, 2, tap("toeL", -3, offbeat));
      put(measure, 3, tap("flam", 0));
      return;
    }
    // The first measure of a repetition is always big; one that merely begins a section is big in
    // about 80% of cases.
    const big = measure.firstInRep || (beginsSection(measure) && random() < bigStartProbability);
    put(measure, 0, big ? tap("bigflam-01", 2) : tap("flam", 0));
    // Two taps on one beat: the right toe on it, the left at the swung offbeat.
    put(measure, 1, tap("toeR", 0), tap("toeL", 0, offbeat));
    if (!whole) return;
    put(measure, 2, tap("flam", -2));
    put(measure, 3, tap("toeR", 0), tap("toeL", -1, offbeat));
  },
});

/** Groups of three beats, as in all jigs. */
function playJig(measure: LinearizedMeasure): void {
  // A 6/8 measure has groups at beats 0 and 3, a 9/8 measure at 0, 3 and 6.
  for (let beat = 0; beat < measure.beats.length; beat += 3) {
    // Decided anew for each group, so at the start of a section one group can be big and the next
    // one not.
    const big = measure.firstInRep || (beginsSection(measure) && random() < bigStartProbability);
    // When big, the measure opens with a toe tap and its later groups with the big flam: in the
    // first 6/8 measure of a repetition, "toeR" on beat 0 and "bigflam-01" on beat 3.
    put(measure, beat, big ? tap(beat === 0 ? "toeR" : "bigflam-01", 2) : tap("flam", 0));
    put(measure, beat + 1, tap("toeL", 0));
    put(measure, beat + 2, tap("toeR", -1));
  }
}

export const CanadianJigFeetCore = feetCore({
  id: "cj",
  title: "Taps on every beat",
  timeSignatures: ["6/8"],
  preset: "Tap on every beat",
  play: playJig,
});

export const CanadianSlipJigFeetCore = feetCore({
  id: "csj",
  title: "Taps on every beat",
  timeSignatures: ["9/8"],
  preset: "Tap on every beat",
  play: playJig,
});

/**
 * Keyed by each core's own id, so ids must differ: a repeated one would replace the earlier core.
 */
export const feetCores: ReadonlyMap<string, FeetCore> = new Map(
  [DownbeatFeetCore, CanadianReelFeetCore, CanadianJigFeetCore, CanadianSlipJigFeetCore].map((core) => [
    core.id,
    core,
  ]),
);
