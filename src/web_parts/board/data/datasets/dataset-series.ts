/*
 * Turns the rows of a bound dataset into what charts draw: slices by category, several measures on
 * one axis, or points over time. Each way settles the label column and the measures first, then
 * reads the cells through slicesOf, which skips rows without a number. What spreadsheetColumnFacts
 * says of a measure decides whether values of one label are added up or stay apart.
 * datasetCategoryOutcome makes the decisions for a chart by category, and two small functions pass
 * on its series or its refusal. Nothing is kept between calls, and the rows are only read.
 */
import { DEFAULT_CURRENCY } from '../../contract/figure-format'
import { numberOrNull } from '../../contract/payload-readers'
import { ownEntry } from '../../contract/surface-spec'
import {
  alignMeasuresOnSharedAxis,
  MULTI_MEASURE_REFUSAL,
  type ResolvedMeasure,
  type SharedAxisOptions,
} from '../../series/categories/align-measures'
import { BAR_MAX_CATEGORIES } from '../../series/categories/category-cuts'
import { UNNAMED_CATEGORY } from '../../series/categories/category-labels'
import type {
  CategoryFormat,
  CategorySeries,
  CategorySlice,
  MeasureAxisSeries,
  SeriesRefusal,
} from '../../series/categories/category-series'
import { resolveDatasetCategoryAxis } from '../../series/categories/dataset-category-axis'
import { missingChartMeasureNote } from '../../series/categories/row-shaped-payload'
import { sumByLabel } from '../../series/categories/slices'
import type { TrendSeries } from '../../series/trends/trend-series'
import { spreadsheetColumnFacts } from '../measures/column-facts'
import { columnNamed, normalised, quotedList } from './dataset-cells'
import { DATASET_COUNT_UNIT } from './dataset-limits'
import { listDropdownOrder } from './list-dropdown-order'
import type { Dataset, DatasetCell, DatasetColumn, DatasetRow, TabularDataset } from './tabular-dataset'

/** What charts draw of a dataset. Its declared columns decide, and never a guess at what a header means. */

export type DatasetCategoryOutcome =
  | { readonly kind: 'axis-refusal'; readonly reason: string }
  | { readonly kind: 'missing-measure'; readonly metric: string }
  | { readonly kind: 'series'; readonly series: CategorySeries | null }

/** The format that a chart gives a measure, by the measure's name. */
export type MeasureFormats = Readonly<Record<string, 'currency' | 'number'>>

/** Cells that say in words that there is nothing. They are no category to count. */
const PLACEHOLDERS: ReadonlySet<string> = new Set(['-', '–', '—', 'n/a', '(blank)', '(empty)', '(none)', '(not set)'])

/**
 * Null can mean a refused axis, a missing measure or simply nothing to draw.
 * datasetCategoryRefusal tells the first two apart from the last.
 */
export function datasetCategorySeries(
  bound: TabularDataset,
  metric?: string | null,
  groupBy?: string | null,
): CategorySeries | null {
  const outcome = datasetCategoryOutcome(bound, metric, groupBy)
  return outcome.kind === 'series' ? outcome.series : null
}

/** Why there is no chart by category, where the reader needs to hear it. */
export function datasetCategoryRefusal(
  bound: TabularDataset,
  sourceName: string,
  groupBy?: string | null,
  metric?: string | null,
): string | null {
  // The caller gives groupBy before metric, and the outcome takes them the other way round. Both
  // are strings, so the compiler wouldn't notice a swap.
  const outcome = datasetCategoryOutcome(bound, metric, groupBy)
  if (outcome.kind === 'axis-refusal') return outcome.reason
  return outcome.kind === 'missing-measure' ? missingChartMeasureNote(sourceName, outcome.metric) : null
}

/**
 * The axis comes first, so an unknown groupBy is reported even if the metric is missing too.
 * Without number columns the rows are counted, unless a measure was asked for by name. With number
 * columns a count needs to be asked for.
 */
export function datasetCategoryOutcome(
  bound: TabularDataset,
  metric?: string | null,
  groupBy?: string | null,
): DatasetCategoryOutcome {
  const { columns, rows } = bound.dataset
  const axis = resolveDatasetCategoryAxis(columns, groupBy)
  if (axis.kind === 'refusal') return { kind: 'axis-refusal', reason: axis.reason }
  if (axis.kind === 'none') return { kind: 'series', series: null }

  const { key } = axis.column
  // A function, since most ways through need no count.
  const tally = () => countRowsByLabel(rows, key, listDropdownOrder(bound, key))
  const measurable = measurableColumns(columns)
  // A metric of nothing but spaces becomes empty and is treated as if none was given.
  const named = metric?.trim()
  if (measurable.length === 0) {
    return named && !asksForCount(named)
      ? { kind: 'missing-measure', metric: named }
      : { kind: 'series', series: tally() }
  }
  // A number column that is itself called "count" wins over counting rows. If no label repeats,
  // the tally is null and the code goes on to look for a measure.
  const counted = named && asksForCount(named) && !columnNamed(measurable, named) ? tally() : null
  if (counted) return { kind: 'series', series: counted }
  const measure = measureColumn(measurable, named)
  // With several number columns and a name that fits none, measure is null and so is the series,
  // without a reason for the reader.
  return { kind: 'series', series: measure && seriesForColumn(rows, key, measure) }
}

/** Several measures on one axis of categories. */
export function datasetMultiMeasureSeries(
  { dataset: { columns, rows } }: TabularDataset,
  measures: readonly string[],
  groupBy?: string | null,
  max = BAR_MAX_CATEGORIES,
  options: SharedAxisOptions = {},
  formats: MeasureFormats = {},
): MeasureAxisSeries | SeriesRefusal | null {
  const names = measures.map((name) => name.trim()).filter(Boolean)
  if (names.length === 0) return MULTI_MEASURE_REFUSAL.noneNamed
  const axis = resolveDatasetCategoryAxis(columns, groupBy)
  if (axis.kind === 'refusal') return MULTI_MEASURE_REFUSAL.unknownAxis(axis.named, axis.available)
  const measurable = measurableColumns(columns)
  if (axis.kind === 'none' || measurable.length === 0) return null
  // Names are counted as given, repeats included. After this check a lone number column can only
  // meet a single name, so the fallback in the loop never draws one column under two names.
  if (measurable.length < names.length) return MULTI_MEASURE_REFUSAL.tooFew(measurable.length, names.length)

  const { key } = axis.column
  const resolved: ResolvedMeasure[] = []
  for (const name of names) {
    const column = columnNamed(measurable, name) ?? onlyOne(measurable)
    if (!column) return MULTI_MEASURE_REFUSAL.unknownMeasure(name)
    // Formats are looked up by the trimmed name that was asked for, not by the label of the column
    // that was found.
    const series = presentedSeries(seriesForColumn(rows, key, column), column, ownEntry(formats, name))
    resolved.push({ name, field: column.key, series, ratioScaled: false })
  }
  // Labels come from all rows, also from those without any value in the measures. Rows without a
  // label add none.
  const labels = rows.flatMap((row) => labelCell(row[key]) ?? [])
  const result = alignMeasuresOnSharedAxis(resolved, labels, (label) => label, max, options)
  // seriesForColumn sets adds only on measures that can't be added up, so a series without it
  // holds sums.
  const summed = resolved.filter(({ series }) => !series.adds)
  const short = summed.filter(({ field }) => hasPartlyBlankLabel(rows, key, field)).map(({ name }) => name)
  if (result.kind !== 'series' || short.length === 0) return result
  return {
    ...result,
    barNotes: [`Some rows have no ${quotedList(short, ' or ')}, so a sum of the others can be too low.`],
  }
}

/** A label with a value and a blank in one column shows the sum of a part of its rows. */
function hasPartlyBlankLabel(rows: readonly DatasetRow[], labelKey: string, valueKey: string): boolean {
  // Example: "Won" with 10 and "Won" with null make the sum of "Won" partial. If the null belongs
  // to "Lost" and "Lost" has no number, no sum is affected and the answer is false.
  const blank = new Set(rows.flatMap((row) => (row[valueKey] === null ? (labelCell(row[labelKey]) ?? []) : [])))
  if (blank.size === 0) return false
  return rows.some((row) => typeof row[valueKey] === 'number' && blank.has(labelCell(row[labelKey]) ?? ''))
}

/** One measure over time. With two columns of dates nothing says which one the line should follow. */
export function datasetTrendSeries({ dataset }: TabularDataset, metric?: string | null): TrendSeries | null {
  const dates = onlyOne(dataset.columns.filter((column) => column.type === 'date'))
  const measure = measureColumn(measurableColumns(dataset.columns), metric?.trim())
  if (!dates || !measure) return null
  // slicesOf puts rows without a date under the unnamed category, which has no place on a time
  // line. hasBlank below still reports them.
  const slices = slicesOf(dataset.rows, dates.key, measure.key).filter(({ label }) => label !== UNNAMED_CATEGORY)
  // Labels are compared as text, which is the order of time only for dates written year first,
  // such as 2024-03-01.
  const points = sumByLabel(slices).sort((a, b) => (a.label < b.label ? -1 : 1))
  const isPercent = declaredFormat(measure) === 'percent'
  // Merging shows in the counts: three rates on two days give three slices but two points, and
  // then there is no line. With one rate a day the counts are equal and nothing was added up.
  const { adds } = spreadsheetColumnFacts(measure)
  // Rates of one date have no sum.
  if (points.length === 0 || (adds !== 'yes' && points.length < slices.length)) return null
  return {
    points,
    isMoney: declaredFormat(measure) === 'currency',
    currency: measure.currency ?? null,
    unit: measure.label,
    ...(isPercent && { isPercent }),
    ...(adds !== 'yes' && { adds }),
    ...(hasBlank(dataset.rows, measure.key, dates.key) && { skipsBlanks: true }),
  }
}

/** Rates of one label stay apart, since they have no sum. */
function seriesForColumn(rows: readonly DatasetRow[], labelKey: string, measure: DatasetColumn): CategorySeries {
  const slices = slicesOf(rows, labelKey, measure.key)
  const { adds } = spreadsheetColumnFacts(measure)
  return {
    slices: adds === 'yes' ? sumByLabel(slices) : slices,
    format: declaredFormat(measure),
    ...(adds !== 'yes' && { adds }),
    ...(hasBlank(rows, measure.key) && { skipsBlanks: true }),
    currency: measure.currency ?? null,
    unit: measure.label,
  }
}

/** The sum of a group has no cell beside a folded table, and isn't missing. */
function hasBlank(rows: readonly DatasetRow[], measureKey: string, dateKey = measureKey): boolean {
  // Null means blank, while undefined is a cell that was left out on purpose and doesn't count.
  // The second half matters only with a date column: a row with sales of 7 and no date is a blank
  // too, because its value is missing from the line.
  return rows.some((row) => row[measureKey] === null || (row[dateKey] === null && row[measureKey] !== undefined))
}

/** A file's plain numbers can be money that only the chart's author knows of. */
function presentedSeries(
  series: CategorySeries,
  column: DatasetColumn,
  format: 'currency' | 'number' | undefined,
): CategorySeries {
  // A percentage keeps its format whatever the chart's author asks for.
  if (!format || series.format === 'percent') return series
  // The currency has to go along with the format, or a plain number would still carry one.
  if (format === 'number') return { ...series, format, currency: null }
  // With a currency that is still unsettled the default would be a guess, so the series stays as
  // it is.
  if (!column.currency && column.unsettledCurrency) return series
  return { ...series, format, currency: column.currency ?? DEFAULT_CURRENCY }
}

/** How many rows each label has. Nothing when no label repeats, since that would say nothing. */
function countRowsByLabel(
  rows: readonly DatasetRow[],
  labelKey: string,
  ownOrder: readonly string[] | null,
): CategorySeries | null {
  // Rows without a label and rows with a placeholder are dropped before counting, so neither can
  // make a label repeat.
  const labels = rows.flatMap((row) => labelCell(row[labelKey]) ?? []).filter((label) => !isCountPlaceholder(label))
  const slices = sumByLabel(labels.map((label) => ({ label, value: 1 })))
  // As many slices as labels means that each label occurs once. It also holds for 0 and 0, so an
  // empty column gives null.
  if (slices.length === labels.length) return null
  // The list's own order comes first and labels it doesn't know follow. Options "To do", "Doing",
  // "Done" with rows in only two of them still give all three, and the set keeps a label from
  // appearing twice.
  return {
    slices,
    format: 'number',
    currency: null,
    unit: DATASET_COUNT_UNIT,
    ...(ownOrder && { categoryOrder: [...new Set([...ownOrder, ...slices.map(({ label }) => label)])] }),
  }
}

/**
 * A value of 0 is kept, and only a cell without a number is skipped. A value without a label goes
 * under the unnamed category, so it isn't lost from the chart.
 */
function slicesOf(rows: readonly DatasetRow[], labelKey: string, valueKey: string): CategorySlice[] {
  return rows.flatMap((row) => {
    const value = numberOrNull(row[valueKey])
    return value === null ? [] : [{ label: labelCell(row[labelKey]) ?? UNNAMED_CATEGORY, value }]
  })
}

/**
 * The declared type decides, so digits in a text column are never measured.
 */
function measurableColumns(columns: Dataset['columns']): readonly DatasetColumn[] {
  return columns.filter((column) => column.type === 'number')
}

/** Without a name the first one. A name that none has means the only one there is. */
function measureColumn(measurable: readonly DatasetColumn[], metric: string | undefined): DatasetColumn | null {
  if (!metric) return measurable[0] ?? null
  // A metric "cost" gives the sales column if that is the only number column, and null if there is
  // a rate column beside it.
  return columnNamed(measurable, metric) ?? onlyOne(measurable)
}

/**
 * Two or more columns give null just as none does, so callers never get an arbitrary pick.
 */
function onlyOne(columns: readonly DatasetColumn[]): DatasetColumn | null {
  return (columns.length === 1 && columns[0]) || null
}

function declaredFormat({ format }: DatasetColumn): CategoryFormat {
  return format === 'currency' || format === 'percent' ? format : 'number'
}

function asksForCount(metric: string): boolean {
  // The metric is normalised but the unit isn't, so DATASET_COUNT_UNIT has to be written in
  // normalised form to match.
  return ['count', DATASET_COUNT_UNIT].includes(normalised(metric))
}

function isCountPlaceholder(label: string): boolean {
  // The label is put in lower case first, so "N/A" is found. New entries in PLACEHOLDERS must be
  // in lower case.
  return PLACEHOLDERS.has(label.toLowerCase())
}

function labelCell(cell: DatasetCell | undefined): string | null {
  // Blank text becomes null just like a number or a missing cell, so a label is never empty, and
  // hasPartlyBlankLabel can use an empty string for "no label".
  return (typeof cell === 'string' && cell.trim()) || null
}
