import { isRecord } from '../../contract/bound-answer'
import { unwrappedRecords } from '../../contract/payload-readers'
import { GA4_METRIC_PRESENTATIONS } from './ga4-metric-presentations'

/**
 * A Google Analytics report as its API sends it: `rows` of `dimensionValues` and `metricValues`, in the order of their
 * headers. Every value is a text. It can lie inside one or two `data` records.
 */
export type Ga4RawReport = Readonly<Record<string, unknown>>

/** The report as texts. A missing cell is empty. */
export type Ga4Table = {
  readonly dimensionHeaders: readonly string[]
  readonly metricHeaders: readonly string[]
  readonly rows: readonly Ga4TableRow[]
  readonly currencyCode: string | null
  /** How many rows there are, which can be more than the report holds. */
  readonly rowCount: number | null
}
export type Ga4TableRow = { readonly dims: readonly string[]; readonly metrics: readonly string[] }

const GA4_NOT_SET = '(not set)'
const NUMBER = /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i

export function ga4Report(data: unknown): Ga4RawReport | null {
  return (
    unwrappedRecords(data).find(({ metricHeaders, rows }) => Array.isArray(metricHeaders) || Array.isArray(rows)) ??
    null
  )
}

export function ga4ReportHasDimension(report: Ga4RawReport): boolean {
  if (listOf(report.dimensionHeaders).length > 0) return true
  return listOf(report.rows).some((row) => isRecord(row) && listOf(row.dimensionValues).length > 0)
}

export function extractGa4Report(data: unknown): Ga4Table | null {
  const report = unwrappedRecords(data).find(({ rows }) => Array.isArray(rows))
  if (!report) return null
  const metadata = isRecord(report.metadata) ? report.metadata : {}
  const currencyCode = typeof metadata.currencyCode === 'string' ? metadata.currencyCode.trim() : ''
  return {
    dimensionHeaders: headerNames(report.dimensionHeaders),
    metricHeaders: headerNames(report.metricHeaders),
    rows: listOf(report.rows).map((row) => {
      const cells = isRecord(row) ? row : {}
      return { dims: cellTexts(cells.dimensionValues), metrics: cellTexts(cells.metricValues) }
    }),
    currencyCode: isCurrencyCode(currencyCode) ? currencyCode : null,
    rowCount: ga4RowCountOf(report),
  }
}

/** The same of a report without any rows, which Google sends without `rows`. */
export function ga4ReportOf(data: unknown): Ga4Table | null {
  const report = ga4Report(data)
  return report && extractGa4Report({ ...report, rows: report.rows ?? [] })
}

export type Ga4ValueFormat = {
  readonly format: 'currency' | 'duration' | 'percent' | 'amount' | 'number'
  readonly currency: string | null
}

/** How a metric's values read, by the type that the report declares. A percent arrives as a fraction. */
export function ga4MetricValueFormat(report: Ga4RawReport, metricIndex: number, metricName: string): Ga4ValueFormat {
  const header = listOf(report.metricHeaders)[metricIndex]
  const type = isRecord(header) ? header.type : ''
  if (type === 'TYPE_CURRENCY') {
    const code = isRecord(report.metadata) ? report.metadata.currencyCode : null
    return { format: 'currency', currency: typeof code === 'string' ? code : null }
  }
  if (type === 'TYPE_SECONDS') return { format: 'duration', currency: null }
  if (type !== 'TYPE_FLOAT') return { format: 'number', currency: null }
  const name = ga4MetricBaseName(metricName)
  const isPercent = name.endsWith('Rate') || GA4_METRIC_PRESENTATIONS.get(name)?.kind === 'percent'
  return { format: isPercent ? 'percent' : 'amount', currency: null }
}

/** How many different values the report's one dimension has. What Google couldn't tell apart is no value. */
export function ga4DistinctRowCount(data: unknown): number | null {
  const report = ga4Report(data)
  if (!report || headerNames(report.dimensionHeaders).length !== 1) return null
  const rows = listOf(report.rows)
  const hasNotSet = rows.some(
    (row) => isRecord(row) && cellTexts(row.dimensionValues)[0]?.trim().toLowerCase() === GA4_NOT_SET,
  )
  return Math.max(0, (ga4RowCountOf(report) ?? rows.length) - (hasNotSet ? 1 : 0))
}

/** Google names the metric of one event "keyEvents:purchase". */
export function ga4MetricBaseName(metric: string): string {
  return metric.trim().split(':')[0] ?? ''
}

/** A blank text is no number, and neither is one with a currency sign or a unit. */
export function ga4NumericString(text: string): number | null {
  const trimmed = text.trim()
  const value = NUMBER.test(trimmed) ? Number(trimmed) : Number.NaN
  return Number.isFinite(value) ? value : null
}

export function ga4RowCountOf(report: Ga4RawReport): number | null {
  return typeof report.rowCount === 'number' && Number.isFinite(report.rowCount) ? report.rowCount : null
}

export function isCurrencyCode(text: string): boolean {
  return /^[A-Z]{3}$/.test(text)
}

function headerNames(headers: unknown): string[] {
  return listOf(headers).map((header) => (isRecord(header) && typeof header.name === 'string' ? header.name : ''))
}

function cellTexts(cells: unknown): string[] {
  return listOf(cells).map((cell) => (isRecord(cell) && isScalar(cell.value) ? String(cell.value) : ''))
}

function isScalar(value: unknown): boolean {
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean'
}

function listOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : []
}
