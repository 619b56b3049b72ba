/*
 * Finds the days in a window on which a repeating task falls, by walking through it one UTC day at
 * a time and testing each day against the rule.
 */
import type { RepeatRule } from '../../../../src/bridge/tasks/task-detail'
import { DAY_MS } from '../../../../src/bridge/time/time-units'

/** The days from `from` to `to` on which a rule that began on `start` repeats. `start` itself is no repeat. */
export function repeatDays(rule: RepeatRule, start: string, from: string, to: string): string[] {
  const days: string[] = []
  // Begins at the window's first day or the day after `start`, whichever is later, so `daysLater`
  // is at least 1.
  for (let at = Math.max(Date.parse(from), Date.parse(start) + DAY_MS); at <= Date.parse(to); at += DAY_MS) {
    const day = new Date(at)
    if (repeatsOn(rule, new Date(start), day)) days.push(day.toISOString().slice(0, 10))
  }
  return days
}

function repeatsOn({ freq, interval, weekday, monthday }: RepeatRule, start: Date, day: Date): boolean {
  const daysLater = (day.getTime() - start.getTime()) / DAY_MS
  if (freq === 'daily') return daysLater % interval === 0
  if (freq === 'weekly') {
    // Weeks are counted in blocks of seven days from `start`. With a Monday start, Wednesday as
    // the weekday and an interval of 2, days 2 and 16 match, but day 9 doesn't.
    return day.getUTCDay() === (weekday ?? start.getUTCDay()) && Math.floor(daysLater / 7) % interval === 0
  }
  const monthsLater = (day.getUTCFullYear() - start.getUTCFullYear()) * 12 + day.getUTCMonth() - start.getUTCMonth()
  // Day 0 of the next month is the last day of this one. A rule for the 31st therefore falls on 30
  // April instead of skipping the month.
  const lastOfMonth = new Date(Date.UTC(day.getUTCFullYear(), day.getUTCMonth() + 1, 0)).getUTCDate()
  return monthsLater % interval === 0 && day.getUTCDate() === Math.min(monthday ?? start.getUTCDate(), lastOfMonth)
}
