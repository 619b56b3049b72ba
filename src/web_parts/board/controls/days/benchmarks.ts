import { wallClockAt } from '../../../../bridge/time/wall-clock'
import { addDays, daysInMonth, formatYmd, shiftMonth } from '../../../../renderer/shared/dates/day-text'
import { parseYmd } from '../../contract/board-days'
import { isRecord } from '../../contract/bound-answer'
import {
  A2UI_NAMED_BENCHMARKS,
  A2UI_PREVIOUS_PERIOD,
  type A2uiBenchmark,
  type A2uiControlValue,
} from '../../contract/control-values'
import type { ResolvedControlOf, ResolvedControls } from '../../contract/resolved-controls'
import { type A2uiSourceLeaf, ownEntry } from '../../contract/surface-spec'
import { epochDay } from '../../series/weeks/calendar-days'
import type { BoardDays } from './date-ranges'

/** The days that a benchmark compares others with. A day that the earlier month lacks becomes its last. */
export function a2uiBenchmarkWindow({ start, end }: BoardDays, benchmark: A2uiBenchmark): BoardDays {
  switch (benchmark.kind) {
    case 'custom':
      return { start: benchmark.start, end: benchmark.end }
    case 'previous_period': {
      const length = (epochDay(end) ?? 0) - (epochDay(start) ?? 0) + 1
      return { start: addDays(start, -length), end: addDays(start, -1) }
    }
    case 'last_year':
      return { start: monthsLater(start, -12), end: monthsLater(end, -12) }
    case 'previous_month':
      return { start: monthsLater(start, -1), end: monthsLater(end, -1) }
  }
}

function monthsLater(day: string, months: number): string {
  const parts = parseYmd(day)
  if (!parts) return day
  const { year, month } = shiftMonth(parts.year, parts.month, months)
  return formatYmd(year, month, Math.min(parts.day, daysInMonth(year, month)))
}

/** The calendar day of an instant, in ms, on the clocks of a time zone. */
export function a2uiDayInZone(moment: number, timeZone: string): string {
  const { year, month, day } = wallClockAt(moment, timeZone)
  return formatYmd(year, month, day)
}

/** How a compare control keeps a choice. `null` is no benchmark. */
export function a2uiBenchmarkSavedValue(benchmark: A2uiBenchmark | null): A2uiControlValue {
  if (!benchmark) return false
  if (benchmark.kind === 'previous_period') return true
  return benchmark.kind === 'custom'
    ? { benchmark: 'custom', start: benchmark.start, end: benchmark.end }
    : { benchmark: benchmark.kind }
}

/** The benchmark of a compare control's value, `null` for none. Nothing for the value of another control. */
export function a2uiBenchmarkOfValue(value: unknown): A2uiBenchmark | null | undefined {
  if (typeof value === 'boolean') return value ? A2UI_PREVIOUS_PERIOD : null
  if (!isRecord(value)) return undefined
  const { benchmark, start, end } = value
  if (benchmark === 'custom') {
    return typeof start === 'string' && typeof end === 'string' ? { kind: 'custom', start, end } : undefined
  }
  const kind = A2UI_NAMED_BENCHMARKS.find((name) => name === benchmark)
  return kind && { kind }
}

/** What a board was drawn against. `null` for nothing. */
export function a2uiCompareBenchmark({ on, benchmark }: ResolvedControlOf<'compare'>): A2uiBenchmark | null {
  return on ? (benchmark ?? A2UI_PREVIOUS_PERIOD) : null
}

/** `null` when a compare control that the entry follows is off. */
export function leafBenchmarkUnderControls(leaf: A2uiSourceLeaf, controls: ResolvedControls): A2uiBenchmark | null {
  const followed = (leaf.dependsOnControls ?? [])
    .map((key) => ownEntry(controls, key))
    .filter((control) => control?.kind === 'compare')
    .map(a2uiCompareBenchmark)
  return followed.includes(null) ? null : (followed[0] ?? A2UI_PREVIOUS_PERIOD)
}
