import { shortUtcMonthDay } from '../../series/weeks/calendar-days'

/** "28 days, from Mar 2 to Mar 29", for who can't see the line. */
export function a2uiTileTrendSummary(
  count: number,
  grain: 'day' | 'week' | 'month',
  first: string,
  last: string,
): string {
  return `${count} ${grain}${count === 1 ? '' : 's'}, from ${shortUtcMonthDay(first)} to ${shortUtcMonthDay(last)}`
}
