import type { LinearizedCell } from "../../../../chart/LinearizedCell";
import { lerp } from "../../../../lib/numbers";
import { GuitarActions } from "../GuitarIntent";
import type { GuitarIntent } from "../GuitarIntent";

const power = 0.75;

/** Each chord of a split cell is strummed once, from the bass. */
export function splitCell({ beats }: LinearizedCell): (GuitarIntent | undefined)[] {
  return beats.flatMap(() => [
    GuitarActions.strumDown("bass", { spread: lerp(2.25, 3.75, power), db: lerp(-9, 3, power) }),
    undefined,
  ]);
}
