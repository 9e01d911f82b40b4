import type { LinearizedBeat } from "../../chart/LinearizedBeat";
import type { LinearizedCell } from "../../chart/LinearizedCell";

/** One instrument's scratch record of a beat, emptied before every regeneration. */
export interface BeatPlan<Intent = any, Voicing = any> {
  onbeatIntent?: Intent | null;
  /** Only in meters of quarters. */
  offbeatIntent?: Intent | null;
  /** The voicing chosen for the beat. */
  chord?: Voicing | null;
}

/** The beat's plan of an instrument, made when it isn't there. */
export function beatPlan<Plan extends BeatPlan>(beat: LinearizedBeat, instrument: string): Plan {
  return (beat.plans[instrument] ??= {}) as Plan;
}

/** The cell's plan of an instrument: marks that a style's preparation sets and its measures read. */
export function cellPlan<Plan extends object>(cell: LinearizedCell, instrument: string): Plan {
  return (cell.plans[instrument] ??= {}) as Plan;
}
