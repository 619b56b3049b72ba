import { isRecord } from '../../contract/bound-answer'
import type { FigureFormat } from '../../contract/figure-format'

/** What a column's name says of its figures, and what a payload says of its currencies. */

export type MeasureKind = {
  readonly format: FigureFormat
  /** For money in cents: what turns it into whole units. */
  readonly minorPerMajor?: number
}

const RATE_NAME = /(?:^|_)(?:rate|pct|percent|percentage|ctr|margin)(?:$|_)/
const MONEY_NAME =
  /(?:^|_)(?:amount|amt|aov|arr|collected|cost|fee|fees|gmv|gross|mrr|net|paid|price|refunded|refunds|revenue|sales|spend|spent|value|volume)(?:$|_)/
const MINOR_UNITS_NAME = /(?:^|_)(?:cents|minor)(?:$|_)/
/** "order_count" of a money column's table, "paid_invoices". */
const COUNT_NAME = /(?:^|_)(?:count|orders|quantity|units|customers|invoices|days|items)$/

/** Averages and quotients that aren't percentages. */
const QUOTIENT_NAME = /_per_|(?:^|_)(?:average|avg|aov|cpa|cpc|cpm|mer|ratio|roas|roi|utilisation|utilization)(?:$|_)/

/** Nothing for a name that says nothing: its figures are plain numbers. */
export function columnMeasureKind(column: string): MeasureKind | null {
  const name = inSnakeCase(column)
  if (COUNT_NAME.test(name)) return null
  if (RATE_NAME.test(name)) return { format: 'percent' }
  if (MINOR_UNITS_NAME.test(name)) return { format: 'currency', minorPerMajor: 100 }
  return MONEY_NAME.test(name) ? { format: 'currency' } : null
}

/** Whether a column's name says that the sum of its figures means nothing. */
export function namesQuotient(column: string): boolean {
  return QUOTIENT_NAME.test(inSnakeCase(column))
}

function inSnakeCase(column: string): string {
  return column
    .replace(/([a-z\d])([A-Z])/g, '$1_$2')
    .replace(/[\s-]+/g, '_')
    .toLowerCase()
}

/** Whether figures add up over accounts in different currencies, as counts do. */
export function isCurrencyFreeMeasure(column: string): boolean {
  return columnMeasureKind(column)?.format !== 'currency'
}

/** The currencies of a payload whose accounts have several. Empty for a payload in one currency. */
export function payloadCurrencies(payload: unknown): string[] {
  const listed = isRecord(payload) && Array.isArray(payload.currencies) ? payload.currencies : []
  const currencies = [...new Set(listed.filter((code): code is string => typeof code === 'string' && code !== ''))]
  return currencies.length > 1 ? currencies : []
}
