import { isRecord } from '../../contract/bound-answer'
import { A2UI_BENCHMARKS, type A2uiBenchmarkKind } from '../../contract/control-values'

/** What a payload says of an earlier period of its figures, and how it says it. */

/** A record from measure id to pair. A payload without it is itself the one pair. */
const COMPARISONS_KEY = 'comparisons'
/** A sentence with which a source says why there is no comparison. */
const UNAVAILABLE_REASON_KEY = 'unavailableReason'
/** The server's note on the days that it read. */
export const PERIOD_NOTICE_KEY = 'periodNotice'
export const BENCHMARK_UNSUPPORTED_KEY = 'benchmarkUnsupported'
export const BESIDE_LAST_YEAR_KEY = 'besideLastYear'
const BENCHMARK_NO_DATA_KEY = 'benchmarkNoData'
/** The window was measured and counted no orders, so an average per order has nothing to divide. */
export const PERIOD_NO_ORDERS = 'no_orders'

export type Period = {
  readonly startDate: string
  readonly endDate: string
  /** Nothing where nothing was measured, which is no measured zero. */
  readonly gross: number | null
  readonly currency: string | null
  readonly unmeasuredReason?: typeof PERIOD_NO_ORDERS
}

/**
 * "substituted": the server read other days than those that were asked for, and `text` says which and why.
 * "reversed": the chosen days stood in the wrong order.
 */
export type PeriodNotice = { readonly kind: 'substituted' | 'reversed'; readonly text: string }

export type MeasureUnit = 'money' | 'count' | 'rate' | 'percent' | 'ratio' | 'seconds'
const UNITS: readonly MeasureUnit[] = ['money', 'count', 'rate', 'percent', 'ratio', 'seconds']

type PayloadRecord = Readonly<Record<string, unknown>>

/** The pair of one measure. The change of another figure never stands in for it. */
export function pairOf(payload: PayloadRecord, measure?: string | null): PayloadRecord | null {
  const pairs = payload[COMPARISONS_KEY]
  if (isRecord(pairs)) {
    const pair = measure && Object.hasOwn(pairs, measure) ? pairs[measure] : null
    return isRecord(pair) ? pair : null
  }
  const isAnothers = measure && typeof payload.measureId === 'string' && payload.measureId !== measure
  return isAnothers ? null : payload
}

export function readPeriod(value: unknown): Period | null {
  if (!isRecord(value)) return null
  const { startDate, endDate, gross, currency, unmeasuredReason } = value
  if (typeof startDate !== 'string' || typeof endDate !== 'string') return null
  if (gross !== null && !(typeof gross === 'number' && Number.isFinite(gross))) return null
  if (currency !== null && typeof currency !== 'string') return null
  const period = { startDate, endDate, gross, currency }
  return unmeasuredReason === PERIOD_NO_ORDERS ? { ...period, unmeasuredReason } : period
}

export function readA2uiPeriodNotice(payload: unknown): PeriodNotice | null {
  const notice = isRecord(payload) ? payload[PERIOD_NOTICE_KEY] : null
  if (!isRecord(notice) || typeof notice.text !== 'string') return null
  const text = notice.text.trim()
  const { kind } = notice
  return text && (kind === 'substituted' || kind === 'reversed') ? { kind, text } : null
}

/** The benchmark whose days begin before the source has any data. */
export function readBenchmarkNoData(payload: PayloadRecord): A2uiBenchmarkKind | null {
  return A2UI_BENCHMARKS.find((benchmark) => benchmark === payload[BENCHMARK_NO_DATA_KEY]) ?? null
}

/** The sentence of a payload, or of a pair, that says why it can't be compared. */
export function ownUnavailableReason(value: unknown): string | null {
  return isRecord(value) ? nonBlankText(value[UNAVAILABLE_REASON_KEY]) : null
}

/** An unknown unit counts as money, and two currencies are then never taken for one. */
export function readMeasureUnit(value: unknown): MeasureUnit {
  return UNITS.find((unit) => unit === value) ?? 'money'
}

export function readMeasureName(value: unknown): string | null {
  return nonBlankText(value)
}

function nonBlankText(value: unknown): string | null {
  return (typeof value === 'string' && value.trim()) || null
}
