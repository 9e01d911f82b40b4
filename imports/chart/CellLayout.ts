/** Where a cell stands in the chart. Made afresh by every layout; a flag that doesn't hold is absent. */
export interface CellLayout {
  sectionIndex: number;
  cellIndex: number;
  /** Within the section. */
  barIndex: number;
  /** Within the bar. */
  barPos: number;
  barStart?: true;
  barEnd?: true;
  /** Within the section. */
  lineNumber: number;
  /** In cells from the start of the line. */
  column: number;
  lineStart?: true;
  lineEnd?: true;

  /** The chart display's own notes, gone with the next layout. */
  chartCell?: HTMLElement;
  addTransitionStarted?: boolean;
  removeTransitionStarted?: boolean;
}
