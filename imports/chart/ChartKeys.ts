export interface ChartKeys {
  /** The key the chart is written in. */
  keyCharted: string;
  /** The key the band plays in. */
  keyHeard: string;
  /** The key of the chords on the screen: the heard key less the capo. */
  keyShown: string;
}
