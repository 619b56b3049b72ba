import { decimalsOf, roundSum } from '../../../kit/rounding'
import { DEFAULT_CURRENCY, type FigureQuantity } from '../../contract/figure-format'
import { type ColumnTotal, columnTotal } from '../totals/column-total'
import type { DatasetAggregation } from './dataset-aggregations'
import { columnNamed, quotedList } from './dataset-cells'
import type { Dataset, DatasetColumn, DatasetRow } from './tabular-dataset'

/** One figure out of one column: how many rows carry a value, their sum, or their mean. */
export type DatasetFigureRequest = {
  readonly source: string
  /** The payload that the dataset came in. */
  readonly data: unknown
  /** With the rows that the card shows. */
  readonly dataset: Dataset
  /** As the card names it. */
  readonly column: string
  readonly aggregation: DatasetAggregation
  readonly format?: string | undefined
  /** The figure that this one is compared with holds whole percentages, so that this one reads as a percentage too. */
  readonly comparisonBeyondAFraction?: boolean
}

export type DatasetFigure = {
  readonly aggregation: DatasetAggregation
  readonly columnLabel: string
  /** In the column's own units: cents stay cents. */
  readonly value: number
  readonly display: FigureQuantity
  readonly coveredRows: number
  readonly totalRows: number
  /** "Total Sales · 30 of 38 rows carry a figure". */
  readonly coverage: string
}

export type DatasetFigureRefusal = {
  readonly ok: false
  readonly reason: string
  readonly columnAsked: string
  readonly kind?: 'unknown_column'
}
export type DatasetFigureOutcome = { readonly ok: true; readonly figure: DatasetFigure } | DatasetFigureRefusal

const DATASET_AGGREGATION_LABEL: Readonly<Record<DatasetAggregation, string>> = {
  count: 'Count of',
  total: 'Total',
  average: 'Average',
}
const MAX_COLUMNS_NAMED_IN_REFUSAL = 8

export function datasetMetric(request: DatasetFigureRequest): DatasetFigureOutcome {
  const { source, data, dataset, aggregation, column: columnAsked } = request
  const refuse = (reason: string): DatasetFigureRefusal => ({ ok: false, reason, columnAsked })
  const column = columnNamed(dataset.columns, columnAsked)
  if (!column) {
    const headers = dataset.columns.map(({ label }) => label)
    return { ...refuse(unknownColumnSentence(columnAsked, headers)), kind: 'unknown_column' }
  }
  const totalRows = dataset.rows.length
  const carrying = rowsCarryingAValue(dataset.rows, column)
  const figure = (value: number, display: FigureQuantity, coveredRows: number): DatasetFigureOutcome => {
    const coverage = coverageSentence(aggregation, column.label, coveredRows, totalRows)
    const columnLabel = column.label
    return { ok: true, figure: { aggregation, columnLabel, value, display, coveredRows, totalRows, coverage } }
  }
  if (aggregation === 'count') {
    return figure(carrying.length, { value: carrying.length, format: 'number' }, carrying.length)
  }

  const rows = carrying.length > 0 ? carrying : dataset.rows
  const format = declaredTotalFormat(column)
  const outcome = columnTotal({
    ...{ source, data, rows, column: column.key, format },
    isAveraged: aggregation === 'average',
  })
  if (!outcome.ok) return refuse(outcome.reason)
  const total = roundedTotal(outcome.total, rows)
  const present = (value: number) => presentedFigure({ ...total, value }, column, carrying, request)
  if (aggregation === 'total') return figure(total.value, present(total.value), total.rowsSummed ?? carrying.length)
  if (!total.rowsSummed) return refuse('There is no row count behind this total, so it cannot be averaged.')
  const mean = total.value / total.rowsSummed
  return figure(mean, present(mean), total.rowsSummed)
}

/** Nothing for a column that doesn't hold numbers. */
export function declaredTotalFormat(column: DatasetColumn | undefined): string | undefined {
  return column?.type === 'number' ? (column.format ?? 'number') : undefined
}

/** Two equal totals could differ in their last binary digit, and read as a change of $0.00. */
export function roundedTotal(total: ColumnTotal, rows: readonly DatasetRow[]): ColumnTotal {
  if (total.origin === 'source') return total
  const parts = rows.map((row) => Number(row[total.column] ?? 0))
  return { ...total, value: roundSum(total.value, parts) }
}

function presentedFigure(
  total: ColumnTotal,
  column: DatasetColumn,
  carrying: readonly DatasetRow[],
  { format, comparisonBeyondAFraction = false }: DatasetFigureRequest,
): FigureQuantity {
  const currency = column.currency ?? total.currency
  const { value } = total
  if (format === 'percent' && isPlainNumberColumn(column)) {
    if (comparisonBeyondAFraction || hasValueBeyondAFraction(carrying, column)) return { value, format }
  }
  if (format === 'number') return plainFigure(value)
  if (format === 'currency') {
    const whole = wholeValue(total, column)
    if (!currency && column.unsettledCurrency) return { value: whole, format: 'amount', fractionDigits: 2 }
    return { value: whole, format, currency: currency ?? DEFAULT_CURRENCY }
  }
  if (total.format !== 'currency') return plainFigure(value)
  return { value, format: 'currency', currency: currency ?? DEFAULT_CURRENCY }
}

/** With three decimals, or a small one with its first three digits: 0.0004 isn't 0. */
export function plainFigure(value: number): FigureQuantity {
  const isSmall = value !== 0 && Math.abs(value) < 0.1
  return { value, format: 'number', ...(isSmall && { fractionDigits: decimalsOf(Number(value.toPrecision(3))) }) }
}

/**
 * Plain numbers under a header such as "Cents" turn into whole units once they are shown as money. A column that is
 * money already shows its cells as they are, and its total agrees with them.
 */
function wholeValue({ value, minorPerMajor }: ColumnTotal, column: DatasetColumn): number {
  return minorPerMajor && column.format !== 'currency' ? value / minorPerMajor : value
}

export function rowsCarryingAValue(rows: readonly DatasetRow[], { key }: Pick<DatasetColumn, 'key'>): DatasetRow[] {
  return rows.filter((row) => row[key] !== null && row[key] !== undefined)
}

export function isPlainNumberColumn({ type, format }: DatasetColumn): boolean {
  return type === 'number' && (format === undefined || format === 'number')
}

/** Such a column holds percentages as whole numbers: 40 for 40%. */
export function hasValueBeyondAFraction(rows: readonly DatasetRow[], { key }: Pick<DatasetColumn, 'key'>): boolean {
  return rows.some((row) => typeof row[key] === 'number' && Math.abs(row[key]) > 1)
}

function unknownColumnSentence(name: string, headers: readonly string[]): string {
  const lead = `"${name.trim()}" is not a column in this file`
  if (headers.length === 0) return `${lead}, and this file has no columns to work out a figure from.`
  const named = headers.slice(0, MAX_COLUMNS_NAMED_IN_REFUSAL)
  const left = headers.length - named.length
  return `${lead}. The columns here are ${quotedList(named)}${left > 0 ? `, and ${left} more` : ''}.`
}

function coverageSentence(aggregation: DatasetAggregation, header: string, covered: number, total: number): string {
  const lead = `${DATASET_AGGREGATION_LABEL[aggregation]} ${header}`
  if (aggregation === 'count') return `${lead} · of ${total} rows`
  return covered === total ? `${lead} · all ${total} rows` : `${lead} · ${covered} of ${total} rows carry a figure`
}
