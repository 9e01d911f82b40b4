/** One thing the audio engine does for a beat: start a sample, or silence what a channel is playing. */
export interface PlayerInstruction {
  type: "play" | "mute";
  channel: string;
  /** The sample to start; for a mute, only playbacks of exactly this sample are stopped. */
  sample?: string;
  /** Mutes spare a playback whose string pattern agrees with this one. */
  allowedStrings?: string;
  /** Level relative to the sample's natural one. */
  db?: number;
  /** Seconds after the beat; may be negative. */
  offset?: number;
  /** Beats after the beat; may be negative. */
  beatOffset?: number;
  /** Seconds that each stopped playback takes to fade out. */
  fadeDuration?: number;
  /** Left out when the band plays faster than about this. */
  omitAboveTpm?: number;
  /** The later the sample starts after the beat, the softer it is. */
  attentuateBasedOnBeatOffset?: boolean;
}
