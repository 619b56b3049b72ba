/*
 * Shows the trend cards and the sparkline with fixed sample series, one specimen for each layout
 * or awkward shape of data. The series are built once at module level and reused across specimens,
 * so the same figures can be compared as bars, area and line. What differs between cards is the
 * variant, the layout and the comparison request passed beside the series.
 */
import { Specimen } from '../../../../renderer/shared/gallery/specimen'
import { CardSourceConnectorsProvider } from '../card/card-sources'
import { Widths } from '../gallery-widths'
import { sampleTrend, sampleValues } from './sample-trends'
import { SparklineView } from './sparkline-view'
import { TrendChartView } from './trend-chart-view'

const MONTH = sampleValues(28)
/**
 * Days 4, 6, 13 and 22 have no counterpart. Day 5 is thereby left alone between two gaps, where a
 * line has no neighbour to join it to.
 */
const MONTH_BEFORE = sampleValues(28, 3200).map((value, day) => (day % 9 === 4 || day === 6 ? null : value))
const WEEKS = sampleValues(12, 28_000)
/**
 * Has a gap at index 5 and nothing after index 9, so last year's line stops two weeks before this
 * year's, which runs to index 11.
 */
const YEAR_BEFORE = sampleValues(12, 21_000).map((value, week) => (week === 5 || week > 9 ? null : value))

const compared = sampleTrend({ values: MONTH, priors: MONTH_BEFORE })
const weekly = sampleTrend({ values: WEEKS, grain: 'week', inProgress: true })
const yearly = sampleTrend({ values: WEEKS, priors: YEAR_BEFORE, mode: 'prior_year', grain: 'week', inProgress: true })
/**
 * Crosses zero in both directions, so the zero line falls inside the plot and not at its foot.
 */
const net = sampleTrend({ values: [1200, 800, -300, -900, 150, 2400] }, { unit: 'net' })
/**
 * Small whole numbers, for which the value scale drops ticks that fall between two integers.
 */
const orders = sampleTrend({ values: [3, 0, 1, 2, 1] }, { isMoney: false, currency: null, unit: 'orders' })
/**
 * One value on each side: there is a comparison, but no second point to draw a line to.
 */
const single = sampleTrend({ values: [4200], priors: [3800] })
/**
 * Has neither a figure above zero nor priors. Shown with a comparison request, it also covers the
 * note that stands in for a missing comparison.
 */
const empty = sampleTrend({ values: [0, 0, 0] }, { isMoney: false, currency: null, unit: 'orders' })
const long = sampleTrend({ values: sampleValues(120), priors: sampleValues(120, 3000) })
/**
 * The const assertion keeps the mode and layout as literal types; widened to plain strings, they
 * wouldn't match a union of allowed words.
 */
const byLastYear = { mode: 'prior_year', off: false, layout: 'lines' } as const
const byPeriodBefore = { mode: 'previous_period', off: false } as const

export const TITLE = 'Trends'

export function Section() {
  return (
    <CardSourceConnectorsProvider connector="shopify">
      <Widths title="Bars, with a period before that has gaps">
        <TrendChartView title="Sales by day" series={compared} compare={byPeriodBefore} />
      </Widths>
      <Widths title="Area">
        <TrendChartView title="Sales by day" series={compared} variant="area" compare={byPeriodBefore} />
      </Widths>
      <Widths title="One thin line">
        <TrendChartView title="Sales by day" series={compared} layout="line" compare={byPeriodBefore} />
      </Widths>
      <Widths title="This year and last year">
        <TrendChartView title="Sales by week" series={yearly} compare={byLastYear} />
      </Widths>
      <Widths title="More points than fit">
        <TrendChartView title="Sales of the last 120 days" series={long} layout="line" />
      </Widths>
      <Specimen title="A week in progress, negative months, few orders, one point, only zeros, no comparison">
        <TrendChartView title="Sales by week" series={weekly} />
        <TrendChartView title="Sales by week" series={weekly} variant="area" />
        <TrendChartView title="Net" series={net} />
        <TrendChartView title="Net" series={net} variant="area" />
        <TrendChartView title="Net" series={net} layout="line" />
        <TrendChartView title="Orders" series={orders} layout="line" />
        <TrendChartView title="Sales" series={single} compare={byPeriodBefore} />
        <TrendChartView title="Sales" series={single} layout="line" compare={byPeriodBefore} />
        <TrendChartView title="Orders" series={empty} compare={byPeriodBefore} />
      </Specimen>
      <Specimen title="Sparkline">
        <div className="w-40">
          <SparklineView title="Sales" series={compared} />
        </div>
        <div className="w-40">
          <SparklineView title="Orders" series={empty} />
        </div>
      </Specimen>
    </CardSourceConnectorsProvider>
  )
}
