/*
 * Draws a tile's trend as a small line with a spoken summary, or nothing when its points would
 * make no telling line. The chart's code loads on demand, behind a skeleton.
 */
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import { Skeleton } from '../../../kit/controls/skeleton'
import { useTrendPlot } from '../../charts/trends/use-trend-plot'
import type { BoundTileTrend } from '../../contract/bound-answer'
import { a2uiTileTrendSpan } from '../../series/trends/tile-trend-span'
import { a2uiTileTrendSummary } from './tile-trend-summary'

const Sparkline = lazyComponent(async () => (await import('../../charts/trends/area-chart')).Sparkline)

/** The small line under a figure. */
export function A2uiMetricSparkline({ trend: { series, grain } }: { readonly trend: BoundTileTrend }) {
  const { shown, plotted } = useTrendPlot(series)
  const [first] = shown
  const last = shown.at(-1)
  // A line needs two points and a value other than zero: [0, 0, 5] is drawn, [5] and [0, 0, 0] are
  // not.
  if (!first || !last || shown.length < 2 || shown.every(({ value }) => value === 0)) return null
  // The number of points stands in when the labels and grain give no span.
  const span = a2uiTileTrendSpan(first.label, last.label, grain) ?? shown.length
  return (
    <div className="px-4 pb-4">
      <p className="sr-only">{a2uiTileTrendSummary(span, grain, first.label, last.label)}</p>
      <Sparkline series={plotted} fallback={<Skeleton decorative className="h-10" />} />
    </div>
  )
}
