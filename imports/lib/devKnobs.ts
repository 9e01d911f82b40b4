import Dexie from "dexie";
import type { Table } from "dexie";
import { nonreactive, ReactiveValue } from "../../platform/reactive";
import { Reports } from "../../platform/reports";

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

interface StoredKnob {
  id: string;
  value: number;
}

let table: Table<StoredKnob, string> | undefined;

function knobTable(): Table<StoredKnob, string> {
  if (table) return table;
  const database = new Dexie("DevKnobDatabase");
  database.version(1).stores({ devKnobs: "&id" });
  return (table = database.table("devKnobs"));
}

/** Starts at the default, and takes its stored value when that has been read. */
export function createDevKnob(
  id: string,
  defaultValue: number,
  min: number,
  max: number,
  step: number,
): DevKnob {
  const current = new ReactiveValue(defaultValue);
  let isTurned = false;
  const report = (error: unknown) => Reports.exception(error);
  knobTable()
    .get(id)
    .then((stored) => {
      // Whoever has turned it meanwhile knows better.
      if (!isTurned && typeof stored?.value === "number") current.set(stored.value);
    })
    .catch(report);
  const access = (value?: number) => {
    if (value !== undefined) {
      isTurned = true;
      current.set(value);
      knobTable().put({ id, value }).catch(report);
    }
    return current.get();
  };
  const knob = Object.assign(access, { id, min, max, step });
  allDevKnobs.set([...nonreactive(() => allDevKnobs.get()), knob]);
  return knob;
}
