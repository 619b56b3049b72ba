/*
 * Finds the first and last day of a read, both included, as ISO text.
 */
import { addDays } from '../../../src/renderer/shared/dates/day-text'
import { isRecord } from '../../../src/web_parts/board/contract/bound-answer'
import type { ResolvedControls } from '../../../src/web_parts/board/contract/resolved-controls'
import { controlOf } from './board-source'
import type { Days } from './shop/shop-ledger'

/** The days of the followed control, else those that the entry names, else the last 28. */
export function daysToRead(controls: ResolvedControls, params: Readonly<Record<string, unknown>>, today: string): Days {
  const control = controlOf(controls, 'dateRange') ?? controlOf(controls, 'weekRange')
  if (control) return { start: control.start, end: control.end }
  const { date_range: range, last_weeks: weeks } = params
  // Both ends are needed: a range with just a start is ignored.
  if (isRecord(range) && typeof range.start_date === 'string' && typeof range.end_date === 'string') {
    return { start: range.start_date, end: range.end_date }
  }
  // Today itself is left out. On 2026-03-11, two weeks run from 2026-02-25 to 2026-03-10, and the
  // default of 28 days starts on 2026-02-11.
  const count = typeof weeks === 'number' ? weeks * 7 : 28
  return { start: addDays(today, -count), end: addDays(today, -1) }
}
