/*
 * Puts click instructions on the beats of measures, as the user's preferences ask. The measure's
 * meter selects a table of patterns and the preference for the song's meter selects the pattern in
 * it; each position then becomes a click, with a second one between beats where the pattern wants
 * it. Numbered samples come from a counter shared by the module, so the order in which clicks are
 * made decides how they sound.
 */
import type { PlayerInstruction } from "../../types/PlayerInstruction";
import type { TimeSignature } from "../../types/TimeSignature";
import type { LinearizedMeasure } from "../chart/LinearizedMeasure";
import { UserPreferences } from "../user/UserPreferences";
import type { Band } from "./Band";
import { clickListLengths, clickPatterns, fallbackClickPositions } from "./clickPatterns";
import type { ClickPattern } from "./clickPatterns";
import { offbeatPosition } from "./instruments/swingOptions";
import type { SwingOption } from "./instruments/swingOptions";

const frequencyPreferences = {
  "4/4": "clickFreqStd",
  "3/4": "clickFreqWaltz",
  "6/8": "clickFreqJig",
  "9/8": "clickFreqSlipJig",
} as const;

const mechanicalTakes = 4;

/** Shared by all click tracks, so that the count-in goes on where the song's clicks stand. */
let mechanicalClicks = 0;

/** The metronome of a band. All its settings are the user's preferences. */
export class ClickTrack {
  constructor(readonly band: Band) {}

  enabled(): boolean {
    return (
      !!UserPreferences.get("clickFeaturePreview") &&
      !!UserPreferences.get("clickEnabled") &&
      !this.band.song.editMode()
    );
  }

  subdivisions(timeSignature: TimeSignature): string {
    // A string, because the pattern maps have string keys and a stored number would find nothing.
    return String(UserPreferences.get(frequencyPreferences[timeSignature]));
  }

  volume(): number {
    return UserPreferences.get("clickVolume") as number;
  }

  sound(): string {
    return UserPreferences.get("clickSound") as string;
  }

  mutingBand(): boolean {
    return UserPreferences.get("clickMuteBand") as boolean;
  }

  /** Registers on everything the clicks depend on. */
  depend(): void {
    this.enabled();
    for (const timeSignature of Object.keys(frequencyPreferences) as TimeSignature[])
      this.subdivisions(timeSignature);
    this.volume();
    this.sound();
    this.mutingBand();
  }

  addClickToMeasures(
    measures: readonly LinearizedMeasure[],
    { tpm, swing }: { tpm: number; swing: SwingOption },
  ): void {
    // Nothing needs removing here: Band.generatePlans has just emptied the beats' instructions.
    if (!this.enabled()) return;
    // Starting over makes repeated runs over the same chart choose the same samples.
    mechanicalClicks = 0;
    const songTimeSignature = this.band.timeSignature();
    const swingAmount = swing.formula(tpm);
    for (const measure of measures) {
      const lists = this.generateClickInstructionsToApplyToMeasure({
        songTimeSignature,
        measureTimeSignature: measure.timeSignature,
        swing: swingAmount,
      });
      lists.forEach((list, index) => {
        const beat = measure.beats[index];
        // A shortened measure has fewer beats than lists, and the surplus is dropped. A beat
        // without a click gets an empty list.
        if (beat) beat.playerInstructions.click = list ?? [];
      });
    }
  }

  /** One list for each beat of a measure; none where no click falls. */
  generateClickInstructionsToApplyToMeasure({
    songTimeSignature,
    measureTimeSignature,
    swing = this.band.swing().formula(this.band.song.tpm()),
  }: {
    songTimeSignature: TimeSignature;
    measureTimeSignature: TimeSignature;
    swing?: number;
  }): (PlayerInstruction[] | undefined)[] {
    const sound = this.sound();
    // A 4/4 song set to "2" has no such entry for a 3/4 measure, so that measure takes the
    // fallback positions 0, 2 and 4.
    const { positions, offbeat }: ClickPattern = clickPatterns[measureTimeSignature].get(
      this.subdivisions(songTimeSignature),
    ) ?? { positions: fallbackClickPositions[measureTimeSignature] };
    // Filled explicitly because forEach skips the holes of a new array, and beats without a click
    // would then get no list.
    const lists = new Array<PlayerInstruction[] | undefined>(clickListLengths[measureTimeSignature]).fill(
      undefined,
    );
    for (const position of positions) {
      // A 3/4 list covers six beats, so both 0 and 3 begin a bar.
      const firstBeat = measureTimeSignature === "3/4" ? position % 3 === 0 : position === 0;
      const list = [click(clickSample(sound, firstBeat), 8)];
      // The beat's own click is made first, so numbered samples follow the order of sounding.
      if (offbeat)
        list.push(click(clickSample(sound, false), 6, offbeat === "swung" ? offbeatPosition(swing) : 0.5));
      lists[position] = list;
    }
    return lists;
  }
}

function click(sample: string, db: number, beatOffset?: number): PlayerInstruction {
  const instruction: PlayerInstruction = { type: "play", channel: "click", sample, db };
  if (beatOffset !== undefined) instruction.beatOffset = beatOffset;
  return instruction;
}

function clickSample(sound: string, firstBeat: boolean): string {
  // The counter runs 0, 1, 2, 3, 4 and gives the samples 1, 2, 3, 4, 1.
  if (sound === "mechanical") return "mechanical" + ((mechanicalClicks++ % mechanicalTakes) + 1);
  const lowAndHigh = sound === "quartz" || sound === "boop";
  // "quartz" on a first beat gives "quartzD", on others "quartzU"; "block" gives "blockU"
  // throughout.
  return sound + (lowAndHigh && firstBeat ? "D" : "U");
}
