import { bounded } from "../../../lib/numbers";
import { oneOf } from "./readStored";

/** Roots only, alternating with fifths, or walking. */
export type NotesMode = "r" | "a" | "w";

export const notesMode = oneOf("r", "a", "w");

/** Which notes carry the harmony below, and how often one leads to the next chord. */
export abstract class NotesModeSetting {
  readonly leadingNoteFrequency: number;

  constructor(
    readonly mode: NotesMode,
    leadingNoteFrequency: number,
  ) {
    this.leadingNoteFrequency = bounded(leadingNoteFrequency, 0, 1);
  }

  get rootOnly(): boolean {
    return this.mode === "r";
  }

  get walking(): boolean {
    return this.mode === "w";
  }

  get altBass(): boolean {
    return this.mode !== "r";
  }

  withRootOnly = () => this.with({ m: "r" });
  withAlternatingBass = () => this.with({ m: "a" });
  withWalkingBass = () => this.with({ m: "w" });
  withLeadingNoteFrequency = (l: number) => this.with({ l });

  protected abstract with(change: object): this;
}
