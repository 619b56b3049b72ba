/*
 * Puts a trend into a card and decides which of four plots draws it. The hook works out which
 * points are shown and plotted, `plotKind` picks the plot from that and the props, and the text
 * below it follows the same choice, so a legend matches what is drawn. If the shown values are all
 * zero, a message replaces the plot and the summary. Footnotes are handed to a wrapper around the
 * card.
 */
import { type ReactNode, useContext } from 'react'
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import { Skeleton } from '../../../kit/controls/skeleton'
import { TrendCardControlsContext } from '../../blocks/trend-card-controls'
import type { TrendCompareRequest } from '../../series/trends/trend-compare-request'
import { TREND_COMPARISON_MODE_COPY } from '../../series/trends/trend-copy'
import type { TrendComparisonMode, TrendPoint, TrendSeries } from '../../series/trends/trend-series'
import { summarizeTrend, trendEmptyStateMessage } from '../../series/trends/trend-text'
import { ChartCaption } from '../card/card-notes'
import { CardTitle } from '../card/card-title'
import { ChartFootnotes } from '../card/chart-footnotes'
import { ChatCard } from '../card/chat-card'
import { trendComparisonNote, trendFootnotes } from './trend-notes'
import { TrendYearLinesLoading } from './trend-year-lines-frame'
import { type TrendPlot, useTrendPlot } from './use-trend-plot'

/**
 * Each plot sits behind its own dynamic import, so a card loads just the kind that it draws.
 */
const TrendChart = lazyComponent(async () => (await import('./trend-chart')).TrendChart)
const TrendAreaChart = lazyComponent(async () => (await import('./area-chart')).TrendAreaChart)
const TrendLineChart = lazyComponent(async () => (await import('./trend-line-chart')).TrendLineChart)
const TrendYearLinesChart = lazyComponent(async () => (await import('./trend-year-lines-chart')).TrendYearLinesChart)

/** The caption under a thin line with an earlier period beneath it. */
const TREND_LINE_COMPARISON_LEGEND: Readonly<Record<TrendComparisonMode, string>> = {
  previous_period: 'The fainter line is the period before.',
  prior_year: 'The fainter line is last year.',
}

/**
 * "year-lines" cannot be asked for through `variant`. It follows from the comparison request and
 * the data together.
 */
type PlotKind = 'bars' | 'area' | 'line' | 'year-lines'

export type TrendChartViewProps = {
  readonly title: string
  readonly series: TrendSeries
  readonly variant?: 'bars' | 'area'
  readonly compare?: TrendCompareRequest | null | undefined
  /** "line" asks for one thin line in place of bars. */
  readonly layout?: 'line' | undefined
}

/** One measure over time, with its latest value or its total. */
export function TrendChartView({ title, series, variant = 'bars', compare, layout }: TrendChartViewProps) {
  // The plot data is derived once here and shared by the choice of plot, the captions and the
  // footnotes.
  const plot = useTrendPlot(series)
  const note = trendComparisonNote(compare, series)
  const kind = plotKind(plot, variant, compare, layout)
  // The year lines get no caption here. This check also narrows `kind` to the three variants that
  // have a legend. The mode comes from the comparison in the data first, then from the request,
  // and the last fallback only keeps the lookup of texts valid. With all zeros nothing is drawn,
  // so `isDrawn` is false and the note is shown instead of a legend.
  const comparisonLines = kind !== 'year-lines' && (
    <TrendComparisonLines
      variant={kind}
      mode={plot.comparison?.mode ?? compare?.mode ?? 'previous_period'}
      isDrawn={plot.priorShown !== null && !plot.allZero}
      note={note}
    />
  )
  // The plot receives `plot.plotted`, but the summary receives the whole series along with the
  // shown points. The empty body gets a footer only if there is a note, since a legend would
  // describe a line that is not there.
  return (
    <ChartFootnotes lines={trendFootnotes(series, plot)}>
      <ChatCard>
        <div className="p-4">
          {plot.allZero ? (
            <TrendEmptyBody title={title} series={series} footer={note && comparisonLines} />
          ) : (
            <>
              <CardTitle>{title}</CardTitle>
              <TrendCardControls />
              <ChosenPlot kind={kind} series={plot.plotted} />
              <TrendSummaryLines series={series} shown={plot.shown} />
              {comparisonLines}
            </>
          )}
        </div>
      </ChatCard>
    </ChartFootnotes>
  )
}

/**
 * The order of the checks is the order of precedence: area, then year lines, then a thin line,
 * then bars.
 */
function plotKind(
  { comparison, priorShown }: TrendPlot,
  variant: 'bars' | 'area',
  compare: TrendCompareRequest | null | undefined,
  layout: 'line' | undefined,
): PlotKind {
  // An area ignores both the comparison layout and `layout`.
  if (variant === 'area') return 'area'
  // At least one earlier value must be a number. Priors of null, null and null count as no last
  // year, so a request for lines falls back to the thin line or the bars. A missing `priorShown`
  // has the same effect.
  const hasLastYear = comparison?.mode === 'prior_year' && priorShown?.some(({ value }) => value !== null)
  if (compare?.layout === 'lines' && hasLastYear) return 'year-lines'
  return layout === 'line' ? 'line' : 'bars'
}

/**
 * The skeletons have different heights, chosen per kind, to limit how far the card moves when the
 * plot arrives. Bars are the remaining case, so a new kind needs its own check above the last
 * return.
 */
function ChosenPlot({ kind, series }: { readonly kind: PlotKind; readonly series: TrendSeries }) {
  if (kind === 'area') return <TrendAreaChart series={series} fallback={<Skeleton className="h-30" />} />
  if (kind === 'line') return <TrendLineChart series={series} fallback={<Skeleton className="h-45" />} />
  if (kind === 'year-lines') return <TrendYearLinesChart series={series} fallback={<TrendYearLinesLoading />} />
  return <TrendChart series={series} fallback={<Skeleton className="h-30" />} />
}

/** The choice between measures that a switch around the card offers. */
function TrendCardControls() {
  // Without controls from a provider nothing is rendered, not even the margin.
  const controls = useContext(TrendCardControlsContext)
  return controls && <div className="mb-3">{controls}</div>
}

interface TrendSummaryLinesProps {
  readonly series: TrendSeries
  readonly shown: readonly TrendPoint[]
}

function TrendSummaryLines({ series, shown }: TrendSummaryLinesProps) {
  // The summary works from the shown points, so the headline covers the same periods as the plot
  // above it.
  const { headline, label } = summarizeTrend(series, shown)
  return (
    <div className="mt-3">
      <p className="wrap-anywhere text-primary tabular-nums type-strong">{headline}</p>
      <p className="text-muted type-caption">{label}</p>
    </div>
  )
}

interface TrendComparisonLinesProps {
  readonly variant: 'bars' | 'area' | 'line'
  readonly mode: TrendComparisonMode
  readonly isDrawn: boolean
  readonly note: string | null
}

function TrendComparisonLines({ variant, mode, isDrawn, note }: TrendComparisonLinesProps) {
  const copy = TREND_COMPARISON_MODE_COPY[mode]
  const legends = { bars: copy.legendBars, area: copy.legendArea, line: TREND_LINE_COMPARISON_LEGEND[mode] }
  // A drawn comparison is explained by its legend. If it is not drawn, the note says what there is
  // to say, and a null note leaves out the caption altogether.
  const caption = isDrawn ? legends[variant] : note
  return caption && <ChartCaption>{caption}</ChartCaption>
}

interface TrendEmptyBodyProps {
  readonly title: string
  readonly series: TrendSeries
  readonly footer: ReactNode
}

/**
 * Keeps the title and the controls in place, so a reader can still switch to another measure when
 * this one is all zero.
 */
function TrendEmptyBody({ title, series, footer }: TrendEmptyBodyProps) {
  return (
    <>
      <CardTitle>{title}</CardTitle>
      <TrendCardControls />
      <p className="text-muted">{trendEmptyStateMessage(series)}</p>
      {footer}
    </>
  )
}
