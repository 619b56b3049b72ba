/*
 * Picks a reader by an entry's source id and has it turn the payload into one series, or null when
 * nothing can be drawn. One map of readers also decides which sources count as plottable and which
 * can have a refusal reason, so adding a source there affects all three answers. A refusal is
 * worked out from the payload separately from the drawing, so a caller has to ask for it on its
 * own.
 */
import { isRecord } from '../../contract/bound-answer'
import { datasetTrendSeries } from '../../data/datasets/dataset-series'
import { datasetWithoutTotalRows } from '../../data/datasets/dataset-total-rows'
import {
  AGENT_DATASET_TABLE_SOURCE_ID,
  AGENT_DATASET_TREND_SOURCE_ID,
  LIST_TASKS_SOURCE_ID,
  SAMPLE_DATASET_SOURCE_ID,
  USER_DATASET_SOURCE_ID,
} from '../../data/datasets/tabular-sources'
import { extractGa4Report } from '../../data/ga4/ga4-report'
import { columnFacts, isShortGa4Split } from '../../data/measures/column-facts'
import { metaSpendByDaySeries } from '../../data/meta/meta-spend-by-day'
import { NO_SUM_OF_A_PART } from '../../data/totals/source-totals'
import { fromQuickbooksProfitAndLoss } from '../books/quickbooks-trend'
import type { ChartMark } from '../categories/category-series'
import { differentCurrenciesRefusal } from '../categories/different-currencies'
import type { PayloadRead } from '../series-total'
import { splitPartialReadReason } from '../splits/split-series'
import { fromGa4Report } from './ga4-trend'
import { fromSalesForecast } from './sales-forecast'
import { fromShopifyAnalytics } from './shopify-analytics-trend'
import { fromShopifyOrders } from './shopify-orders-trend'
import type { TrendSeries, TrendSeriesOptions } from './trend-series'
import { fromKlaviyoWeekly, fromTripleWhaleSummary } from './weekly-trends'
import { withWholeWeeks } from './whole-weeks-trend'

type Payload = Readonly<Record<string, unknown>>
/**
 * Readers share one call shape, and a reader may declare fewer parameters: fromDataset takes no
 * options, so a requested comparison has no effect on it.
 */
type Reader = (data: Payload, metric?: string | null, options?: TrendSeriesOptions) => TrendSeries | null

/**
 * The map is built while the module loads, above the code of fromDataset and markingWeeks. That
 * works because function declarations are hoisted; as const arrow functions they would throw here.
 */
const READERS: ReadonlyMap<string, Reader> = new Map<string, Reader>([
  ['ga4.report', markingWeeks(fromGa4Report)],
  ['shopify.orders', fromShopifyOrders],
  ['hubspot.sales_forecast', fromSalesForecast],
  ['quickbooks.report', fromQuickbooksProfitAndLoss],
  ['shopify.analytics', markingWeeks(fromShopifyAnalytics)],
  ['triple_whale.summary', markingWeeks(fromTripleWhaleSummary)],
  ['klaviyo.revenue', fromKlaviyoWeekly],
  ['meta.ads_insights', metaSpendByDaySeries],
  [USER_DATASET_SOURCE_ID, fromDataset],
  [SAMPLE_DATASET_SOURCE_ID, fromDataset],
  [LIST_TASKS_SOURCE_ID, fromDataset],
  [AGENT_DATASET_TABLE_SOURCE_ID, fromDataset],
  [AGENT_DATASET_TREND_SOURCE_ID, fromDataset],
])

/** One measure of an entry over time. Nothing when the entry can't be drawn so. */
export function normalizeTrendSeries(
  source: string,
  data: unknown,
  metric?: string | null,
  options?: TrendSeriesOptions,
): TrendSeries | null {
  // A payload that is no record and a source without a reader both end as null, so readers can
  // destructure their data without checking it.
  return isRecord(data) ? (READERS.get(source)?.(data, metric, options) ?? null) : null
}

/** Why an entry isn't drawn over time, where its payload says so. */
export function trendRefusalReason(
  { source, data, params }: PayloadRead,
  metric: string | null | undefined,
  mark: ChartMark,
): string | null {
  // Google Analytics is answered before the column checks below: its only refusal here is a report
  // that holds too few of its rows.
  if (source === 'ga4.report') {
    const report = extractGa4Report(data)
    const isShort = report !== null && isShortGa4Split(report)
    return isShort ? splitPartialReadReason(report.rows.length, report.rowCount ?? 0) : null
  }
  if (!READERS.has(source)) return null
  // A blank metric counts as none: "  " trims to "" and becomes "revenue", which ?? would not do.
  const column = metric?.trim() || 'revenue'
  const { completeness } = columnFacts(source, data, column, params)
  // Mixed currencies are named before a truncated read, so an entry with both problems gives the
  // currency reason.
  return (
    differentCurrenciesRefusal(source, data, [column], mark) ?? (completeness === 'truncated' ? NO_SUM_OF_A_PART : null)
  )
}

export function isTrendPlottableSource(source: string): boolean {
  return READERS.has(source)
}

/**
 * Total rows go first, since a total left among the rows could be drawn as one more period.
 */
function fromDataset(data: Payload, metric?: string | null): TrendSeries | null {
  const dataset = datasetWithoutTotalRows(data)
  return dataset && datasetTrendSeries(dataset, metric)
}

/**
 * Wraps a reader so that its result, null included, passes through withWholeWeeks together with
 * the payload it came from.
 */
function markingWeeks(read: Reader): Reader {
  return (data, metric, options) => withWholeWeeks(read(data, metric, options), data)
}
