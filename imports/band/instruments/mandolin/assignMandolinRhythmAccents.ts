/*
 * Decides which cells get accents and how strong they are, and writes the strengths into the
 * cells' mandolin plans, which standardChopMeasure reads later. The settings give six powers: four
 * are shares or chances, two are strengths. Up-strokes are placed first, at the ends of bars, then
 * downstrokes at bar starts and chord changes, then second downstrokes after some of those. The
 * order matters, because the downstroke passes overwrite what the up-stroke pass left in the same
 * plan.
 */
import type { LinearizedCell } from "../../../chart/LinearizedCell";
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { shuffleArray } from "../../../lib/lists";
import { bounded } from "../../../lib/numbers";
import { random } from "../../../lib/random";
import { cellPlan } from "../beatPlans";
import type { MandolinCellPlan } from "./MandolinCellPlan";
import type { MandolinSettings } from "./mandolinSettingDefinitions";
import { standardChopPatternLandscape } from "./standardChopPatternLandscape";

type Test = (cell: LinearizedCell) => unknown;

const plan = (cell: LinearizedCell) => cellPlan<MandolinCellPlan>(cell, "mandolin");
const changesChord = (cell: LinearizedCell | undefined) => !!cell?.beats[0]?.chordChanged;
const opensSection = ({ layout }: LinearizedCell) => layout.cellIndex === 0;

/** Places the accents between the chops: where a line ends or a chord changes they are likeliest. */
export function assignMandolinRhythmAccents({
  measures,
  settings,
}: {
  measures: readonly LinearizedMeasure[];
  settings: MandolinSettings;
}): void {
  const [isolatedDowns, doubleDowns, ups, doubleUps, downPower, upPower] =
    settings.chopAccents.powersForLandscape(standardChopPatternLandscape) as [
      number,
      number,
      number,
      number,
      number,
      number,
    ];
  const cells = measures.flatMap((measure) => measure.cells);

  // When cells that end a bar follow one another, as with bars of one cell, only the last of the
  // run qualifies.
  const closing = cells.filter(({ layout, next }) => layout.barEnd && !next?.layout.barEnd);
  const upCells = choose(
    closing,
    ups,
    ({ layout }) => layout.lineEnd,
    ({ next }) => changesChord(next),
  );
  for (const cell of upCells) {
    const accents = plan(cell);
    accents.upstrokeFill = upPower;
    if (random() < doubleUps) accents.secondUpstroke = upPower;
    if (random() < doubleUps && cell.prev) {
      // One draw scales both strokes, so the pair stays balanced: with powers 0.8 down and 0.6 up,
      // a share of 0.5 gives 0.4 and 0.3.
      const share = random();
      accents.downstroke = downPower * share;
      plan(cell.prev).secondUpstroke = upPower * share;
    }
    // Comes after the scaled value above, so that a chord change gets its full strength.
    if (changesChord(cell)) accents.downstroke = downPower;
    if (cell.next) plan(cell.next).downstroke ??= downPower;
  }

  const opening = cells.filter((cell) => changesChord(cell) || cell.layout.barStart);
  const downCells = choose(
    opening,
    isolatedDowns,
    opensSection,
    changesChord,
    ({ layout }) => layout.lineStart,
    ({ layout }) => layout.barStart,
  );
  const accent = (cell: LinearizedCell, least: number) => {
    // Chord changes and section openings get the whole power. Elsewhere it varies from the given
    // least share upward: with a power of 0.5 and a least of 0.8, from 0.4 to 0.5.
    const full = changesChord(cell) || opensSection(cell);
    plan(cell).downstroke = downPower * (full ? 1 : least + (1 - least) * random());
  };
  for (const cell of downCells) accent(cell, 0.8);

  // The next cell counts only as the later part of a bar; one that fills a bar alone is left out.
  const following = downCells.flatMap(({ next }) =>
    next?.layout.barEnd && !next.layout.barStart ? [next] : [],
  );
  for (const cell of choose(following, doubleDowns, changesChord)) accent(cell, 0.7);
}

/** A share of the cells: those that pass the earlier tests first, equals in random order. */
function choose(cells: readonly LinearizedCell[], share: number, ...preferences: Test[]): LinearizedCell[] {
  // The sort is stable, so cells that tie on every test keep the order of the shuffle.
  const sorted = shuffleArray(cells).sort((a, b) => {
    for (const test of preferences) {
      const difference = Number(!!test(b)) - Number(!!test(a));
      if (difference !== 0) return difference;
    }
    return 0;
  });
  // Rounds down: half of five cells is two, and a small share of a short list can be none.
  return sorted.slice(0, Math.floor(cells.length * bounded(share, 0, 1)));
}
