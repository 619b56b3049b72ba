/*
 * Reads from a chart node which measure it splits, by what time step and along which dimension.
 */
import type { SplitSeriesDimension } from '../series/splits/split-measures'
import type { A2uiComponent } from './catalogue/component-schema'
import { A2UI_TIME_BUCKETS, type A2uiTimeBucket } from './catalogue/shared-properties'

export type A2uiSplit = {
  readonly measure: string
  readonly bucket: A2uiTimeBucket
  readonly seriesBy: SplitSeriesDimension
}

/** How a chart divides one measure into parts over time, or `null` when it doesn't. */
export function a2uiSplitOf(node: A2uiComponent): A2uiSplit | null {
  if (node.component === 'AreaChart') {
    return node.seriesBy ? { measure: node.metric, bucket: node.groupBy, seriesBy: node.seriesBy } : null
  }
  if (node.component !== 'StackedBarChart' || !node.seriesBy) return null
  // Only the first measure counts; an empty list leaves `measure` undefined and ends in `null`.
  const [measure] = node.measures
  // A `groupBy` that isn't a known time bucket gives undefined, so that chart counts as not split.
  const bucket = A2UI_TIME_BUCKETS.find((name) => name === node.groupBy)
  return measure && bucket ? { measure, bucket, seriesBy: node.seriesBy } : null
}
