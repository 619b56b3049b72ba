import { isRecord } from './bound-answer'

/** They read one field each, and never trust the payload's shape. */

export type PayloadRecord = Readonly<Record<string, unknown>>

export function numberOrNull(value: unknown): number | null {
  return typeof value === 'number' && Number.isFinite(value) ? value : null
}

export function textOrNull(value: unknown): string | null {
  return typeof value === 'string' ? value : null
}

export function textsOf(value: unknown): string[] {
  return Array.isArray(value) ? value.filter((entry) => typeof entry === 'string') : []
}

/** The records of a list. Anything else in it costs itself alone. */
export function recordsOf(value: unknown): PayloadRecord[] {
  return Array.isArray(value) ? value.filter(isRecord) : []
}

/** One of the known words, or else the first. */
export function wordOf<Word extends string>(value: unknown, known: readonly [Word, ...Word[]]): Word {
  return known.find((word) => word === value) ?? known[0]
}

/** Takes no thousands separators, currency or percent signs. */
export function numericCell(cell: unknown): number | undefined {
  const isBlank = typeof cell === 'string' && cell.trim() === ''
  const value = typeof cell === 'string' && !isBlank ? Number(cell) : cell
  return numberOrNull(value) ?? undefined
}

export function payloadCurrency(payload: unknown): string | undefined {
  const currency = isRecord(payload) && typeof payload.currency === 'string' ? payload.currency.trim() : ''
  return currency || undefined
}

export function totalsRecordReader(payload: unknown, column: string): number | undefined {
  if (!isRecord(payload) || !isRecord(payload.totals) || !Object.hasOwn(payload.totals, column)) return undefined
  return numberOrNull(payload.totals[column]) ?? undefined
}

/** For a payload that reports one figure and says which. */
export function metricScalarReader(columnsByMetric: Readonly<Record<string, string>>) {
  return (payload: unknown, column: string): number | undefined => {
    if (!isRecord(payload) || typeof payload.metric !== 'string') return undefined
    const isColumn = Object.hasOwn(columnsByMetric, payload.metric) && columnsByMetric[payload.metric] === column
    return isColumn ? (numberOrNull(payload.value) ?? undefined) : undefined
  }
}

/** The payload, and what lies in its `data` and in that one's `data`: connectors wrap their answers. */
export function unwrappedRecords(payload: unknown): PayloadRecord[] {
  const outer = isRecord(payload) ? payload.data : null
  const inner = isRecord(outer) ? outer.data : null
  return [payload, outer, inner].filter(isRecord)
}
