import { isRecord } from '../../contract/bound-answer'
import { ga4NumericString, ga4Report, ga4ReportHasDimension, ga4RowCountOf } from '../ga4/ga4-report'
import type { Operand, OperandUnit } from './derivation'

type PayloadRecord = Readonly<Record<string, unknown>>

/** Google's types of whole counts. Money, lengths of time and rates are none. */
const GA4_COUNT_METRIC_TYPES: ReadonlySet<string> = new Set(['TYPE_INTEGER'])
const HARVEST_UNITS: ReadonlyMap<unknown, OperandUnit> = new Map([
  ['hours_logged', 'hours'],
  ['utilization', 'ratio'],
  ['billable_pct', 'ratio'],
])

/** For each source that can be part of a calculation, its one figure. Nothing where it isn't certain which that is. */
export const OPERAND_READERS: Readonly<Record<string, (payload: unknown) => Operand | null>> = {
  'quickbooks.report': recordReader(({ value }) => operand(value, 'currency')),
  'harvest.capacity': recordReader(({ metric, value }) => {
    const unit = HARVEST_UNITS.get(metric)
    return unit ? operand(value, unit) : null
  }),
  'asana.workload': recordReader(({ metric, value }) => (typeof metric === 'string' ? operand(value, 'count') : null)),
  'agency.client_rollup': recordReader(({ metric, value }) => {
    if (metric === 'count') return operand(value, 'count')
    // The source speaks cents, and no reader after this one does.
    const isMoney = metric === 'mrr' || metric === 'ar'
    return isMoney && typeof value === 'number' ? operand(value / 100, 'currency') : null
  }),
  // Never the revenue: an entry that names a count of orders must not turn into money.
  'shopify.orders': recordReader(({ totals }) => (isRecord(totals) ? operand(totals.orderCount, 'count') : null)),
  'ga4.report': ga4Operand,
}

/** A report is one figure only when it has one metric, no dimension and one row. */
function ga4Operand(payload: unknown): Operand | null {
  const report = ga4Report(payload)
  const headers = report?.metricHeaders
  if (!report || !Array.isArray(headers) || headers.length !== 1) return null
  const header: unknown = headers[0]
  const type = isRecord(header) && typeof header.type === 'string' ? header.type.toUpperCase() : ''
  const rows: readonly unknown[] = Array.isArray(report.rows) ? report.rows : []
  const isWhole = (ga4RowCountOf(report) ?? 0) <= rows.length
  if (!GA4_COUNT_METRIC_TYPES.has(type) || !isWhole || rows.length !== 1 || ga4ReportHasDimension(report)) return null
  const row = rows[0]
  const cells = isRecord(row) && Array.isArray(row.metricValues) ? row.metricValues : []
  return operand(ga4MetricValue(cells[0]), 'count')
}

function ga4MetricValue(cell: unknown): number | null {
  const value = isRecord(cell) ? cell.value : null
  return typeof value === 'string' || typeof value === 'number' ? ga4NumericString(String(value)) : null
}

function recordReader(read: (payload: PayloadRecord) => Operand | null) {
  return (payload: unknown) => (isRecord(payload) ? read(payload) : null)
}

function operand(value: unknown, unit: OperandUnit): Operand | null {
  return typeof value === 'number' && Number.isFinite(value) ? { value, unit } : null
}
