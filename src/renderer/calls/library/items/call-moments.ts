import { WEEKDAY_ABBREVIATIONS } from '../../../shared/dates/day-text'
import { daysBetween } from '../../../shared/dates/local-day'
import { clock24, shortDay } from '../../../shared/dates/local-labels'

const WHEN_TITLE = new Intl.DateTimeFormat('en-US', { dateStyle: 'full', timeStyle: 'short', hourCycle: 'h23' })
const WEEK_DAYS = 7

/** The shortest form that is unambiguous today: "09:05", "Fri 09:05", "Mar 7", "Mar 7, 2025". */
export function callCardWhenText(startISO: string, today: Date): string {
  const start = new Date(startISO)
  const daysAgo = daysBetween(start, today)
  if (daysAgo === 0) return clock24(start)
  if (daysAgo > 0 && daysAgo < WEEK_DAYS) return `${WEEKDAY_ABBREVIATIONS[start.getDay()]} ${clock24(start)}`
  return start.getFullYear() === today.getFullYear() ? shortDay(start) : `${shortDay(start)}, ${start.getFullYear()}`
}

/** The full date and time, for the tooltip. */
export const callWhenTitle = (startISO: string) => WHEN_TITLE.format(new Date(startISO))
