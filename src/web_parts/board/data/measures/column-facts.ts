import { isRecord } from '../../contract/bound-answer'
import type { FigureFormat } from '../../contract/figure-format'
import { payloadCurrency, textOrNull, textsOf, unwrappedRecords } from '../../contract/payload-readers'
import { boundTabularDataset } from '../datasets/bound-tabular-dataset'
import type { DatasetColumn } from '../datasets/tabular-dataset'
import { isTabularSourceId } from '../datasets/tabular-sources'
import { GA4_METRIC_PRESENTATIONS } from '../ga4/ga4-metric-presentations'
import { type Ga4Table, ga4MetricBaseName, ga4Report, ga4RowCountOf } from '../ga4/ga4-report'
import { SOURCE_DEFAULT_READ_ROWS } from '../sources/default-read-rows'
import { payloadRows, saysMoreRows } from '../tables/generic-rows'
import { payloadRowCount } from '../tables/payload-row-count'
import { type RowCompleteness, rowCompletenessForLimit } from '../totals/row-completeness'
import { PAYLOAD_SAYS_PARTIAL } from '../totals/source-totals'

/**
 * What a column of a payload holds, and whether its figures add up. Every total, share, stack and comparison of a card
 * asks here, so that two cards over one entry never disagree.
 */
export type ColumnFacts = {
  /** Nothing for plain numbers. */
  readonly kind: MeasureKind | null
  /** Those of the payload, in capitals. Money in several has no sum and no common scale. */
  readonly currencies: readonly string[]
  readonly adds: ColumnAdds
  readonly completeness: RowCompleteness
}

/** "rate": ratios and averages have no sum. "people": neither have people, since somebody can be in several rows. */
export type ColumnAdds = 'yes' | 'rate' | 'people'

export type MeasureKind = {
  readonly format: FigureFormat
  /** For money in cents: what turns it into whole units. */
  readonly minorPerMajor?: number
}

const RATE_NAME = /(?:^|_)(?:rate|pct|percent|percentage|ctr|margin)(?:$|_)/
const MONEY_NAME = /(?:^|_)(?:amount|amt|aov|arr|cost|fee|fees|gmv|mrr|price|revenue|sales|spend|spent|value)(?:$|_)/
/** Money as a rule, and never shown as such, since a budget can be hours. It isn't added up over currencies. */
const MOSTLY_MONEY_NAME = /(?:^|_)(?:balance|budget|discounts?|expenses?|income|profit|shipping|subtotal|tax|taxes)$/
/** They are money by themselves, and say nothing beside a count: "net_items_sold". */
const MONEY_ADJECTIVE = /(?:^|_)(?:collected|gross|net|paid|refunded|refunds|volume)(?:$|_)/
const MINOR_UNITS_NAME = /(?:^|_)(?:cents|minor)(?:$|_)/
const COUNTED = 'count|orders|quantity|units|customers|invoices|days|items'
/** "order_count" of a money column's table, "paid_invoices". */
const COUNT_NAME = new RegExp(`(?:^|_)(?:${COUNTED})$`)
const COUNT_INSIDE_NAME = new RegExp(
  `(?:^|_)(?:${COUNTED}|clicks|sessions|subscribers|subscriptions|users|visits)(?:$|_)`,
)

/** Columns of money whose names don't say so. */
const MONEY_COLUMNS: ReadonlyMap<string, readonly string[]> = new Map([
  ['stripe.invoices', ['total']],
  ['triple_whale.attribution', ['this_week', 'last_week']],
])

/** Averages and quotients, also of money. Hours per week add up over people. */
const MEAN_NAME =
  /_per_(?!(?:day|week|month|quarter|year)(?:$|_))|(?:^|_)(?:average|avg|mean|median|aov|cpa|cpc|cpm|frequency)(?:$|_)/
/** As money, "ROI" is an amount. */
const RATIO_NAME = /(?:^|_)(?:mer|ratio|return_on|roas|roi|utilisation|utilization)(?:$|_)/
/** What people write down of one thing. Nobody asks for the sum of two ages. */
const LEVEL_NAME = /^(?:age|nps|rank|year)$/
/** "Discount %" and "Q1 %", but not "VAT 20%", which is an amount. */
const PERCENT_NAME = /(?<!(?:^|[_(])[\d.,]+_?)%/
const UNIT_PRICE_NAME = /(?:^|_)unit_(?:cost|price)(?:$|_)/
/** Of money, "rate" is a price: "hourly_rate". */
const PRICE_RATE_NAME = /(?:^|_)rate(?:$|_)/
/** Whom an advertisement reached today, it can reach again tomorrow. A file's numbers add up under any such name. */
const PEOPLE_NAME = /(?:^|_)(?:reach|returning_customers|unique)(?:$|_)/
/** Google counts everybody once in each row. Somebody is new only once. */
const GA4_PEOPLE = /(?<!^new)(?:Users|Purchasers)$/

/** `params` are those that the payload was read with. */
export function columnFacts(
  source: string,
  payload: unknown,
  column: string,
  params?: Readonly<Record<string, unknown>>,
): ColumnFacts {
  if (isTabularSourceId(source)) {
    const declared = boundTabularDataset(payload)?.dataset.columns.find(({ key }) => key === column)
    const currency = payloadCurrency(payload)
    return spreadsheetColumnFacts({ key: column, ...(currency && { currency }), ...declared })
  }
  const facts = payloadFacts(payload)
  const { currencies } = facts
  const kind = measureKindOf(source, column)
  const completeness = completenessOf(source, payload, facts, params)
  return { kind, currencies, adds: columnAdds(source, column), completeness }
}

/** The same answer for a column whose payload isn't there yet. */
export function columnAdds(source: string, column: string): ColumnAdds {
  if (source === 'ga4.report') {
    const metric = ga4MetricBaseName(column)
    if (GA4_PEOPLE.test(metric)) return 'people'
    const known = GA4_METRIC_PRESENTATIONS.get(metric)?.kind
    if (known === 'percent' || known === 'ratio') return 'rate'
  }
  const name = inSnakeCase(column)
  if (name === 'people' || PEOPLE_NAME.test(name)) return 'people'
  const hasNoSum = [MEAN_NAME, RATIO_NAME, UNIT_PRICE_NAME].some((pattern) => pattern.test(name))
  return columnMeasureKind(column)?.format === 'percent' || hasNoSum ? 'rate' : 'yes'
}

/** What a column's name says. Nothing for a name that says nothing: its figures are plain numbers. */
export function columnMeasureKind(column: string): MeasureKind | null {
  const name = inSnakeCase(column)
  if (COUNT_NAME.test(name)) return null
  if (RATE_NAME.test(name)) return { format: 'percent' }
  if (MINOR_UNITS_NAME.test(name)) return { format: 'currency', minorPerMajor: 100 }
  if (MONEY_NAME.test(name) && name.endsWith('_micros')) return { format: 'currency', minorPerMajor: 1_000_000 }
  if (MONEY_NAME.test(name)) return { format: 'currency' }
  return MONEY_ADJECTIVE.test(name) && !COUNT_INSIDE_NAME.test(name) ? { format: 'currency' } : null
}

/** Whether a column holds money, which doesn't add up over accounts in different currencies. Counts do. */
export function isMoneyColumn(source: string, column: string): boolean {
  const kind = measureKindOf(source, column)
  return kind ? kind.format === 'currency' : MOSTLY_MONEY_NAME.test(inSnakeCase(column))
}

/** The currencies of a payload that has several. Empty for a payload in one currency. */
export function payloadCurrencies(payload: unknown): readonly string[] {
  const { currencies } = payloadFacts(payload)
  return currencies.length > 1 ? currencies : []
}

type SpreadsheetColumn = Pick<DatasetColumn, 'key' | 'format' | 'currency' | 'unsettledCurrency'> &
  Partial<Pick<DatasetColumn, 'label'>>

/** A file's rows are always all there. What it declares of a column wins over the column's name. */
export function spreadsheetColumnFacts(column: SpreadsheetColumn): ColumnFacts {
  const kind = spreadsheetMeasureKind(column)
  return {
    kind,
    currencies: column.currency ? [column.currency.toUpperCase()] : [],
    adds: kind?.format === 'percent' || namesNoSum(column, kind) ? 'rate' : 'yes',
    completeness: 'complete',
  }
}

/** A header can say what its key lost: "Discount %" has the key "discount". */
function namesNoSum({ key, label = key }: SpreadsheetColumn, kind: MeasureKind | null): boolean {
  const isMoney = kind?.format === 'currency'
  return [key, label].map(inSnakeCase).some((name) => {
    if (MEAN_NAME.test(name) || UNIT_PRICE_NAME.test(name)) return true
    if (isMoney) return PRICE_RATE_NAME.test(name)
    return [RATIO_NAME, LEVEL_NAME, PERCENT_NAME].some((pattern) => pattern.test(name))
  })
}

/** Whether a column can't be divided again. Prices and scores can: they have no sum, but a ratio. */
export function isSpreadsheetRate(column: SpreadsheetColumn): boolean {
  const format = spreadsheetMeasureKind(column)?.format
  if (format === 'percent' || format === 'currency') return format === 'percent'
  const names = [column.key, column.label ?? column.key].map(inSnakeCase)
  return names.some((name) => [MEAN_NAME, RATIO_NAME, PERCENT_NAME].some((pattern) => pattern.test(name)))
}

function spreadsheetMeasureKind({ key, format, unsettledCurrency }: SpreadsheetColumn): MeasureKind | null {
  if (format === 'currency' || format === 'percent') return { format }
  const named = unsettledCurrency ? null : columnMeasureKind(key)
  // Plain numbers are money only where the file or the card says so. Their name still tells cents from whole units.
  return named?.format === 'currency' ? { ...named, format: 'number' } : named
}

function measureKindOf(source: string, column: string): MeasureKind | null {
  if (MONEY_COLUMNS.get(source)?.includes(column)) return { format: 'currency' }
  const known = source === 'ga4.report' && GA4_METRIC_PRESENTATIONS.get(ga4MetricBaseName(column))?.kind
  if (!known) return columnMeasureKind(column)
  return known === 'currency' || known === 'percent' ? { format: known } : null
}

function completenessOf(
  source: string,
  payload: unknown,
  { rowCount, hasMoreRows }: PayloadFacts,
  params: Readonly<Record<string, unknown>> | undefined,
): RowCompleteness {
  const report = source === 'ga4.report' ? ga4Report(payload) : null
  const reported = report && ga4RowCountOf(report)
  if (reported !== null) {
    return isShortGa4Read({ rows: { length: rowCount ?? 0 }, rowCount: reported }) ? 'truncated' : 'complete'
  }
  if (isRecord(payload) && PAYLOAD_SAYS_PARTIAL.get(source)?.(payload)) return 'truncated'
  if (hasMoreRows) return 'truncated'
  // Without a limit, some sources still stop at a size of their own.
  const limit = params?.limit ?? SOURCE_DEFAULT_READ_ROWS.get(source)
  return rowCount === null && limit !== undefined ? 'unknown' : rowCompletenessForLimit(rowCount ?? 0, limit)
}

/** Google says how many rows there are, and sends as many as fit. */
export function isShortGa4Read({ rows, rowCount }: Ga4Rows): boolean {
  return rowCount !== null && rowCount > rows.length
}

/** With parts of a day or a category missing, the sum of the others is too low. */
export function isShortGa4Split(report: Ga4Table): boolean {
  return report.dimensionHeaders.length > 1 && isShortGa4Read(report)
}

type Ga4Rows = { readonly rows: { readonly length: number }; readonly rowCount: number | null }

type PayloadFacts = {
  readonly currencies: readonly string[]
  readonly rowCount: number | null
  /** The payload says that there are more rows than it holds. */
  readonly hasMoreRows: boolean
}

/** Every card over a payload asks for each of its columns, and the answer walks all rows. */
const knownFacts = new WeakMap<object, PayloadFacts>()

function payloadFacts(payload: unknown): PayloadFacts {
  if (typeof payload !== 'object' || payload === null) return { currencies: [], rowCount: null, hasMoreRows: false }
  const known = knownFacts.get(payload)
  if (known) return known
  const rows = payloadRows(payload)
  const facts = {
    currencies: currenciesOf(payload, rows ?? []),
    rowCount: rows?.length ?? null,
    hasMoreRows: rows !== null && ((payloadRowCount(payload) ?? 0) > rows.length || saysMoreRows(payload)),
  }
  knownFacts.set(payload, facts)
  return facts
}

/** Those that the payload lists, those that its rows name, and its own for rows that name none. */
function currenciesOf(payload: object, rows: readonly Readonly<Record<string, unknown>>[]): string[] {
  const own = payloadCurrency(payload) ?? ga4Currency(payload)
  const codes = new Set(rows.length === 0 ? [own] : [])
  for (const { currency, account_currency } of rows) {
    codes.add(textOrNull(currency)?.trim() || textOrNull(account_currency)?.trim() || own)
  }
  const listed = isRecord(payload) ? textsOf(payload.currencies) : []
  const named = [...listed, ...codes].flatMap((code) => code?.trim().toUpperCase() || [])
  return [...new Set(named)]
}

function ga4Currency(payload: object): string | undefined {
  const codes = unwrappedRecords(payload).map(({ metadata }) => isRecord(metadata) && textOrNull(metadata.currencyCode))
  return codes.find((code) => typeof code === 'string') || undefined
}

function inSnakeCase(column: string): string {
  return column
    .replace(/([a-z\d])([A-Z])/g, '$1_$2')
    .replace(/[\s-]+/g, '_')
    .toLowerCase()
}
