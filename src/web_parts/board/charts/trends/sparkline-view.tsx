/*
 * Shows one figure with its label above a small trend plot. The comparison is dropped first, and
 * everything after that reads the reduced series, so the figure, the notes and the plot agree.
 * When every shown value is zero, a message takes the place of the plot.
 */
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import { Skeleton } from '../../../kit/controls/skeleton'
import type { TrendSeries } from '../../series/trends/trend-series'
import {
  formatTrendValue,
  summarizeTrend,
  trendEmptyStateMessage,
  withoutComparison,
} from '../../series/trends/trend-text'
import { withoutFixedWeeksNote } from '../../series/weeks/whole-weeks'
import { CardTitle } from '../card/card-title'
import { ChartFootnotes } from '../card/chart-footnotes'
import { KpiFigure } from '../kpi-figure'
import { trendPeriodLine } from './trend-notes'
import { useTrendPlot } from './use-trend-plot'

/**
 * The dynamic import loads the chart code separately; the skeleton below fills its place until
 * then.
 */
const Sparkline = lazyComponent(async () => (await import('./area-chart')).Sparkline)

interface SparklineViewProps {
  readonly title: string
  readonly series: TrendSeries
}

/** A large figure over a small trend, without a frame. */
export function SparklineView({ title, series: whole }: SparklineViewProps) {
  // The name `series` is given to the reduced one, so later lines cannot pick up the comparison by
  // accident.
  const series = withoutComparison(whole)
  const plot = useTrendPlot(series)
  const { headline, label } = summarizeTrend(series, plot.shown)
  // An all-zero trend gets a formatted zero in the unit of the series, whatever the summary would
  // put in its headline.
  const figure = plot.allZero ? formatTrendValue(0, series) : headline
  const period = trendPeriodLine(series, plot)
  // The period line comes before the notes of the series, and is left out when there is none.
  return (
    <ChartFootnotes lines={[...(period ? [period] : []), ...withoutFixedWeeksNote(series.notes ?? [])]}>
      <div className="min-w-0">
        <CardTitle>{title}</CardTitle>
        <KpiFigure text={figure}>{figure}</KpiFigure>
        <p className="mb-2 text-muted type-caption">{label}</p>
        {plot.allZero ? (
          <p className="text-muted">{trendEmptyStateMessage(series)}</p>
        ) : (
          <Sparkline series={plot.plotted} fallback={<Skeleton className="h-10" />} />
        )}
      </div>
    </ChartFootnotes>
  )
}
