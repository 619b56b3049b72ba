/** The room around the capsule in the pill's window, which holds its shadow. */
export const PILL_INSET = 8
/** Until the page has measured its capsule. */
export const RESTING_PILL_WIDTH = 190
const PILL_WIDTH = { min: 96, max: 640 }

export function clampPillWidth(width: number): number {
  return Math.min(PILL_WIDTH.max, Math.max(PILL_WIDTH.min, Math.ceil(width)))
}
