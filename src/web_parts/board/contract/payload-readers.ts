import { isRecord } from './bound-answer'

/** They read one number or word without trusting the payload's shape. */

/** Takes no thousands separators, currency or percent signs. */
export function numericCell(cell: unknown): number | undefined {
  const isBlank = typeof cell === 'string' && cell.trim() === ''
  const value = typeof cell === 'string' && !isBlank ? Number(cell) : cell
  return finite(value)
}

export function payloadCurrency(payload: unknown): string | undefined {
  const currency = isRecord(payload) && typeof payload.currency === 'string' ? payload.currency.trim() : ''
  return currency || undefined
}

export function totalsRecordReader(payload: unknown, column: string): number | undefined {
  if (!isRecord(payload) || !isRecord(payload.totals)) return undefined
  return Object.hasOwn(payload.totals, column) ? finite(payload.totals[column]) : undefined
}

/** For a payload that reports one figure and says which. */
export function metricScalarReader(columnsByMetric: Readonly<Record<string, string>>) {
  return (payload: unknown, column: string): number | undefined => {
    if (!isRecord(payload) || typeof payload.metric !== 'string') return undefined
    const isColumn = Object.hasOwn(columnsByMetric, payload.metric) && columnsByMetric[payload.metric] === column
    return isColumn ? finite(payload.value) : undefined
  }
}

function finite(value: unknown): number | undefined {
  return typeof value === 'number' && Number.isFinite(value) ? value : undefined
}
