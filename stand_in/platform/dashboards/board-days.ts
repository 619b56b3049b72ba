import { addDays, daysInMonth, formatYmd, parseYmd, shiftMonth } from '../../../src/renderer/shared/dates/day-text'
import { isRecord } from '../../../src/web_parts/board/contract/bound-answer'
import type {
  A2uiBenchmark,
  A2uiControlValues,
  A2uiDateRangePreset,
} from '../../../src/web_parts/board/contract/control-values'
import type { DeclaredControl, DeclaredControls } from '../../../src/web_parts/board/contract/declared-controls'
import type { ResolvedControl, ResolvedControls } from '../../../src/web_parts/board/contract/resolved-controls'
import { controlOf } from './board-source'
import type { Days } from './shop-ledger'

/** Which days a board was drawn for, and with which it compares them. */

const TRAILING_DAYS: Readonly<Partial<Record<A2uiDateRangePreset, number>>> = {
  last_7_days: 7,
  last_28_days: 28,
  last_30_days: 30,
  last_90_days: 90,
  last_12_months: 365,
}

/** Resolves the kinds that say which days are read. The others stay out of the answer. */
export function resolveControls(
  declared: DeclaredControls,
  values: A2uiControlValues,
  today: string,
): ResolvedControls {
  const hasDates = Object.values(declared).some((control) => control.kind === 'dateRange')
  const resolved = Object.entries(declared).flatMap(([key, control]) => {
    const state = resolveControl(control, values[key] ?? null, today, hasDates)
    return state ? [[key, state] as const] : []
  })
  return Object.fromEntries(resolved)
}

function resolveControl(
  declared: DeclaredControl,
  value: A2uiControlValues[string],
  today: string,
  hasDates: boolean,
): ResolvedControl | null {
  const given: Readonly<Record<string, unknown>> = isRecord(value) ? value : {}
  if (declared.kind === 'dateRange') {
    if (typeof given.start === 'string' && typeof given.end === 'string') {
      return { kind: 'dateRange', preset: null, start: given.start, end: given.end }
    }
    const preset = (given.preset as A2uiDateRangePreset | undefined) ?? declared.defaultPreset ?? 'last_28_days'
    return { kind: 'dateRange', preset, ...presetDays(preset, today) }
  }
  if (declared.kind !== 'compare') return null
  if (value === false) return { kind: 'compare', on: false }
  const named = typeof given.benchmark === 'string' ? given.benchmark : declared.defaultBenchmark
  if (value === null && !named && !hasDates) return { kind: 'compare', on: false }
  const benchmark = { kind: named ?? 'previous_period', start: given.start, end: given.end } as A2uiBenchmark
  return { kind: 'compare', on: true, benchmark }
}

function presetDays(preset: A2uiDateRangePreset, today: string): Days {
  const yesterday = addDays(today, -1)
  if (preset === 'month_to_date') return { start: `${yesterday.slice(0, 7)}-01`, end: yesterday }
  if (preset === 'last_month') {
    const { year = 0, month = 1 } = parseYmd(today) ?? {}
    const last = shiftMonth(year, month, -1)
    const start = formatYmd(last.year, last.month, 1)
    return { start, end: formatYmd(last.year, last.month, daysInMonth(last.year, last.month)) }
  }
  return { start: addDays(yesterday, 1 - (TRAILING_DAYS[preset] ?? 28)), end: yesterday }
}

/** The days of the followed control, else those that the entry names, else the last 28. */
export function daysToRead(controls: ResolvedControls, params: Readonly<Record<string, unknown>>, today: string): Days {
  const control = controlOf(controls, 'dateRange') ?? controlOf(controls, 'weekRange')
  if (control) return { start: control.start, end: control.end }
  const { date_range: range, last_weeks: weeks } = params
  if (isRecord(range) && typeof range.start_date === 'string' && typeof range.end_date === 'string') {
    return { start: range.start_date, end: range.end_date }
  }
  const count = typeof weeks === 'number' ? weeks * 7 : 28
  return { start: addDays(today, -count), end: addDays(today, -1) }
}

/** The days that a benchmark compares others with. A day that the earlier month lacks becomes its last. */
export function benchmarkDays({ start, end }: Days, benchmark: A2uiBenchmark): Days {
  if (benchmark.kind === 'custom') return { start: benchmark.start, end: benchmark.end }
  if (benchmark.kind === 'previous_period') {
    const length = (Date.parse(end) - Date.parse(start)) / 86_400_000 + 1
    return { start: addDays(start, -length), end: addDays(start, -1) }
  }
  const months = benchmark.kind === 'last_year' ? -12 : -1
  return { start: monthsLater(start, months), end: monthsLater(end, months) }
}

function monthsLater(day: string, months: number): string {
  const parts = parseYmd(day)
  if (!parts) return day
  const { year, month } = shiftMonth(parts.year, parts.month, months)
  return formatYmd(year, month, Math.min(parts.day, daysInMonth(year, month)))
}
