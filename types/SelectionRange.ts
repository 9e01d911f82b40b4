/** Section index, cell index, and a beat of a split cell. */
export type SectionCellBeat = [section: number, cell: number, beat?: number];

/** Start and end as they were set: the end may lie before the start. */
export interface SelectionRange {
  start: SectionCellBeat;
  end: SectionCellBeat;
}
