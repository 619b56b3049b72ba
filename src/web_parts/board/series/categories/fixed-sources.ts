/*
 * Turns payloads with known columns into a category series, with one reader for each source. A
 * reader settles the label, the value column, the format and the unit, then hands them to
 * seriesOf, which builds the slices and joins them with the facts about the total. Some readers
 * choose the measure by the chart's metric, others by the metric that the payload itself names.
 * Null means that the payload isn't of the expected kind or has no list of rows, whereas an empty
 * list still gives a series, without slices.
 */
import { isRecord } from '../../contract/bound-answer'
import { namesRowNoun, tokenize } from '../metric-words'
import { type Params, type PayloadRead, totalFacts } from '../series-total'
import { UNNAMED_CATEGORY } from './category-labels'
import type { CategoryFormat, CategorySeries, CategorySlice } from './category-series'
import { ratioToPercent } from './ratio-to-percent'
import { countUnit } from './source-nouns'

/** The sources whose payloads always have the same columns. */

type Payload = Readonly<Record<string, unknown>>
type Row = Payload

export const ROLLUP_STATUS_LABEL: Readonly<Record<string, string>> = {
  red: 'At risk',
  yellow: 'Watch',
  green: 'Healthy',
}

/** What a rollup of clients measures, after its total. */
const ROLLUP_UNIT: Readonly<Record<string, string>> = { count: 'clients', ar: 'receivables', mrr: 'MRR' }

/** The counts of a workload, by the column that holds them. */
const WORKLOAD_COUNT_MEASURES: Readonly<Record<string, string>> = {
  people: 'people',
  projects: 'projects',
  hoursLogged: 'hours logged',
  capacityHours: 'hours of capacity',
  openTasks: 'open tasks',
}

export function fromHubspotPipeline(data: Payload, metric?: string | null, params?: Params): CategorySeries | null {
  if (data.source !== 'hubspot.pipeline') return null
  const field = hubspotPipelineField(metric)
  const isCount = field === 'deal_count'
  const read = { source: 'hubspot.pipeline', data, params }
  return seriesOf(read, 'group', field, isCount ? 'number' : 'currency', isCount ? 'deals' : null)
}

/** The column that a measure means: the number of deals, or else their value. */
export function hubspotPipelineField(metric: string | null | undefined): 'deal_count' | 'total_value' {
  // Words are compared whole, so one that merely contains "count" doesn't ask for the number of
  // deals.
  const asksForCount = tokenize(metric ?? '').some((word) => word === 'count' || word === 'number')
  return asksForCount || namesRowNoun(metric, ['deal']) ? 'deal_count' : 'total_value'
}

export function fromAgencyClientRollup(data: Payload, _metric?: string | null, params?: Params): CategorySeries | null {
  const read = { source: 'agency.client_rollup', data, params }
  if (data.groupBy !== 'status') return null
  // The payload's own metric decides here, and the chart's is ignored. Object.hasOwn keeps out
  // inherited names such as "toString"; a metric outside the table leaves the series without a
  // unit.
  const metric = typeof data.metric === 'string' && Object.hasOwn(ROLLUP_UNIT, data.metric) ? data.metric : null
  const unit = metric && (ROLLUP_UNIT[metric] ?? null)
  // A group outside the three statuses has no label, so seriesOf drops its row and marks the
  // series with hasBlanks.
  const label = ({ group }: Row) =>
    typeof group === 'string' && Object.hasOwn(ROLLUP_STATUS_LABEL, group) ? ROLLUP_STATUS_LABEL[group] : null
  if (metric === 'count') return seriesOf(read, label, 'clientCount', 'number', unit)
  // Both columns hold cents: 12345 is drawn as 123.45. The same conversion reaches totalFacts
  // through seriesOf.
  return seriesOf(read, label, metric === 'ar' ? 'arCents' : 'mrrCents', 'currency', unit, (cents) => cents / 100)
}

export function fromRevenueBreakdown(data: Payload, _metric?: string | null, params?: Params): CategorySeries | null {
  if (data.source !== 'shopify.revenue_breakdown') return null
  const read = { source: 'shopify.revenue_breakdown', data, params }
  const series = seriesOf(read, 'category', 'revenue', 'currency', null)
  // seriesOf leaves the currency null, so the payload's own has to come after the spread to
  // replace it.
  return series && { ...series, currency: typeof data.currency === 'string' ? data.currency : null }
}

export function fromHarvestCapacity(data: Payload, _metric?: string | null, params?: Params): CategorySeries | null {
  const read = { source: 'harvest.capacity', data, params }
  if (data.metric === 'hours_logged') return seriesOf(read, 'group', 'hoursLogged', 'number', 'hours')
  const field = data.metric === 'billable_pct' ? 'billablePct' : 'utilization'
  // The column holds fractions: 0.5 is drawn as 50.
  return seriesOf(read, 'group', field, 'percent', null, ratioToPercent)
}

export function fromAsanaWorkload(data: Payload, _metric?: string | null, params?: Params): CategorySeries | null {
  const field =
    data.metric === 'completed_tasks' ? 'completedTasks' : data.metric === 'total_tasks' ? 'totalTasks' : 'openTasks'
  return seriesOf({ source: 'asana.workload', data, params }, 'group', field, 'number', 'tasks')
}

export function fromWorkloadDistribution(
  data: Payload,
  metric?: string | null,
  params?: Params,
): CategorySeries | null {
  const read = { source: 'workload.distribution', data, params }
  const label = data.groupBy === 'person' ? 'person' : 'team'
  const measure = workloadDistributionMeasure(metric)
  if (measure === 'load') return seriesOf(read, label, 'loadRatio', 'percent', null, ratioToPercent)
  return seriesOf(read, label, measure, 'number', WORKLOAD_COUNT_MEASURES[measure] ?? null)
}

/** "load", or the first column of a count whose name has every word of the measure. */
function workloadDistributionMeasure(metric: string | null | undefined): string {
  const words = tokenize(metric ?? '')
  const counts = Object.entries(WORKLOAD_COUNT_MEASURES)
  // The order of the table settles ties. "Hours" stands in both "hours logged" and "hours of
  // capacity", and the first one wins, so reordering the entries would change what such a chart
  // draws.
  const named = counts.find(([, name]) => words.every((word) => tokenize(name).includes(word)))
  // A blank measure has no words, and "every" is true of an empty list, so without the check of
  // the length it would draw the first count, people, in place of the load.
  return words.length > 0 && named ? named[0] : 'load'
}

/** The server's count of an agent's entries. Its table holds the latest ones only, so that is never counted here. */
export function fromAgentLedgerCounts(data: Payload, source: string): CategorySeries | null {
  return data.source === `${source}.counts`
    ? seriesOf({ source, data }, 'group', 'count', 'number', countUnit(source))
    : null
}

function seriesOf(
  read: PayloadRead & { readonly data: Payload },
  labelField: string | ((row: Row) => string | null | undefined),
  valueField: string,
  format: CategoryFormat,
  unit: string | null,
  convert: (value: number) => number = (value) => value,
): CategorySeries | null {
  if (!Array.isArray(read.data.rows)) return null
  const rows = read.data.rows.filter(isRecord)
  const slices = rows.flatMap((row): CategorySlice[] => {
    // An empty, null or missing label still makes a slice, under the name for unnamed categories.
    // Only a label read from a column gets this; a label function that returns null drops its row.
    const label = typeof labelField === 'string' ? row[labelField] || UNNAMED_CATEGORY : labelField(row)
    const value = row[valueField]
    // Numbers written as texts don't count as values here: "12" is dropped like a missing value,
    // as are NaN and the infinities.
    const isSlice = typeof label === 'string' && typeof value === 'number' && Number.isFinite(value)
    return isSlice ? [{ label, value: convert(value) }] : []
  })
  const facts = totalFacts(read, valueField, convert)
  // Comes after the facts so that a dropped row sets hasBlanks whatever they say. Entries that
  // aren't records were filtered out before and don't count as dropped.
  return { slices, format, currency: null, unit, ...facts, ...(slices.length < rows.length && { hasBlanks: true }) }
}
