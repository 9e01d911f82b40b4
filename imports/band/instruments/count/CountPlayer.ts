/*
 * Plays the count-in before the music and tells how long it is and which number to show. update
 * must run first: it asks CountSequencer for the ticks and keeps them in a module variable that
 * the other methods read. For each tick the caller then gives an index and a time, and the tick's
 * strum, voice and click are sent to the audio engine.
 */
import type { TimeSignature } from "../../../../types/TimeSignature";
import { AudioManager } from "../../../audio/engine/AudioManager";
import { bpmToTpm } from "../../../music/tempo";
import { Crnt } from "../../../playback/Crnt";
import { executePlayerInstructions } from "../../../playback/executePlayerInstructions";
import { UserPreferences } from "../../../user/UserPreferences";
import type { ClickTrack } from "../../ClickTrack";
import { CountSequencer } from "./CountSequencer";
import type { CountInstruction } from "./CountSequencer";

/** Strums and voice have their attack this far into the recording. */
const leadIn = 0.05;
const slowBelowTpm = 160;

interface CountedSong {
  timeSignature(): TimeSignature;
  readonly band: { clickTrack: ClickTrack };
}

/**
 * Shared by all methods and replaced as a whole by update; empty until then, and when the count-in
 * is turned off, so beatCount gives 0.
 */
let instructions: CountInstruction[] = [];

/** Plays the count-in of the coming playback, a tick at a time. */
export const CountPlayer = {
  update(song: CountedSong): void {
    instructions = UserPreferences.get("countInEnabled")
      ? CountSequencer.getInstructions({
          timeSignature: song.timeSignature(),
          clickTrack: song.band.clickTrack,
        })
      : [];
  },

  beatCount: (): number => instructions.length,

  labelForBeat: (index: number): string | undefined => instructions[index]?.label?.toString(),

  playCountAtIndex({
    countIndex,
    deadline,
    beatDuration,
  }: {
    countIndex: number;
    deadline: number;
    beatDuration: number;
  }): void {
    // An index outside the count falls back to an empty tick, which plays nothing. The call goes
    // through `this`, so the method must be called on CountPlayer.
    this.playFromInstruction(instructions[countIndex] ?? {}, deadline, beatDuration);
  },

  playFromInstruction(instruction: CountInstruction, time: number, beatDuration: number): void {
    // Starts the recording early so that its attack lands on the beat: for time 10 it starts at
    // 9.95. The click instructions below get the unshifted time.
    const play = (id: string, volume: number) =>
      AudioManager.playSample({ id, channel: "count", atTime: time - leadIn, volume });
    if (instruction.guitar === "muted-boom") play("count-boom", 1);
    if (instruction.guitar === "muted-chuck") play("count-chuck", 0.7);
    if (instruction.voice) play(instruction.voice + (loadedTpm() < slowBelowTpm ? "-slow" : ""), 1);
    if (instruction.playerInstructions)
      executePlayerInstructions(instruction.playerInstructions, time, beatDuration);
  },
};

/** The tempo that the spoken numbers must fit. */
function loadedTpm(): number {
  // A loaded song comes first, then a medley, whose meter is taken from its first song. With
  // neither, 99 lies below the slow limit and so selects the slow voice.
  const song = Crnt.song();
  if (song) return song.tpm();
  const medley = Crnt.medley();
  if (!medley) return 99;
  const timeSignature = medley.songs()[0]?.timeSignature() ?? "4/4";
  return bpmToTpm({ bpm: medley.bpm(), timeSignature, ignoreUserPreferences: true });
}
