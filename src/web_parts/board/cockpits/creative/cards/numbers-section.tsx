/*
 * Draws the numbers section of a client's board: a table that sets the chosen week against the one
 * before, and three charts over the last weeks. The closed cards take their figures from the
 * comparison rows, while the charts take theirs from the weekly series, so the two sources have to
 * agree for a card to match its chart. Each chart card turns series and weeks into chart data
 * through one shared builder, which cuts the range and finds the value before it. A missing row or
 * point becomes null on the way and is left to the text helpers.
 */
import { useId, useMemo } from 'react'
import { BoardBarChart, BoardLineChart } from '../../../charts/cockpits/board-charts'
import type { BoardChartData } from '../board-chart-data'
import type { ComparisonRow, ReadyClientBoard, SeriesPoint, Week } from '../records'
import {
  countText,
  formatRoas,
  isCostMetric,
  metricLabel,
  metricText,
  NO_VALUE,
  trendText,
  usd,
  weekRangeLabel,
  weekShortLabel,
} from '../value-texts'
import { ToneFlag, WowDelta } from './ad-marks'
import { AgencyTable, CELL_CLASS, NUMBER_CELL_CLASS, ROW_HEADER_CLASS } from './agency-table'
import { FoldCard } from './fold-card'

/** How many weeks the charts draw. */
const BOARD_RAIL_WEEKS = 8

type NumbersSectionProps = { readonly board: ReadyClientBoard; readonly defaultOpen?: boolean }

export function NumbersSection({ board, defaultOpen }: NumbersSectionProps) {
  const headingId = useId()
  const { weeks, selectedWeek, numbers } = board
  // The three chart cards take the same props, so they are gathered once and spread into each.
  const chart = { series: numbers.series, thisWeekVsLast: numbers.thisWeekVsLast, weeks, defaultOpen }
  return (
    <section aria-labelledby={headingId} className="grid min-w-0 gap-3 border-border border-t pt-6">
      <h2 id={headingId} className="type-title">
        The numbers
      </h2>
      <div className="grid min-w-0 items-start gap-3 @min-[62rem]:grid-cols-[5fr_4fr]">
        <WowCard rows={numbers.thisWeekVsLast} weeks={weeks} selectedWeek={selectedWeek} defaultOpen={defaultOpen} />
        <LaunchesChartCard {...chart} />
      </div>
      <div className="grid min-w-0 items-start gap-3 @2xl:grid-cols-2">
        <SpendRevenueChartCard {...chart} />
        <RoasChartCard {...chart} />
      </div>
    </section>
  )
}

type WowCardProps = {
  readonly rows: readonly ComparisonRow[]
  readonly weeks: readonly Week[]
  readonly selectedWeek: Week
  readonly defaultOpen?: boolean | undefined
}

function WowCard({ rows, weeks, selectedWeek, defaultOpen }: WowCardProps) {
  // Serves the tooltip of the "Last week" column alone; the figures of that column come ready in
  // the rows. Without an earlier week the header has no tooltip.
  const before = weekBefore(weeks, selectedWeek)
  const columns = [
    { label: 'Figure' },
    { label: 'Last week', numeric: true, title: before ? weekRangeLabel(before) : undefined },
    { label: 'This week', numeric: true, title: weekRangeLabel(selectedWeek) },
    { label: 'Change', numeric: true },
    { label: 'Trend' },
  ]
  return (
    <FoldCard title="This week vs last week" peek={<RoasPeek rows={rows} label="ROAS " />} defaultOpen={defaultOpen}>
      <AgencyTable columns={columns} minWidth={480}>
        {rows.map((row) => {
          // Computed once, as it both decides whether there is a flag and fills it. A row without
          // a trend shows `NO_VALUE`.
          const trend = trendText(row)
          return (
            <tr key={row.key} data-metric={row.key}>
              <th scope="row" className={ROW_HEADER_CLASS}>
                {metricLabel(row.key)}
              </th>
              <td className={NUMBER_CELL_CLASS}>{metricText(row.key, row.lastWeek)}</td>
              <td className={NUMBER_CELL_CLASS}>{metricText(row.key, row.thisWeek)}</td>
              <td className={NUMBER_CELL_CLASS}>
                <WowDelta pct={row.wowPct} cost={isCostMetric(row.key)} />
              </td>
              <td className={CELL_CLASS}>{trend ? <ToneFlag>{trend}</ToneFlag> : NO_VALUE}</td>
            </tr>
          )
        })}
      </AgencyTable>
    </FoldCard>
  )
}

/**
 * The closed view of two cards. The comparison card passes a label, since its title doesn't name
 * the figure; the ROAS card leaves it out. With no `roas` row both the figure and the change get
 * null.
 */
function RoasPeek({ rows, label = '' }: { readonly rows: readonly ComparisonRow[]; readonly label?: string }) {
  const roas = rows.find(({ key }) => key === 'roas')
  return (
    <>
      {label}
      <strong className="font-semibold">{formatRoas(roas?.thisWeek ?? null)}</strong>{' '}
      <WowDelta pct={roas?.wowPct ?? null} />
    </>
  )
}

/**
 * Finds the latest week that starts before the given one, in whatever order the weeks come. With
 * starts w1, w3, w2 and w3 given, the filter leaves w1 and w2, and the reduce settles on w2. It is
 * the nearest week in the list, so a gap in the weeks is skipped over. The starting null matters:
 * for the first week nothing is left, and `reduce` without a start value throws on an empty array.
 */
function weekBefore(weeks: readonly Week[], { start }: Week): Week | null {
  const earlier = weeks.filter((week) => week.start < start)
  return earlier.reduce<Week | null>((latest, week) => (latest && latest.start > week.start ? latest : week), null)
}

type ChartCardProps = {
  readonly series: readonly SeriesPoint[]
  readonly weeks: readonly Week[]
  readonly thisWeekVsLast: readonly ComparisonRow[]
  readonly defaultOpen?: boolean | undefined
}

function LaunchesChartCard({ series, weeks, thisWeekVsLast, defaultOpen }: ChartCardProps) {
  // The same data object is kept until the series or the weeks are replaced, so an unrelated
  // render doesn't hand the chart new data.
  const data = useMemo(() => launchesChartData(series, weeks), [series, weeks])
  // Finds a row by its key, since the rows may lack one; an absent row and a null figure end in
  // the same text.
  const valueOf = (key: string) => countText(thisWeekVsLast.find((row) => row.key === key)?.thisWeek ?? null)
  const peek = (
    <>
      <strong className="font-semibold">{valueOf('launched')}</strong> launched,{' '}
      <strong className="font-semibold">{valueOf('newWinners')}</strong> winners
    </>
  )
  return (
    <FoldCard title="Launches and new winners" peek={peek} defaultOpen={defaultOpen}>
      <BoardBarChart data={data} label="Launches and new winners by week" />
    </FoldCard>
  )
}

function SpendRevenueChartCard({ series, weeks, thisWeekVsLast, defaultOpen }: ChartCardProps) {
  const data = useMemo(() => spendRevenueChartData(series, weeks), [series, weeks])
  // The revenue of the chosen week, from the comparison row and not from the last point of the
  // series.
  const revenue = thisWeekVsLast.find(({ key }) => key === 'revenue')?.thisWeek ?? null
  const peek = (
    <>
      <strong className="font-semibold">{usd(revenue)}</strong> revenue
    </>
  )
  return (
    <FoldCard title="Spend and attributed revenue" peek={peek} defaultOpen={defaultOpen}>
      <BoardLineChart data={data} label="Attributed revenue and ad spend by week" />
    </FoldCard>
  )
}

function RoasChartCard({ series, weeks, thisWeekVsLast, defaultOpen }: ChartCardProps) {
  const data = useMemo(() => roasChartData(series, weeks), [series, weeks])
  return (
    <FoldCard title="ROAS by week" peek={<RoasPeek rows={thisWeekVsLast} />} defaultOpen={defaultOpen}>
      <BoardLineChart data={data} label="ROAS by week" />
    </FoldCard>
  )
}

/**
 * `start` is excluded because it is the text that names a point's week, not a figure that can be
 * drawn as a value.
 */
type Lines = readonly (readonly [name: string, key: Exclude<keyof SeriesPoint, 'start'>])[]

/**
 * The order of the pairs is the order of the chart's series, so index 0 is the launches.
 */
export function launchesChartData(series: readonly SeriesPoint[], weeks: readonly Week[]): BoardChartData {
  const lines: Lines = [
    ['New creatives launched', 'launched'],
    ['New winners', 'newWinners'],
  ]
  return chartData(series, weeks, lines, 'count')
}

function spendRevenueChartData(series: readonly SeriesPoint[], weeks: readonly Week[]): BoardChartData {
  const lines: Lines = [
    ['Attributed revenue', 'revenue'],
    ['Ad spend', 'spend'],
  ]
  return chartData(series, weeks, lines, 'usd')
}

/**
 * One line alone, so the chart needs no second scale; the last argument sets the format of its
 * values.
 */
function roasChartData(series: readonly SeriesPoint[], weeks: readonly Week[]): BoardChartData {
  return chartData(series, weeks, [['ROAS', 'roas']], 'roas')
}

/** The last weeks of a series, and what the first of them is compared with. */
function chartData(
  series: readonly SeriesPoint[],
  weeks: readonly Week[],
  lines: Lines,
  format: BoardChartData['format'],
): BoardChartData {
  // Expects the oldest point first. Of 10 points this keeps indexes 2 to 9, and the line below
  // takes index 1 as the value before them. With 8 points or fewer all are drawn, `at(-9)` is
  // undefined and `before` becomes null, so the first point has nothing to be compared with.
  const drawn = series.slice(-BOARD_RAIL_WEEKS)
  const before = series.at(-BOARD_RAIL_WEEKS - 1)
  return {
    labels: drawn.map(({ start }) => {
      // A point whose week isn't in the list keeps an empty label. Dropping it would shift the
      // labels against the values, which are paired by index.
      const week = weeks.find((each) => each.start === start)
      return week ? weekShortLabel(week) : ''
    }),
    series: lines.map(([name, key]) => ({
      name,
      values: drawn.map((point) => point[key]),
      before: before?.[key] ?? null,
    })),
    format,
  }
}
