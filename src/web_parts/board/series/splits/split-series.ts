import { formatMetricValue } from '../../contract/figure-format'
import { ga4MetricUnit } from '../../data/ga4/ga4-metric-unit'
import { type Ga4Table, ga4NumericString, ga4ReportOf } from '../../data/ga4/ga4-report'
import { fieldLabel } from '../../data/labels/field-label'
import { isShortGa4Read } from '../../data/measures/column-facts'
import {
  type MeasureAxisSeries,
  type MeasureSeries,
  refusal,
  type SeriesRefusal,
  type ValueFormat,
} from '../categories/category-series'
import { ga4MetricColumn } from '../categories/ga4-categories'
import { ga4ValueFormat } from '../categories/ga4-metric'
import { ga4HeaderIndex } from '../lines/ga4-measure-series'
import type { A2uiStackMode } from '../stacks/stack-modes'
import { withStackMode } from '../stacks/stacked-series'
import { compareGa4PeriodCodes, formatGa4PeriodLabel } from '../trends/ga4-periods'
import { withEveryPeriodBetween } from './period-codes'
import { splitMetricAdds, splitNotAdditiveReason } from './split-measures'

export type SplitSeriesInput = {
  readonly source: string
  readonly data: unknown
  readonly metric: string
  /** The periods of the axis: days, weeks or months. */
  readonly bucket: string
  /** The dimension whose values are the parts. */
  readonly seriesBy: string
  readonly mode: A2uiStackMode
}

export type SplitSeries = MeasureAxisSeries & {
  readonly split: {
    readonly seriesBy: string
    /** How many parts the last one gathers. */
    readonly folded: number
    readonly colourSlots: readonly number[]
  }
}

/** The one that gathers the smallest parts counts. */
export const SPLIT_SERIES_MAX = 6
export const SPLIT_OTHER_LABEL = 'Other'
const SPLIT_MAX_PERIODS = 48
const SPLIT_NAMED_COLOUR_SLOTS = [0, 1, 2, 3, 4, 5]
const SPLIT_OTHER_COLOUR_SLOT = 6
const SPLIT_SERIES_SOURCES: readonly string[] = ['ga4.report']
/** Google leaves some names empty. Without those visits the parts wouldn't add up. */
const UNNAMED_PART = '(not set)'

/** The dimension that a report is read by for each bucket. */
export const SPLIT_BUCKET_DIMENSIONS: ReadonlyMap<string, string> = new Map([
  ['day', 'date'],
  ['week', 'isoYearIsoWeek'],
  ['month', 'yearMonth'],
])

type Part = { readonly name: string; readonly byPeriod: ReadonlyMap<string, number>; readonly total: number }

/** One measure over time, in parts that add up to the whole. Nothing for a payload that isn't read so. */
export function normalizeSplitSeries(input: SplitSeriesInput): SplitSeries | SeriesRefusal | null {
  const { source, data, bucket, seriesBy, mode } = input
  const timeDimension = SPLIT_BUCKET_DIMENSIONS.get(bucket)
  const report = SPLIT_SERIES_SOURCES.includes(source) ? ga4ReportOf(data) : null
  const positions = report && timeDimension ? cellPositions(report, timeDimension, seriesBy, input.metric) : null
  if (!report || !timeDimension || !positions) return null
  const metric = input.metric.trim()
  // A report without the metric is read by its first column, which has to add up too.
  const notAdditive = [metric, positions.metricName].find((name) => !splitMetricAdds(name))
  if (notAdditive !== undefined) return refusal('not-additive', splitNotAdditiveReason(notAdditive))
  const { rows, rowCount } = report
  if (isShortGa4Read(report)) return refusal('partial-read', splitPartialReadReason(rows.length, rowCount ?? 0))

  const sums = readParts(report, positions)
  if (!sums) return null
  const codes = [...new Set([...sums.values()].flatMap((byPeriod) => [...byPeriod.keys()]))]
  const every = withEveryPeriodBetween(codes.sort(compareGa4PeriodCodes), timeDimension)
  const periods = every.slice(-SPLIT_MAX_PERIODS)
  const ranked = rankedParts(sums, periods)
  const folds = ranked.length > SPLIT_SERIES_MAX
  const named = folds ? ranked.slice(0, SPLIT_SERIES_MAX - 1) : ranked
  const folded = ranked.slice(named.length)

  const unit = positions.metricName && ga4MetricUnit(positions.metricName)
  const format = partFormat(data, positions.metricName)
  const seriesOf = (name: string, parts: readonly Part[]): MeasureSeries => ({
    measure: name,
    slices: periods.map((code) => ({
      label: formatGa4PeriodLabel(code, timeDimension),
      // Google leaves out a row whose value is 0.
      value: parts.reduce((sum, { byPeriod }) => sum + (byPeriod.get(code) ?? 0), 0),
    })),
    ...format,
    unit: unit || null,
  })
  const otherLabel = named.some(({ name }) => name === SPLIT_OTHER_LABEL)
    ? `${SPLIT_OTHER_LABEL} (combined)`
    : SPLIT_OTHER_LABEL
  const stacked = withStackMode(
    {
      kind: 'series',
      labels: periods.map((code) => formatGa4PeriodLabel(code, timeDimension)),
      series: [...named.map((part) => seriesOf(part.name, [part])), ...(folds ? [seriesOf(otherLabel, folded)] : [])],
      omitted: every.length - periods.length,
      ...{ zerosOmitted: 0, axisCut: 'recent' },
    },
    mode,
  )
  if (stacked.kind === 'refusal') return refusal('not-additive', stacked.reason)
  const colourSlots = [
    ...named.map((_, place) => SPLIT_NAMED_COLOUR_SLOTS[place] ?? place),
    ...(folds ? [SPLIT_OTHER_COLOUR_SLOT] : []),
  ]
  return { ...stacked, split: { seriesBy, folded: folded.length, colourSlots } }
}

/** Money reads as it does in the other charts of a report. The axis of a stack has no lengths of time. */
function partFormat(data: unknown, metric: string): ValueFormat {
  const own = ga4ValueFormat(data, metric)
  return own.format === 'duration' ? { format: 'number', currency: null } : own
}

export function splitFoldNote({ split, series }: SplitSeries): string | null {
  const name = series.at(-1)?.measure
  return split.folded > 0 && name ? `${name} gathers the ${split.folded} smallest parts` : null
}

export function splitEmptyStateMessage(measure: string, seriesBy: string): string {
  return `No ${measure ? ga4MetricUnit(measure) : 'values'} by ${fieldLabel(seriesBy).toLowerCase()} in this range yet.`
}

type CellPositions = {
  readonly time: number
  readonly split: number
  readonly metric: number
  /** The column that is drawn, which can be another than the metric that was asked for. */
  readonly metricName: string
}

function cellPositions(
  { dimensionHeaders, metricHeaders }: Ga4Table,
  timeDimension: string,
  seriesBy: string,
  metric: string,
): CellPositions | null {
  const time = ga4HeaderIndex(dimensionHeaders, timeDimension, 0)
  const split = ga4HeaderIndex(dimensionHeaders, seriesBy, 1)
  if (time === null || split === null) return null
  const { index, name } = ga4MetricColumn(metricHeaders, metric)
  return { time, split, metric: index, metricName: name ?? metric.trim() }
}

/** The values by part and period. Nothing when there are rows, and none of them has both. */
function readParts(
  { rows }: Ga4Table,
  { time, split, metric }: CellPositions,
): ReadonlyMap<string, ReadonlyMap<string, number>> | null {
  const parts = new Map<string, Map<string, number>>()
  let isSplit = rows.length === 0
  for (const { dims, metrics } of rows) {
    const period = dims[time]
    const name = dims[split]
    if (!period || name === undefined) continue
    isSplit = true
    const value = ga4NumericString(metrics[metric] ?? '')
    if (value === null) continue
    const label = name || UNNAMED_PART
    const byPeriod = parts.get(label) ?? new Map<string, number>()
    parts.set(label, byPeriod.set(period, (byPeriod.get(period) ?? 0) + value))
  }
  return isSplit ? parts : null
}

function rankedParts(sums: ReadonlyMap<string, ReadonlyMap<string, number>>, periods: readonly string[]): Part[] {
  return Array.from(sums, ([name, byPeriod]) => {
    return { name, byPeriod, total: periods.reduce((sum, code) => sum + (byPeriod.get(code) ?? 0), 0) }
  })
    .filter(({ total }) => total !== 0)
    .sort((a, b) => b.total - a.total || (a.name < b.name ? -1 : 1))
}

export function splitPartialReadReason(received: number, total: number): string {
  const [sent, needed] = [received, total].map((count) => formatMetricValue(count, 'number'))
  return `Google Analytics sent ${sent} of the ${needed} rows this split needs, so every total would be short. A shorter date range, a coarser grouping (week or month) or a dimension with fewer values fits in one read.`
}
