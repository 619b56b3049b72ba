// Weeks run from Monday to Sunday and are named by their Monday, "2026-03-02".
import { type RefObject, useLayoutEffect, useState } from 'react'
import { clamp } from '../../../../bridge/clamp'
import { WORKLOAD_V3_WEEKS } from '../../../../bridge/tasks/workload'
import { addDays, todayYmd } from '../../../../renderer/shared/dates/day-text'
import { dateRange } from '../../../../renderer/shared/tasks/date-range'
import { dayMonthLabel, daysSinceMonday } from '../../../../renderer/shared/tasks/days'

const DAYS_IN_WEEK = 7
const FRIDAY = 4
export const RAIL_PX = 188
const WEEK_MIN_PX = 148

export const mondayOf = (day: string) => addDays(day, -daysSinceMonday(day))

export function weekStartsFrom(first: string, count = WORKLOAD_V3_WEEKS): readonly string[] {
  return Array.from({ length: count }, (_, week) => addDays(first, week * DAYS_IN_WEEK))
}

export const shiftWeekStartParam = (weekStart: string, weeks: number) => addDays(weekStart, weeks * DAYS_IN_WEEK)
export const currentWeekStartParam = () => mondayOf(todayYmd())

/** "9 to 15 Mar". */
export function weekRangeLabel(weekStart: string): string {
  const weekEnd = addDays(weekStart, DAYS_IN_WEEK - 1)
  const isOneMonth = weekStart.slice(0, 7) === weekEnd.slice(0, 7)
  return `${isOneMonth ? Number(weekStart.slice(8, 10)) : dayMonthLabel(weekStart)} to ${dayMonthLabel(weekEnd)}`
}

export function visibleRangeLabel(weekStarts: readonly string[]): string {
  const [first = ''] = weekStarts
  return dateRange(first, addDays(weekStarts.at(-1) ?? first, DAYS_IN_WEEK - 1))
}

/** The server's day may be ahead of the computer's. A day before either would be in the past somewhere. */
export function pressDayYmd(pageToday: string, now = new Date()): string {
  const viewerToday = todayYmd(now)
  return viewerToday > pageToday ? viewerToday : pageToday
}

/** The Friday of the week, or the day itself once that is over. */
export function dueThisWeekDay(day: string): string {
  return addDays(day, Math.max(0, FRIDAY - daysSinceMonday(day)))
}

/** Today, or the first day of weeks that are still to come. */
export function addTaskDueDay(today: string, weekStarts: readonly string[]): string {
  const [first = today] = weekStarts
  return first > today ? first : today
}

export function weekCountForWidth(widthPx: number): number {
  return clamp(Math.floor((widthPx - RAIL_PX) / WEEK_MIN_PX), 1, WORKLOAD_V3_WEEKS)
}

/**
 * How many weeks fit the width of the element, which has no padding. Null until it has been measured, before the first
 * paint: drawing thousands of bars twice takes long. Without a layout, as in unit tests, it is all weeks.
 */
export function useWeekCount(elementRef: RefObject<HTMLElement | null>): number | null {
  const [count, setCount] = useState<number | null>(null)
  useLayoutEffect(() => {
    const element = elementRef.current
    function measure() {
      const width = element?.offsetWidth ?? 0
      setCount((last) => (width > 0 ? weekCountForWidth(width) : (last ?? WORKLOAD_V3_WEEKS)))
    }
    measure()
    if (!element || typeof ResizeObserver === 'undefined') return
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [elementRef])
  return count
}
