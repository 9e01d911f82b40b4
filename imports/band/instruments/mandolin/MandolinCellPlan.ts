/** Accents around a cell's chop: strengths from 0 to 1. */
export interface MandolinCellPlan {
  downstroke?: number;
  upstrokeFill?: number;
  secondUpstroke?: number;
}
