/** What a play asks for. Times are seconds of the audio clock. */
export interface PlayRequest {
  volume?: number | string | null;
  delay?: number | null;
  offset?: number | null;
  pitchShift?: number | null;
  atTime?: number | null;
  playDuration?: number | null;
  fadeInDuration?: number | null;
  channel?: string | null;
}

const numbers = [
  "volume",
  "delay",
  "offset",
  "pitchShift",
  "atTime",
  "playDuration",
  "fadeInDuration",
] as const;

export class PlayProps {
  /** Linear. */
  volume = 1;
  delay = 0;
  /** Where in the file the sound starts. */
  offset = 0;
  /** Semitones. */
  pitchShift = 0;
  fadeInDuration = 0;
  /** Absent: now. */
  atTime?: number;
  /** Absent: to the end of the file. */
  playDuration?: number;
  channel?: string;

  constructor(values: PlayRequest = {}) {
    this.assign(values);
  }

  assign(values: PlayRequest): void {
    for (const name of numbers) if (values[name] != null) this[name] = Number(values[name]);
    if (values.channel != null) this.channel = values.channel;
  }

  static assign(base: PlayProps, extra: PlayRequest): PlayProps {
    const props = new PlayProps(base);
    props.assign(extra);
    return props;
  }
}
