import type { SongUserAttributes } from "../../types/SongUserAttributes";
import { Chord } from "../music/Chord";
import { AutoTool, wholeNumberOr1 } from "./AutoTool";
import type { ToolSong } from "./AutoTool";

/** All keys, natural ones, natural ones and one more, or a sequence of the user's own. */
export type ModulationKeys = "a" | "n" | "n+" | "c";

const keyChoices: readonly unknown[] = ["a", "n", "n+", "c"];

const repetitions = (value: unknown) => wholeNumberOr1(value, 1, 9);
const interval = (value: unknown) => wholeNumberOr1(value, -11, 11);
const keys = (value: unknown) => (keyChoices.includes(value) ? (value as ModulationKeys) : undefined);

/** Changes the key every few repetitions. */
export class AutoModulateSettings extends AutoTool {
  constructor(song: ToolSong) {
    super("am", song);
  }

  override init(record: SongUserAttributes): void {
    super.init(record);
    if (record.amKeys != null) this.settings.set("amKeys", keys(record.amKeys));
    if (record.amSeq != null) this.settings.set("amSeq", rootSequence(record.amSeq));
    if (typeof record.amInc === "number") this.settings.set("amInc", interval(record.amInc));
    if (typeof record.amReps === "number") this.settings.set("amReps", repetitions(record.amReps));
  }

  keys(): ModulationKeys {
    return (this.settings.get("amKeys") as ModulationKeys | undefined) ?? "a";
  }

  setKeys(value: unknown): void {
    this.setSetting("amKeys", keys(value));
  }

  /** Root notes separated by blanks. */
  seq(): string | undefined {
    return this.settings.get("amSeq") as string | undefined;
  }

  setSeq(value: unknown): void {
    this.setSetting("amSeq", rootSequence(value));
  }

  /** Semitones. */
  inc(): number {
    return this.number("amInc") ?? 1;
  }

  setInc(value: unknown): void {
    this.setSetting("amInc", interval(value));
  }

  reps(): number {
    return this.number("amReps") ?? 1;
  }

  setReps(value: unknown): void {
    this.setSetting("amReps", repetitions(value));
  }
}

/** The roots of all that can be read as a chord in what the user typed. */
function rootSequence(value: unknown): string {
  return String(value)
    .split(/[\s,]/)
    .flatMap((piece) => {
      const text = piece.charAt(0).toUpperCase() + piece.slice(1);
      return /^[A-G]/.test(text) ? [new Chord(text).rootNote] : [];
    })
    .join(" ");
}
