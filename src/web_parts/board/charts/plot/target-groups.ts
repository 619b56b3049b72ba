/** The narrowest target, in px, that a finger or a pointer still finds. */
export const CHART_TARGET_MIN_WIDTH_COARSE = 24
/** Keeps a span that is a whole number from being rounded up. */
const TARGET_FLOOR_EPSILON = 1e-6

/** The rows that one target covers. Groups follow each other without gaps. */
export interface ChartTargetGroup {
  readonly start: number
  readonly span: number
}

/** One target for each row, or for several where rows stand too close. A width of 0 hasn't been measured. */
export function chartTargetGroups(count: number, plotWidth: number, edgeAligned = false): readonly ChartTargetGroup[] {
  if (count <= 0) return []
  if (edgeAligned && count >= 2 && plotWidth > 0) return edgeAlignedTargetGroups(count, plotWidth)
  const fitting = plotWidth > 0 ? Math.floor(plotWidth / CHART_TARGET_MIN_WIDTH_COARSE) : count
  const span = fitting >= count ? 1 : Math.ceil(count / Math.max(1, fitting))
  return groupsOf(
    Array.from({ length: Math.max(1, Math.floor(count / span)) }, () => span),
    count,
  )
}

/** For a plot whose first and last rows stand on its edges, where they have half a row's room. */
export function edgeAlignedTargetGroups(count: number, plotWidth: number): readonly ChartTargetGroup[] {
  const slots = (CHART_TARGET_MIN_WIDTH_COARSE * (count - 1)) / plotWidth
  const middleSpan = Math.max(1, Math.ceil(slots - TARGET_FLOOR_EPSILON))
  const endSpan = Math.max(1, Math.ceil(slots + 0.5 - TARGET_FLOOR_EPSILON))
  if (endSpan * 2 > count) return [{ start: 0, span: count }]
  const middles = Math.floor((count - endSpan * 2) / middleSpan)
  return groupsOf([endSpan, ...Array.from({ length: middles }, () => middleSpan), endSpan], count)
}

/** The last group takes the rows that are left over. */
function groupsOf(spans: readonly number[], count: number): readonly ChartTargetGroup[] {
  let start = 0
  return spans.map((span, index) => {
    const group = { start, span: index === spans.length - 1 ? count - start : span }
    start += span
    return group
  })
}

/** The share of the plot's width that a group gets. */
export function chartTargetGrowth({ start, span }: ChartTargetGroup, count: number, edgeAligned: boolean): number {
  if (!edgeAligned || count < 2) return span
  return span - (start === 0 ? 0.5 : 0) - (start + span === count ? 0.5 : 0)
}

export interface PointPlace {
  /** Parts of the plot's width and height, from 0 to 1. */
  readonly left: number
  readonly top: number
}

interface Size {
  readonly width: number
  readonly height: number
}

/** The point nearest to the pointer, if one is within reach. */
export function nearestPointWithinReach(
  places: readonly PointPlace[],
  pointer: { readonly x: number; readonly y: number },
  box: Size,
  reach: number,
): number | null {
  let nearest: number | null = null
  let least = reach
  for (const [index, { left, top }] of places.entries()) {
    const distance = Math.hypot(left * box.width - pointer.x, top * box.height - pointer.y)
    if (distance > least) continue
    nearest = index
    least = distance
  }
  return nearest
}
