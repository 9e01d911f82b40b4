/*
 * Keeps the switch and repetition count for ending a song, with the count held between 1 and 99.
 * Loading writes straight to the settings, whereas a setter also emits the change for storage.
 */
import { nonreactive } from "../../platform/reactive";
import type { SongUserAttributes } from "../../types/SongUserAttributes";
import { AutoTool, wholeNumberOr1 } from "./AutoTool";
import type { ToolSong } from "./AutoTool";

const normalised = (value: unknown) => wholeNumberOr1(value, 1, 99);

/** Ends the song after a number of repetitions. */
export class AutoFinishSettings extends AutoTool {
  constructor(song: ToolSong) {
    super("af", song);
  }

  override init(record: SongUserAttributes & { autoFinishReps?: unknown }): void {
    const { autoFinishReps } = record;
    // An older attribute stood for both the switch and the number.
    const old = record.afReps == null && typeof autoFinishReps === "number" && autoFinishReps > 0;
    // A record with only autoFinishReps 4 is read as switched on with 4 repetitions.
    const current = old ? { ...record, afOn: true, afReps: autoFinishReps } : record;
    super.init(current);
    if (typeof current.afReps === "number") this.settings.set("afReps", normalised(current.afReps));
  }

  reps(): number {
    return this.number("afReps") ?? 1;
  }

  setReps(value: unknown): void {
    this.setSetting("afReps", normalised(value));
  }

  /**
   * Stepping down from 1 gives 0, which normalises back to 1.
   */
  adjustReps(step: number): void {
    this.setReps(nonreactive(() => this.reps()) + step);
  }
}
