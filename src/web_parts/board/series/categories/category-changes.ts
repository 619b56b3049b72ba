import { isRecord } from '../../contract/bound-answer'
import { CHANGE_ARROW, CHANGE_WORD } from '../../contract/change-words'
import { A2UI_BENCHMARK_NOUN, A2UI_BENCHMARKS, type A2uiBenchmarkKind } from '../../contract/control-values'
import { extractGa4Report, type Ga4Table, ga4NumericString } from '../../data/ga4/ga4-report'
import { type ColumnAdds, columnAdds } from '../../data/measures/column-facts'
import { GA4_HIGHER_IS_BETTER } from '../comparison/ga4-rises'
import type { CategorySlice, Polarity } from './category-series'
import { sumByLabel } from './slices'

/**
 * How far each category of a Google Analytics report moved against an earlier period. The server binds that period's
 * report into the same payload, with the benchmark that it stands for.
 */
export const CATEGORY_PRIOR_PERIOD_KEY = 'priorPeriodCategories'

type PayloadRecord = Readonly<Record<string, unknown>>

export function categoryPriorPeriodReport(data: unknown): unknown {
  return priorPeriods(data).find(({ report }) => report !== undefined && report !== null)?.report ?? null
}

export function categoryPriorPeriodBenchmark(data: unknown): A2uiBenchmarkKind {
  const named = priorPeriods(data).flatMap(({ benchmark }) => A2UI_BENCHMARKS.find((kind) => kind === benchmark) ?? [])
  return named[0] ?? 'previous_period'
}

/** The payload without the earlier period that it carries, at its top or in its `data`. */
export function withoutCategoryPriorPeriod(payload: unknown): unknown {
  if (priorPeriods(payload).length === 0 || !isRecord(payload)) return payload
  const { [CATEGORY_PRIOR_PERIOD_KEY]: _, ...rest } = payload
  return isRecord(rest.data) ? { ...rest, data: withoutCategoryPriorPeriod(rest.data) } : rest
}

/**
 * A label that stands in several slices gets no change: each is a part, and the earlier period has only their sum. Where
 * values don't add up, neither do several earlier ones.
 */
export function withCategoryChanges(
  current: readonly CategorySlice[],
  prior: readonly CategorySlice[],
  adds: ColumnAdds = 'yes',
): CategorySlice[] {
  const priorValues = new Map(sumByLabel(prior).map(({ label, value }) => [label, value]))
  const [counts, priorCounts] = [countByLabel(current), countByLabel(prior)]
  return current.map((slice) => {
    const { label } = slice
    const isComparable = counts.get(label) === 1 && (adds === 'yes' || priorCounts.get(label) === 1)
    const priorValue = isComparable ? priorValues.get(label) : undefined
    const change = categoryChangePercent(slice.value, priorValue)
    return change === null ? slice : { ...slice, change }
  })
}

function countByLabel(slices: readonly CategorySlice[]): ReadonlyMap<string, number> {
  return new Map(sumByLabel(slices.map(({ label }) => ({ label, value: 1 }))).map(({ label, value }) => [label, value]))
}

/** In percent with one decimal. Nothing against a prior value of 0. */
export function categoryChangePercent(current: number, prior: number | undefined): number | null {
  if (!prior || !Number.isFinite(prior) || !Number.isFinite(current)) return null
  return Math.round(((current - prior) / Math.abs(prior)) * 1000) / 10
}

/** "▲ +12.5%", "▼ 3.0%". */
export function categoryChangeText(change: number): string {
  const size = `${Math.abs(change).toFixed(1)}%`
  if (change === 0) return size
  return change > 0 ? `${CHANGE_ARROW.up} +${size}` : `${CHANGE_ARROW.down} ${size}`
}

/** "up 12.5% vs last year". */
export function categoryChangeWords(change: number, benchmark: A2uiBenchmarkKind = 'previous_period'): string {
  const vs = `vs ${A2UI_BENCHMARK_NOUN[benchmark]}`
  if (change === 0) return `${CHANGE_WORD.flat} ${vs}`
  return `${change > 0 ? CHANGE_WORD.up : CHANGE_WORD.down} ${Math.abs(change).toFixed(1)}% ${vs}`
}

export function ga4ChangePolarity(metric: string): Polarity | null {
  return GA4_HIGHER_IS_BETTER.has(metric.trim()) ? 'higher-is-better' : null
}

export type Ga4RowChanges = {
  readonly metric: string
  /** By `ga4RowKey`. A row without a change is missing. */
  readonly byRow: ReadonlyMap<string, number>
}

/** The change of each row of a report's table, by its first metric. */
export function ga4RowChanges(data: unknown): Ga4RowChanges | null {
  const report = extractGa4Report(data)
  const priorReport = extractGa4Report(categoryPriorPeriodReport(data))
  const metric = report?.metricHeaders[0]
  if (!report || !priorReport || !metric) return null
  const prior = ga4RowFigures(priorReport, metric)
  const byRow = new Map<string, number>()
  for (const [key, value] of ga4RowFigures(report, metric)) {
    const change = categoryChangePercent(value, prior.get(key))
    if (change !== null) byRow.set(key, change)
  }
  return { metric, byRow }
}

/** The sum of a metric over the rows with one key. Several rates or counts of people have none. */
function ga4RowFigures(report: Ga4Table, metric: string): ReadonlyMap<string, number> {
  const figures = new Map<string, number>()
  const adds = columnAdds('ga4.report', metric) === 'yes'
  const place = report.metricHeaders.indexOf(metric)
  for (const { dims, metrics } of report.rows) {
    const value = ga4NumericString(metrics[place] ?? '')
    const key = ga4RowKey(dims)
    if (value === null) continue
    const before = figures.get(key)
    figures.set(key, before === undefined ? value : adds ? before + value : Number.NaN)
  }
  return figures
}

export function ga4RowKey(dims: readonly string[]): string {
  return dims.join('\u0001')
}

/** The earlier periods that a payload carries, at its top and in its `data`. */
function priorPeriods(data: unknown): PayloadRecord[] {
  const places = [data, isRecord(data) ? data.data : null].filter(isRecord)
  return places.map((place) => place[CATEGORY_PRIOR_PERIOD_KEY]).filter(isRecord)
}
