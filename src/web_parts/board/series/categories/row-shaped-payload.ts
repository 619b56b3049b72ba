import { isRecord } from '../../contract/bound-answer'
import { columnFacts } from '../../data/measures/column-facts'
import { narrowRateUnit, type RateUnit, shopifyAnalyticsRateLineStands } from '../../data/shopify/shopify-analytics'
import { sourceLabelOrId } from '../../data/sources/source-labels'
import { payloadRows } from '../../data/tables/generic-rows'
import { tokenize } from '../metric-words'
import { type Params, type PayloadRead, type TotalFacts, totalFacts } from '../series-total'
import {
  bestFieldMatch,
  countLabelCandidates,
  measureInSource,
  numericFields,
  numericValue,
  pickCountLabelField,
  pickLabelField,
  pickMetricField,
  precountedColumn,
} from './category-fields'
import { labelValue, quotedMeasure, UNNAMED_CATEGORY } from './category-labels'
import { type CategoryRow, findCategoryRows, labelsUnder, rowKeys } from './category-rows'
import type { CategoryOutcome, CategorySeries, ChartMark } from './category-series'
import { differentCurrenciesRefusal } from './different-currencies'
import { ratioToPercent } from './ratio-to-percent'
import { sumByLabel } from './slices'
import { countUnit, namesSourceRows } from './source-nouns'

const COUNT_WORDS: ReadonlySet<string> = new Set(['count', 'counts', 'number'])
/** Each row is somebody else, also where two have one name. */
const LISTS_PEOPLE: ReadonlySet<string> = new Set(['shopify.customers', 'shopify.customer_spend'])
const NO_SERIES: CategoryOutcome = { kind: 'series', series: null }

/** Numbers people of one name, for an axis that holds each label once. */
export function withDistinctPeople(
  source: string,
  rows: readonly CategoryRow[],
  labelField: string,
): readonly CategoryRow[] {
  if (!LISTS_PEOPLE.has(source)) return rows
  const counts = new Map<string, number>()
  return rows.map((row) => {
    const name = labelValue(row[labelField])
    if (name === null) return row
    const count = (counts.get(name) ?? 0) + 1
    counts.set(name, count)
    return count === 1 ? row : { ...row, [labelField]: `${name} (${count})` }
  })
}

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
  params?: Params,
): CategoryOutcome {
  const rows = payloadRows(data) && findCategoryRows(data)
  if (!rows) return NO_SERIES
  const read = { source, data, params }
  const counted: CountedRows = { rows, source, facts: totalFacts(read, '') }
  const named = measureInSource(source, metric?.trim() ?? '')
  if (isCountMetric(named) && !precountedColumn(rows, named)) return countRowsByGroup(counted, groupBy)

  // Numbers come first, so that "campaign revenue" means the revenue and not the campaign.
  const namedField = bestFieldMatch([...numericFields(rows, null), ...rowKeys(rows)], named)
  if (namedField && !rows.some((row) => numericValue(row[namedField]) !== null)) {
    return { kind: 'series', series: fromRowCounts(counted, namedField) }
  }
  const labelField = pickLabelField(rows)
  if (!labelField) return NO_SERIES
  const metricField = pickMetricField(rows, named, labelField)
  if (!metricField) {
    const hasNumbers = numericFields(rows, labelField).length > 0
    if (!named || namedField) return hasNumbers ? NO_SERIES : { kind: 'series', series: fromRowCounts(counted) }
    if (namesSourceRows(source, named)) return hasNumbers ? NO_SERIES : countRowsByGroup(counted, groupBy)
    return { kind: 'refusal', reason: missingChartMeasureNote(sourceLabelOrId(source), named) }
  }
  const reason = differentCurrenciesRefusal(source, data, [metricField], mark)
  if (reason) return { kind: 'refusal', reason }
  const { series } = seriesForMetricField(rows, labelField, metricField, read, metric)
  const values = series.slices.map(({ value }) => value)
  const isReadable =
    series.format !== 'percent' || shopifyAnalyticsRateLineStands(declaredRateUnit(data) ?? 'percent', values)
  return isReadable ? { kind: 'series', series } : NO_SERIES
}

/** Shopify's analytics say what their rates are, and Meta's are percentages. A guess could be a hundred times off. */
function declaredRateUnit(data: unknown): RateUnit | null {
  if (isRecord(data) && data.source === 'meta.ads_insights') return 'percent'
  return isRecord(data) && data.source === 'shopify.analytics' ? narrowRateUnit(data.rate_unit) : null
}

type CountedRows = { readonly rows: readonly CategoryRow[]; readonly source: string; readonly facts: TotalFacts }

/** How often each label of a field stands in the rows. Nothing where no label repeats: every bar would be 1. */
function fromRowCounts({ rows, source, facts }: CountedRows, requestedField?: string): CategorySeries | null {
  const candidates = countLabelCandidates(rows)
  const isCandidate = candidates.some(({ field }) => field === requestedField)
  const field = requestedField === undefined ? pickCountLabelField(candidates) : isCandidate ? requestedField : null
  if (field === null) return null
  const slices = sumByLabel(labelsUnder(rows, field).map((label) => ({ label, value: 1 })))
  return { slices, format: 'number', currency: null, unit: countUnit(source), ...facts }
}

function countRowsByGroup(counted: CountedRows, groupBy: string | null | undefined): CategoryOutcome {
  const { rows, source } = counted
  if (!groupBy?.trim()) return { kind: 'series', series: fromRowCounts(counted) }
  const field = bestFieldMatch(rowKeys(rows), groupBy)
  if (!field) return { kind: 'refusal', reason: missingChartGroupingNote(sourceLabelOrId(source), groupBy) }
  return { kind: 'series', series: fromRowCounts(counted, field) }
}

export function seriesForMetricField(
  rows: readonly CategoryRow[],
  labelField: string,
  metricField: string,
  read: PayloadRead,
  metric?: string | null,
  keepMetricKeyUnit = false,
): { readonly series: CategorySeries; readonly ratioScaled: boolean } {
  const { source, data, params } = read
  const { kind, currencies, adds } = columnFacts(source, data, metricField, params)
  const wholeUnits = (value: number) => value / (kind?.minorPerMajor ?? 1)
  const format = kind?.format === 'currency' || kind?.format === 'percent' ? kind.format : 'number'
  const values = rows.flatMap((row) => {
    const value = numericValue(row[metricField])
    return value === null ? [] : { label: labelValue(row[labelField]) ?? UNNAMED_CATEGORY, value: wholeUnits(value) }
  })
  const looksLikeRatios = values.every(({ value }) => value >= 0 && value <= 1) && values.some(({ value }) => value > 0)
  const unit = declaredRateUnit(data)
  const ratioScaled = format === 'percent' && (unit === null ? looksLikeRatios : unit === 'fraction')
  const named = metric?.trim()
  return {
    ratioScaled,
    series: {
      // Rates, averages and people have no sum, so a label can repeat.
      slices:
        adds === 'yes' && !LISTS_PEOPLE.has(source)
          ? sumByLabel(values)
          : values.map(({ label, value }) => ({ label, value: ratioScaled ? ratioToPercent(value) : value })),
      ...totalFacts(read, metricField, wholeUnits),
      ...(values.length < rows.length && { hasBlanks: true }),
      format,
      currency: format === 'currency' ? (currencies[0] ?? null) : null,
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
