/*
 * Decides where the guitar leads from one chord into the next, and writes the result into the cell
 * and beat plans. Suitable changes are collected in random order with the runs and leading notes
 * that fit them, then served one after another until the quotas from the settings are used up. The
 * chords must already be voiced, because both passes read them from the beat plans. Placing
 * something also replaces voicings, so that strums sit over the new bass note.
 */
import type { LinearizedCell } from "../../../chart/LinearizedCell";
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { shuffleArray } from "../../../lib/lists";
import { random } from "../../../lib/random";
import { beatPlan, cellPlan } from "../beatPlans";
import type { InstrumentCore } from "../InstrumentCore";
import { GuitarBassRunLibrary } from "./GuitarBassRunLibrary";
import type { RunCandidate } from "./GuitarBassRunLibrary";
import type { GuitarChord } from "./GuitarChord";
import { applyBassNoteToGuitarChord, getPositionForNoteRelativeToRoot } from "./GuitarChordLibrary";
import type { GuitarBeatPlan, GuitarCellPlan } from "./GuitarPlans";
import type { GuitarSettings } from "./guitarSettingDefinitions";
import type { NeckPosition } from "./guitarStrings";

/** Shapes whose bass is the low string near the nut: a rising line would fall back to it. */
const lowBassShape = /^(D00|020|022|131|133|242|244)/;

interface Opening {
  cell: LinearizedCell;
  runs: RunCandidate[];
  leadingNotes: { interval: number }[];
}

/** Walks the bass into some of the chord changes, and points to others with a single note. */
export function assignGuitarBassRunsAndLeadingNotes({
  measures,
  settings,
  core,
}: {
  measures: readonly LinearizedMeasure[];
  settings: GuitarSettings;
  core: InstrumentCore;
}): void {
  const { bassRuns, openVoicings } = settings;
  // The setting counts only for a style that lists it, so a value left over from another style has
  // no effect.
  const runsWanted = core.otherSettingsKeys.includes("bassRuns") && bassRuns.eagerness > 0;
  const leadingNotesPerMeasure = leadingNoteFrequency(measures, settings, core);
  if (!runsWanted && leadingNotesPerMeasure === 0) return;

  // Shuffling spreads the quotas over the whole chart. In written order the first changes would
  // use them up.
  const openings: Opening[] = shuffleArray(
    measures.flatMap(({ cells }) => cells).filter(leadsToAnotherChord),
  ).flatMap((cell) => {
    const [fromChord, toChord] = chordsAround(cell);
    if (!fromChord || !toChord) return [];
    const { keyChord, timeSignature } = cell.measure;
    const change = { keyChord, fromChord, toChord, voicing: openVoicings, scale: bassRuns.majorFeel };
    // Undefined leaves a trait open and false rules it out, so a weight of 0 excludes that kind of
    // run. Quarter runs are also kept out of cells marked barStart.
    const runs = runsWanted
      ? GuitarBassRunLibrary.getRuns({
          ...change,
          timeSignature,
          filters: {
            quarters: bassRuns.quarterWeight > 0 && !cell.layout.barStart ? undefined : false,
            eighths: bassRuns.eighthWeight > 0 ? undefined : false,
            descending: bassRuns.useDescendingRuns ? undefined : false,
          },
        })
      : [];
    const leadingNotes = leadingNotesPerMeasure > 0 ? GuitarBassRunLibrary.getLeadingNotes(change) : [];
    return [{ cell, runs: runs.filter(isGoodEnough), leadingNotes: leadingNotes.filter(isGoodEnough) }];
  });

  // With 0.25 runs a measure, 16 measures get 4 runs; weights of 0.75 and 0.25 make that 3 in
  // quarters and 1 in eighths. Quotas may be fractions: placing goes on while the count is below
  // them, so 0.5 still allows one.
  const runQuota = bassRuns.runsPerMeasure * measures.length;
  const quarterQuota = runQuota * bassRuns.quarterWeight;
  const eighthQuota = runQuota * bassRuns.eighthWeight;
  const leadingNoteQuota = leadingNotesPerMeasure * measures.length;
  const placed = { quarters: 0, eighths: 0, leadingNotes: 0 };
  for (const { cell, runs, leadingNotes } of openings) {
    // Read again instead of kept from the first pass, so that a voicing replaced by an earlier
    // placement would be carried on.
    const [fromChord, toChord] = chordsAround(cell);
    if (!fromChord || !toChord) continue;
    if (placed.quarters + placed.eighths < runQuota && runs.length > 0) {
      // Prefers the kind that is still short of its share. If this change offers none of that
      // kind, any fitting run is taken, so a share can be exceeded but the total cannot. A run
      // with eighths counts as eighths even if it has quarters too.
      const due = runs.filter((run) =>
        run.eighths ? placed.eighths < eighthQuota : placed.quarters < quarterQuota,
      );
      const run = oneOf(due.length > 0 ? due : runs);
      placed[run.eighths ? "eighths" : "quarters"]++;
      placeRun(cell, run, fromChord, toChord, settings);
    } else if (placed.leadingNotes < leadingNoteQuota && leadingNotes.length > 0) {
      // Reached when no run fits or the runs are used up, so a change gets a run or a leading
      // note, never both.
      placed.leadingNotes++;
      placeLeadingNote(cell, oneOf(leadingNotes).interval, fromChord, toChord, settings);
    }
  }
}

function leadingNoteFrequency(
  measures: readonly LinearizedMeasure[],
  { bassNotes, syncopatedLeadingNotes, brushiness }: GuitarSettings,
  core: InstrumentCore,
): number {
  // Where every boom is strummed there is no single bass note to replace.
  if (core.linkedSettingsKeys.includes("brushiness") && brushiness.boomStrumProbability === 1) return 0;
  // Without an alternating bass there are leading notes only in 3/4, judged by the first measure.
  // After that, bassNotes takes precedence if the style lists both settings.
  if (!bassNotes.altBass && measures[0]?.timeSignature !== "3/4") return 0;
  if (core.otherSettingsKeys.includes("bassNotes")) return bassNotes.leadingNotesPerMeasure;
  return core.otherSettingsKeys.includes("syncopatedLeadingNotes")
    ? syncopatedLeadingNotes.leadingNotesPerMeasure
    : 0;
}

/** The last cell of a chord that has sounded for a while, with nothing special around the change. */
function leadsToAnotherChord(cell: LinearizedCell): boolean {
  const { prev, next } = cell;
  // The neighbours are needed for the checks below, so the first and last cells of the chart never
  // qualify.
  if (!prev || !next || !cell.repeated || cell.effect || next.effect) return false;
  if (prev.split || cell.split || next.split) return false;
  const [from, to] = [cell.chordHeard, next.chordHeard];
  return from.rootNote !== to.rootNote && !hasOtherBass(from) && !hasOtherBass(to);
}

function hasOtherBass({ bassNote, rootNote }: { bassNote?: string; rootNote: string }): boolean {
  return bassNote !== undefined && bassNote !== rootNote;
}

function chordsAround(cell: LinearizedCell): (GuitarChord | null | undefined)[] {
  // Callers must pass a cell that has a next one, which leadsToAnotherChord has ensured.
  return [cell, cell.next!].map(({ beats }) => beatPlan<GuitarBeatPlan>(beats[0]!, "guitar").chord);
}

function isGoodEnough(candidate: { keyWeighting: number; scaleWeighting: number }): boolean {
  // In raw weightings this asks for at least 2 of 5 for the hand (0.4) and 5 of 9 for the feel
  // (0.56); 1 and 4 fall short.
  return candidate.keyWeighting > 0.3 && candidate.scaleWeighting > 0.5;
}

function placeRun(
  cell: LinearizedCell,
  run: RunCandidate,
  fromChord: GuitarChord,
  toChord: GuitarChord,
  settings: GuitarSettings,
): void {
  const { intervals, quarters, eighths, descending } = run;
  cellPlan<GuitarCellPlan>(cell, "guitar").bassRun = { intervals, quarters, eighths, descending };
  cell.beats.forEach((beat, index) => {
    // Each beat owns two slots, so beat 1 reads slots 2 and 3. A beat with two notes keeps its
    // voicing, since no single bass note would suit it.
    const notes = intervals.slice(2 * index, 2 * index + 2).filter((note) => note !== undefined);
    // Strums that share their beat with one note of the run sit over it.
    if (notes.length === 1)
      beatPlan<GuitarBeatPlan>(beat, "guitar").chord = overBass(fromChord, cell, notes[0]!, settings);
  });
  // A falling line arrives low anyway, so only other runs need the next bass lifted.
  if (!descending) liftNextBass(cell, toChord);
}

function placeLeadingNote(
  cell: LinearizedCell,
  interval: number,
  fromChord: GuitarChord,
  toChord: GuitarChord,
  settings: GuitarSettings,
): void {
  cellPlan<GuitarCellPlan>(cell, "guitar").leadingNote = { interval };
  const chord = overBass(fromChord, cell, interval, settings);
  // The whole cell gets the new bass, so the strums after the leading note do not sound the old
  // one beneath it.
  for (const beat of cell.beats) beatPlan<GuitarBeatPlan>(beat, "guitar").chord = chord;
  // From 10 semitones up the note leads towards the octave, and a drop to the low string would
  // break the line.
  if (interval >= 10) liftNextBass(cell, toChord);
}

function overBass(
  chord: GuitarChord,
  { measure }: LinearizedCell,
  interval: number,
  { openVoicings }: GuitarSettings,
): GuitarChord {
  return applyBassNoteToGuitarChord(chord, openVoicings.intervalStringFretInKey(measure.key, interval));
}

/** The chord after a rising line takes its bass an octave higher, where it would else drop to the low string. */
function liftNextBass({ next }: LinearizedCell, toChord: GuitarChord): void {
  if (!lowBassShape.test(toChord.shapeStrings) || toChord.bassNotePosition.fret === undefined) return;
  // Only the first beat of the next cell is changed. Its later beats return to the ordinary bass.
  const higher: NeckPosition = getPositionForNoteRelativeToRoot({ guitarChord: toChord, stepsToWalk: 12 });
  beatPlan<GuitarBeatPlan>(next!.beats[0]!, "guitar").chord = applyBassNoteToGuitarChord(toChord, higher);
}

/**
 * The list must not be empty; callers check its length first.
 */
function oneOf<T>(items: readonly T[]): T {
  return items[Math.floor(random() * items.length)]!;
}
