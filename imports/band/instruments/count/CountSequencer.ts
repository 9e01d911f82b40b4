import type { PlayerInstruction } from "../../../../types/PlayerInstruction";
import type { TimeSignature } from "../../../../types/TimeSignature";
import { UserPreferences } from "../../../user/UserPreferences";
import { Crnt } from "../../../playback/Crnt";
import type { ClickTrack } from "../../ClickTrack";

/** One tick of the count-in; an empty one is silent. */
export interface CountInstruction {
  /** The number shown for this tick. */
  label?: number;
  /** The spoken sample. */
  voice?: string;
  /** A muted strum, on the beat or off it. */
  guitar?: "muted-boom" | "muted-chuck";
  playerInstructions?: PlayerInstruction[];
}

type Ticks = Pick<CountInstruction, "label" | "guitar">[];

const boom = (label?: number) => ({ label, guitar: "muted-boom" as const });
const chuck = (label?: number) => ({ label, guitar: "muted-chuck" as const });
const eighths = (labels: (number | undefined)[]) => labels.flatMap((label) => [boom(label), {}, chuck()]);

const counts: Record<TimeSignature, Ticks> = {
  "4/4": [1, 2, 3, 4].flatMap((label) => [boom(label), chuck()]),
  "3/4": [boom(1), chuck(2), chuck(3), boom(1), chuck(2), chuck(3)],
  "6/8": eighths([1, 2, 3, 4]),
  "9/8": eighths([1, 2, 3]),
};

/** The first half of a double count: the same strums, and only "one" and "two" spoken. */
const longCounts: Record<TimeSignature, Ticks> = {
  "4/4": [1, undefined, 2, undefined].flatMap((label) => [boom(label), chuck()]),
  "3/4": [boom(1), chuck(), chuck(), boom(2), chuck(), chuck()],
  "6/8": eighths([1, undefined, 2, undefined]),
  "9/8": counts["9/8"],
};

export const CountSequencer = {
  getInstructions({
    timeSignature = "4/4",
    clickTrack,
  }: {
    timeSignature?: TimeSignature;
    clickTrack: ClickTrack;
  }): CountInstruction[] {
    const speak = UserPreferences.get("countInSpeak");
    const strum = UserPreferences.get("countInDampenedStrum");
    // Somebody who edits wants to hear the change, not a long count.
    const double = UserPreferences.get("countInDouble") && !Crnt.song()?.editMode();
    const clicks = clickTrack.enabled()
      ? clickTrack.generateClickInstructionsToApplyToMeasure({
          songTimeSignature: timeSignature,
          measureTimeSignature: timeSignature,
        })
      : [];
    return [...(double ? longCounts[timeSignature] : []), ...counts[timeSignature]].map((tick, index) => {
      const instruction: CountInstruction = {};
      if (tick.label) instruction.label = tick.label;
      if (tick.label && speak) instruction.voice = `count-${tick.label}`;
      if (tick.guitar && strum) instruction.guitar = tick.guitar;
      const click = clicks.length > 0 ? clicks[index % clicks.length] : undefined;
      if (click) instruction.playerInstructions = click;
      return instruction;
    });
  },
};
