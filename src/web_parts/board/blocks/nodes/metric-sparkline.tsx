import type { BoundTileTrend } from '../../contract/bound-answer'

/** The small line under a figure. */
// Not built yet.
export function A2uiMetricSparkline(_props: { readonly trend: BoundTileTrend }) {
  return null
}
