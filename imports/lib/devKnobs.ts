import { ReactiveValue } from "../../platform/reactive";

/** A number that development code can turn while the application runs. */
export interface DevKnob {
  (value?: number): number;
  readonly id: string;
  readonly min: number;
  readonly max: number;
  readonly step: number;
}

/** Every knob there is; the band plans anew when one is added. Empty unless development code makes one. */
export const allDevKnobs = new ReactiveValue<readonly DevKnob[]>([]);
