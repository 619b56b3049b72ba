/*
 * Turns the payload of any data source into one measure by category for a bar, pie or donut chart,
 * or into the reason why that can't be drawn. `categoryOutcome` picks the reader by source id, and
 * its two exported callers each keep one half of the result: `normalizeCategorySeries` the series,
 * `categoryAxisRefusalReason` the refusal. Nothing is shared between calls, so a chart that needs
 * both asks twice with the same arguments.
 */
import { isRecord } from '../../contract/bound-answer'
import type { ChartKind } from '../../contract/chart-fallback'
import { datasetCategoryRefusal, datasetCategorySeries } from '../../data/datasets/dataset-series'
import { datasetWithoutTotalRows } from '../../data/datasets/dataset-total-rows'
import { isTabularSourceId } from '../../data/datasets/tabular-sources'
import { NON_CATEGORICAL_SOURCES } from '../../data/sources/non-categorical-sources'
import { sourceLabelOrId } from '../../data/sources/source-labels'
import type { Params } from '../series-total'
import type { CategoryOutcome, CategorySeries, ChartMark } from './category-series'
import { severalCurrenciesReason } from './different-currencies'
import {
  fromAgencyClientRollup,
  fromAgentLedgerCounts,
  fromAsanaWorkload,
  fromHarvestCapacity,
  fromHubspotPipeline,
  fromRevenueBreakdown,
  fromWorkloadDistribution,
} from './fixed-sources'
import { fromGa4Report } from './ga4-categories'
import { fromRowShapedPayload } from './row-shaped-payload'

/**
 * Null means that the payload gives no series. A reader can't refuse and isn't told of a grouping,
 * since its source has a fixed one.
 */
type Reader = (
  data: Readonly<Record<string, unknown>>,
  metric?: string | null,
  params?: Params,
) => CategorySeries | null

/** Any other source is read by the names of its fields. */
const READERS: ReadonlyMap<string, Reader> = new Map<string, Reader>([
  ['hubspot.pipeline', fromHubspotPipeline],
  ['agency.client_rollup', fromAgencyClientRollup],
  ['shopify.revenue_breakdown', fromRevenueBreakdown],
  ['harvest.capacity', fromHarvestCapacity],
  ['asana.workload', fromAsanaWorkload],
  ['workload.distribution', fromWorkloadDistribution],
  ['agent.findings', (data) => fromAgentLedgerCounts(data, 'agent.findings')],
  ['agent.actions', (data) => fromAgentLedgerCounts(data, 'agent.actions')],
])

/** One measure of an entry by category, for a bar, pie or donut chart. The entry was read with `params`. */
function categoryOutcome(
  source: string,
  data: unknown,
  metric?: string | null,
  groupBy?: string | null,
  mark: ChartMark = 'bars',
  params?: Params,
): CategoryOutcome {
  // A null series is still an answer of kind `series`: nothing to draw, and no reason to show for
  // it.
  const answer = (series: CategorySeries | null): CategoryOutcome => ({ kind: 'series', series })
  if (source === 'ga4.report') return answer(fromGa4Report(data, metric, params, groupBy))
  if (!isRecord(data) || NON_CATEGORICAL_SOURCES.has(source)) return answer(null)
  // Total rows are taken out first, as a total would otherwise stand as a category beside its own
  // parts.
  if (isTabularSourceId(source)) {
    const dataset = datasetWithoutTotalRows(data)
    return answer(dataset && datasetCategorySeries(dataset, metric, groupBy))
  }
  const read = READERS.get(source)
  // This path gets `groupBy` and `mark` too, and returns a whole outcome because it can refuse by
  // itself.
  if (!read) return fromRowShapedPayload(source, data, metric, groupBy, mark, params)
  const series = read(data, metric, params)
  // The currencies matter only once the series turns out to be money: a count over the same
  // payload is still drawn. When there is a reason, the series already read is discarded.
  const reason = series?.format === 'currency' ? severalCurrenciesReason(data, mark) : null
  return reason === null ? answer(series) : { kind: 'refusal', reason }
}

export function normalizeCategorySeries(
  source: string,
  data: unknown,
  metric?: string | null,
  groupBy?: string | null,
  params?: Params,
): CategorySeries | null {
  // A refusal and an empty answer both end as null here, so the reason has to be asked for
  // separately.
  const outcome = categoryOutcome(source, data, metric, groupBy, 'bars', params)
  return outcome.kind === 'series' ? outcome.series : null
}

/** Why an entry can't be drawn as this chart, when its payload says so. */
export function categoryAxisRefusalReason(
  source: string,
  data: unknown,
  groupBy?: string | null,
  metric?: string | null,
  mark: ChartMark = 'bars',
): string | null {
  // For tabular sources `categoryOutcome` never yields a refusal, only a series or null, so their
  // reason is worked out here from the dataset itself. An unreadable dataset gives null, which
  // means no stated reason and not that a chart can be drawn.
  if (isTabularSourceId(source)) {
    const dataset = datasetWithoutTotalRows(data)
    return dataset && datasetCategoryRefusal(dataset, sourceLabelOrId(source), groupBy, metric)
  }
  const outcome = categoryOutcome(source, data, metric, groupBy, mark)
  return outcome.kind === 'refusal' ? outcome.reason : null
}

/** What a chart draws, as its refusals name it. */
export function chartMarkFor(kind: ChartKind): ChartMark {
  // Every kind other than pie and donut counts as bars.
  return kind === 'pie' || kind === 'donut' ? 'slices' : 'bars'
}
