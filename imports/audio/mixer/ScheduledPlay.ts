/** One sound of a performance, with all that happens to it. Times are seconds of the audio clock. */
export interface ScheduledPlay {
  sampleId: string;
  channel: string;
  /** When the file starts; the attack comes its lead-in later. */
  startTime: number;
  /** Linear. */
  volume: number;
  /** Where in the file the sound starts. */
  offset: number;
  playbackRate: number;
  fades: { at: number; to: number; duration: number }[];
  stop?: { at: number; fadeDuration: number };
}
