import { addDays } from '../../../../renderer/shared/dates/day-text'
import { isoWeekMonday, isoWeekNumber, isoWeekOf, weekSpanLabel } from './iso-weeks'

/** A week beside the one of the same number a year earlier. Weeks are named by their Mondays. */

/** "W10". */
export function weekNumberLabel(weekStart: string): string {
  return `W${isoWeekNumber(weekStart)}`
}

/** Nothing for a week 53 after a year of 52 weeks. */
export function sameIsoWeekLastYear(weekStart: string): string | null {
  const week = isoWeekOf(weekStart)
  return week && isoWeekMonday(week.isoYear - 1, week.week)
}

const lastYearSpans = new Map<string, string>()

/** "Mar 3–9", the days of that week last year. Every row of a grid asks for the same few weeks. */
export function lastYearSpan(weekStart: string): string {
  const known = lastYearSpans.get(weekStart)
  if (known !== undefined) return known
  const monday = sameIsoWeekLastYear(weekStart)
  const span = monday ? weekSpanLabel(monday) : 'no such week'
  lastYearSpans.set(weekStart, span)
  return span
}

/** Whether last year's weeks beside two neighbours are neighbours too. Around a week 53 they aren't. */
export function lastYearWeeksTouch(weekBefore: string, week: string): boolean {
  const [one, other] = [sameIsoWeekLastYear(weekBefore), sameIsoWeekLastYear(week)]
  return one !== null && other !== null && addDays(one, 7) === other
}
