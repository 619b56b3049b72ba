/*
 * Feeds the line, stacked bar and scatter cards with sample data that is built once, when the
 * module loads. `Section` hands each result to its card, with the props that change how it is
 * drawn. The samples hold awkward cases on purpose: gaps, a negative value, zeros, long names and
 * two units in one chart.
 */
import { addDays } from '../../../../renderer/shared/dates/day-text'
import type { MeasureAxisSeries } from '../../series/categories/category-series'
import { stackedChartEmptyStateMessage } from '../../series/stacks/stacked-series'
import { sampleMeasures } from '../categories/sample-categories'
import { Widths } from '../gallery-widths'
import { ScatterCard } from '../scatter/scatter-chart'
import type { ScatterSeries } from '../scatter/scatter-series'
import { StackedBarCard } from '../stacks/stacked-bar-chart'
import { sampleValues } from '../trends/sample-trends'
import { LineCard } from './line-chart'

const days = Array.from({ length: 60 }, (_, index) => addDays('2026-02-01', index))
/**
 * Ten Mondays, from 2026-01-05 to 2026-03-09. The last one is also passed as the week in progress,
 * which has to equal a label to be marked.
 */
const weeks = Array.from({ length: 10 }, (_, index) => addDays('2026-01-05', 7 * index))
const recent = { axisCut: 'recent' } as const

/**
 * `Billed` has no value for days 21 to 26, which are 2026-02-22 to 2026-02-27, while `Planned`
 * runs on through the gap.
 */
const plain = sampleMeasures(
  days,
  {
    Planned: sampleValues(60),
    Billed: sampleValues(60, 2400).map((value, day) => (day > 20 && day < 27 ? null : value - 1500)),
  },
  recent,
)
const pair = twoKinds(weeks, sampleValues(10, 42_000), [2.1, 2.4, 1.9, 2.2, null, 2.6, 2.8, 2.4, 2.5, 2.7])
/**
 * Four lines are more than a plain chart holds, so these would be drawn as stores even without
 * `isSplit`. `Total` has to stay the last key, because `withTotal` goes by position.
 */
const stores = withTotal(
  sampleMeasures(days.slice(0, 28), {
    'Tidewell EU': sampleValues(28, 5200),
    'Tidewell UK': sampleValues(28, 3900),
    'Outlet with a rather long name': sampleValues(28, 900),
    Total: sampleValues(28, 10_000),
  }),
)
const channels = sampleMeasures(['Bergen', 'Sound insulation of the rehearsal rooms', 'Leeds', 'Lisbon', 'Ostrava'], {
  Search: [420, 310, 160, 20, 4],
  Ads: [120, 90.5, null, 44, 0.4],
  Mail: [60, -80, 12, 0, 0],
})
const shares = sampleMeasures(days.slice(0, 48), {
  Search: sampleValues(48, 400),
  Ads: sampleValues(48, 200),
  Mail: sampleValues(48, 90),
})
/**
 * The remainder makes the heights jump while 300 a step lifts them slowly: the first three are
 * 12,000, 18,600 and 15,300.
 */
const points: ScatterSeries = {
  kind: 'series',
  points: Array.from({ length: 24 }, (_, index) => ({
    label: `Hall ${index + 1}`,
    x: -3 + index * 1.7,
    y: 12_000 + 900 * ((index * 7) % 11) + 300 * index,
  })),
  x: { measure: 'Growth since last year', format: 'percent', currency: null },
  y: { measure: 'Fees', format: 'currency', currency: 'EUR' },
  incomplete: 2,
  missing: ['Fees'],
  omitted: 0,
}

export const TITLE = 'Lines, stacks and points'

export function Section() {
  return (
    <>
      <Widths title="Two measures of one kind, of two kinds, and one line for each store">
        <LineCard title="Fees by day" result={plain} measures={['Planned', 'Billed']} />
        <LineCard title="Sales and conversion" result={pair} measures={[]} inProgressWeek={weeks.at(-1) ?? null} />
        <LineCard title="Revenue by store" result={stores} measures={['revenue']} isSplit />
      </Widths>
      <Widths title="Stacks">
        <StackedBarCard title="Visits by city" result={channels} mode="stacked" emptyMessage={emptyStack} />
        <StackedBarCard title="Share of each channel" result={shares} mode="percent" emptyMessage={emptyStack} />
      </Widths>
      <Widths title="Points">
        <ScatterCard title="Fees and growth" result={points} />
      </Widths>
    </>
  )
}

function emptyStack(result: MeasureAxisSeries): string {
  return stackedChartEmptyStateMessage([], result)
}

/**
 * Both results are made from the same labels, so their slices line up by index. Sales come first
 * and therefore get the left scale. Everything but the series is taken from the money result.
 */
function twoKinds(
  labels: readonly string[],
  sales: readonly number[],
  rates: readonly (number | null)[],
): MeasureAxisSeries {
  const money = sampleMeasures(labels, { Sales: sales }, recent)
  const rate = sampleMeasures(labels, { 'Conversion rate': rates }, { format: 'percent' })
  return { ...money, series: [...money.series, ...rate.series] }
}

/** The last line combines the others. */
function withTotal(result: MeasureAxisSeries): MeasureAxisSeries {
  const last = result.series.length - 1
  return { ...result, series: result.series.map((line, index) => (index === last ? { ...line, role: 'total' } : line)) }
}
