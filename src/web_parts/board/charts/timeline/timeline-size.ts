/** In px. Fingers need taller rows. */
export const TIMELINE_ROW_HEIGHT = 34
export const TIMELINE_ROW_HEIGHT_COARSE = 44
/** From the top of the axis to its first line of text, with that line. */
const TIMELINE_AXIS_HEIGHT = 22
export const TIMELINE_AXIS_LINE_HEIGHT = 14

/** With a second line where a new year begins. */
export function timelineAxisHeight(hasYears: boolean): number {
  return TIMELINE_AXIS_HEIGHT + (hasYears ? TIMELINE_AXIS_LINE_HEIGHT : 0)
}
