/*
 * Splits measures into runs in a single pass, comparing each measure with its immediate
 * predecessor and not with the run's first one; order is kept, and an empty list gives no runs.
 */
import type { LinearizedMeasure } from "../../chart/LinearizedMeasure";

/** A run of consecutive measures that one style plays. */
export interface MeasureChain {
  measures: LinearizedMeasure[];
}

export function formMeasureChains(
  measures: readonly LinearizedMeasure[],
  sameChain: (previous: LinearizedMeasure, measure: LinearizedMeasure) => boolean,
): MeasureChain[] {
  const chains: MeasureChain[] = [];
  let previous: LinearizedMeasure | undefined;
  for (const measure of measures) {
    if (previous && sameChain(previous, measure)) chains.at(-1)!.measures.push(measure);
    else chains.push({ measures: [measure] });
    previous = measure;
  }
  return chains;
}
