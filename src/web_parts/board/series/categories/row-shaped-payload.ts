import { isRecord } from '../../contract/bound-answer'
import { payloadCurrency } from '../../contract/payload-readers'
import { columnMeasureKind, namesQuotient } from '../../data/measures/column-measure-kind'
import { narrowRateUnit, type RateUnit, shopifyAnalyticsRateLineStands } from '../../data/shopify/shopify-analytics'
import { sourceLabelOrId } from '../../data/sources/source-labels'
import { tokenize } from '../metric-words'
import {
  bestFieldMatch,
  countLabelCandidates,
  numericFields,
  numericValue,
  pickCountLabelField,
  pickLabelField,
  pickMetricField,
  precountedColumn,
} from './category-fields'
import { labelValue, quotedMeasure } from './category-labels'
import { type CategoryRow, findCategoryRows, labelsUnder, rowKeys } from './category-rows'
import type { CategoryOutcome, CategorySeries, ChartMark } from './category-series'
import { differentCurrenciesRefusal } from './different-currencies'
import { ratioToPercent } from './ratio-to-percent'
import { sumByLabel } from './slices'
import { countUnit, namesSourceRows } from './source-nouns'

const COUNT_WORDS: ReadonlySet<string> = new Set(['count', 'counts', 'number'])
const NO_SERIES: CategoryOutcome = { kind: 'series', series: null }

/**
 * One measure by category, out of any payload that holds rows with named fields. Without a measure in them, the rows
 * are counted.
 */
export function fromRowShapedPayload(
  source: string,
  data: unknown,
  metric?: string | null,
  groupBy?: string | null,
  mark: ChartMark = 'bars',
): CategoryOutcome {
  const rows = findCategoryRows(data)
  if (!rows) return NO_SERIES
  const named = metric?.trim() ?? ''
  if (isCountMetric(named) && !precountedColumn(rows, named)) return countRowsByGroup(rows, source, groupBy)

  // Numbers come first, so that "campaign revenue" means the revenue and not the campaign.
  const namedField = bestFieldMatch([...numericFields(rows, null), ...rowKeys(rows)], named)
  if (namedField && !rows.some((row) => numericValue(row[namedField]) !== null)) {
    return { kind: 'series', series: fromRowCounts(rows, source, namedField) }
  }
  const labelField = pickLabelField(rows)
  if (!labelField) return NO_SERIES
  const metricField = pickMetricField(rows, named, labelField)
  if (!metricField) {
    const hasNumbers = numericFields(rows, labelField).length > 0
    if (!named || namedField) return hasNumbers ? NO_SERIES : { kind: 'series', series: fromRowCounts(rows, source) }
    if (namesSourceRows(source, named)) return hasNumbers ? NO_SERIES : countRowsByGroup(rows, source, groupBy)
    return { kind: 'refusal', reason: missingChartMeasureNote(sourceLabelOrId(source), named) }
  }
  const reason = differentCurrenciesRefusal(data, [metricField], mark)
  if (reason) return { kind: 'refusal', reason }
  const { series } = seriesForMetricField(rows, labelField, metricField, data, metric)
  const values = series.slices.map(({ value }) => value)
  const isReadable =
    series.format !== 'percent' || shopifyAnalyticsRateLineStands(declaredRateUnit(data) ?? 'percent', values)
  return isReadable ? { kind: 'series', series } : NO_SERIES
}

/** Shopify's analytics say what their rates are. A guess could be a hundred times off. */
function declaredRateUnit(data: unknown): RateUnit | null {
  return isRecord(data) && data.source === 'shopify.analytics' ? narrowRateUnit(data.rate_unit) : null
}

/** How often each label of a field stands in the rows. Nothing where no label repeats: every bar would be 1. */
function fromRowCounts(rows: readonly CategoryRow[], source: string, requestedField?: string): CategorySeries | null {
  const candidates = countLabelCandidates(rows)
  const isCandidate = candidates.some(({ field }) => field === requestedField)
  const field = requestedField === undefined ? pickCountLabelField(candidates) : isCandidate ? requestedField : null
  if (field === null) return null
  const slices = sumByLabel(labelsUnder(rows, field).map((label) => ({ label, value: 1 })))
  return { slices, format: 'number', currency: null, unit: countUnit(source) }
}

function countRowsByGroup(
  rows: readonly CategoryRow[],
  source: string,
  groupBy: string | null | undefined,
): CategoryOutcome {
  if (!groupBy?.trim()) return { kind: 'series', series: fromRowCounts(rows, source) }
  const field = bestFieldMatch(rowKeys(rows), groupBy)
  if (!field) return { kind: 'refusal', reason: missingChartGroupingNote(sourceLabelOrId(source), groupBy) }
  return { kind: 'series', series: fromRowCounts(rows, source, field) }
}

export function seriesForMetricField(
  rows: readonly CategoryRow[],
  labelField: string,
  metricField: string,
  data: unknown,
  metric?: string | null,
  keepMetricKeyUnit = false,
): { readonly series: CategorySeries; readonly ratioScaled: boolean } {
  const kind = columnMeasureKind(metricField)
  const format = kind?.format === 'currency' || kind?.format === 'percent' ? kind.format : 'number'
  const read = rows.flatMap((row) => {
    const label = labelValue(row[labelField])
    const value = numericValue(row[metricField])
    return label === null || value === null ? [] : { label, value: value / (kind?.minorPerMajor ?? 1) }
  })
  const looksLikeRatios = read.every(({ value }) => value >= 0 && value <= 1) && read.some(({ value }) => value > 0)
  const unit = declaredRateUnit(data)
  const ratioScaled = format === 'percent' && (unit === null ? looksLikeRatios : unit === 'fraction')
  const named = metric?.trim()
  const isAverage = namesQuotient(metricField)
  return {
    ratioScaled,
    series: {
      // Rates and averages have no sum, so a label can repeat.
      slices:
        format !== 'percent' && !isAverage
          ? sumByLabel(read)
          : read.map(({ label, value }) => ({ label, value: ratioScaled ? ratioToPercent(value) : value })),
      ...(isAverage && { isAverage }),
      format,
      currency: format === 'currency' ? (payloadCurrency(data) ?? null) : null,
      unit: named ? (keepMetricKeyUnit ? named : tokenize(named).join(' ')) : null,
    },
  }
}

export function missingChartMeasureNote(sourceName: string, metric: string): string {
  return `${sourceName} has no measure ${quotedMeasure(metric)} to chart.`
}

function missingChartGroupingNote(sourceName: string, groupBy: string): string {
  return `${sourceName} has no field ${quotedMeasure(groupBy)} to group by.`
}

function isCountMetric(metric: string): boolean {
  return tokenize(metric).some((word) => COUNT_WORDS.has(word))
}
