import { clamp } from '../clamp'

/** The room around the capsule in the pill's window, which holds its shadow. */
export const PILL_INSET = 8
/** Until the page has measured its capsule. */
export const RESTING_PILL_WIDTH = 190
const PILL_WIDTH = { min: 96, max: 640 }

export function clampPillWidth(width: number): number {
  return clamp(Math.ceil(width), PILL_WIDTH.min, PILL_WIDTH.max)
}
