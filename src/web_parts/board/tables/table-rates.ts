import { formatMetricValue } from '../contract/figure-format'
import { numericCell } from '../contract/payload-readers'
import { normalised, quotedList } from '../data/datasets/dataset-cells'
import { columnMeasureKind } from '../data/measures/column-facts'
import { type TableShapeColumn, tableColumnNamed } from './table-column-names'

/** Columns that a board adds to a table: one of its columns divided by another. */

export type TableRateRequest = {
  /** The header of the added column. */
  readonly label: string
  readonly numerator: string
  readonly denominator: string
  readonly digits?: number | undefined
}

export type ResolvedTableRate<Row> = {
  readonly label: string
  readonly value: (row: Row) => number | null
  readonly digits: number | undefined
  readonly numeratorKey: string | null
  readonly denominatorKey: string | null
  readonly numeratorLabel: string
  readonly denominatorLabel: string
  /** The names that no column has. */
  readonly missing: readonly string[]
  /** The names of columns that are rates themselves. */
  readonly alreadyRates: readonly string[]
  /** The currencies of two amounts that can't be divided for them: "EUR" and "USD". */
  readonly differentCurrencies: readonly string[]
}

const NO_RATE = () => null

export function resolveTableRates<Row>(
  rates: readonly TableRateRequest[] | undefined,
  columns: readonly TableShapeColumn<Row>[],
): ResolvedTableRate<Row>[] {
  return (rates ?? []).map(({ label, numerator, denominator, digits }) => {
    const top = tableColumnNamed(numerator, columns)
    const bottom = tableColumnNamed(denominator, columns)
    const operands = [
      { name: numerator, column: top },
      { name: denominator, column: bottom },
    ]
    const missing = operands.flatMap(({ name, column }) => (column ? [] : [name]))
    const alreadyRates = operands.flatMap(({ name, column }) => (column && isRateColumn(column) ? [name] : []))
    const currencies = [...new Set(operands.flatMap(({ column }) => column?.currency?.toUpperCase() ?? []))]
    const differentCurrencies = currencies.length > 1 ? currencies : []
    const canDivide = top && bottom && alreadyRates.length === 0 && differentCurrencies.length === 0
    return {
      ...{ label, digits, missing, alreadyRates, differentCurrencies },
      value: canDivide ? (row: Row) => rateOf(top.value(row), bottom.value(row)) : NO_RATE,
      numeratorKey: top?.key ?? null,
      denominatorKey: bottom?.key ?? null,
      numeratorLabel: top?.label ?? top?.key ?? numerator,
      denominatorLabel: bottom?.label ?? bottom?.key ?? denominator,
    }
  })
}

/** Nothing when either isn't a number, and for a division by zero. */
export function rateOf(top: unknown, bottom: unknown): number | null {
  const [numerator, denominator] = [numericCell(top), numericCell(bottom)]
  if (numerator === undefined || !denominator) return null
  const rate = numerator / denominator
  return Number.isFinite(rate) ? rate : null
}

/** As a ratio, never as a percentage. */
export function formatTableRate(rate: number, digits = 2): string {
  return formatMetricValue(rate, 'number', null, digits)
}

/** One number of digits for a whole column, so that its figures align. Small rates would read as zero with two. */
export function withRateDigits<Row>(rate: ResolvedTableRate<Row>, rows: readonly Row[]): ResolvedTableRate<Row> {
  if (rate.digits !== undefined) return rate
  return { ...rate, digits: rows.some((row) => Math.abs(rate.value(row) ?? 0) >= 1) ? 2 : 4 }
}

function isRateColumn({ key, isRate }: Pick<TableShapeColumn<never>, 'key' | 'isRate'>): boolean {
  return isRate ?? columnMeasureKind(key)?.format === 'percent'
}

/** Whether a board that asks for a total means a rate. */
export function namesRate(name: string, label: string): boolean {
  return normalised(name) === normalised(label)
}

/** Says which columns can't be divided, and why. */
export function tableRatesNote(rates: readonly ResolvedTableRate<never>[]): string | null {
  const sentences = rates.flatMap(({ label, missing, alreadyRates, differentCurrencies }) => {
    if (missing.length > 0) return `${label} shows — on every row: ${noColumnCalled(missing)}`
    if (differentCurrencies.length > 0) return `${label} shows — on every row: ${noRateAcross(differentCurrencies)}`
    if (alreadyRates.length === 0) return []
    const verb = alreadyRates.length === 1 ? 'is already a rate' : 'are already rates'
    return `${label} shows — on every row: ${quotedList(alreadyRates, ' and ')} ${verb}, so it is not divided.`
  })
  return sentences.length > 0 ? sentences.join(' ') : null
}

export function noRateAcross(currencies: readonly string[]): string {
  return `it would divide amounts in different currencies (${currencies.join(', ')}).`
}

export function noColumnCalled(names: readonly string[]): string {
  return `this table has no column called ${quotedList(names, ' or ')}.`
}

/** They follow a table's own columns, so that its rows can be sorted by a rate. */
export function rateShapeColumns<Row>(rates: readonly ResolvedTableRate<Row>[]): TableShapeColumn<Row>[] {
  return rates.map(({ label, value }) => ({ key: label, label, value, numeric: true }))
}

export function rateTotalsColumns(rates: readonly ResolvedTableRate<never>[]) {
  return rates.map(({ label }) => ({ key: label, label, numeric: true }))
}
