/** A beat of the chart as playback reaches it. All numbers count from 0. */
export interface ChartPosition {
  /** The song's place among the loaded songs: 0 unless a medley is loaded. */
  song: number;
  /** How many times the whole song has been played before. */
  round: number;
  section: number;
  /** How many times in a row the section has been played before. */
  rep: number;
  cell: number;
  beat: number;
}

/** Where to look in the chart; what is left out is 0, or stays as it was. */
export type ChartPlace = Pick<ChartPosition, "section" | "rep" | "cell"> & Partial<ChartPosition>;
