import { useMemo, useState } from 'react'
import type { TaskDays } from '../../../../bridge/tasks/task-view'
import { addDays } from '../../../shared/dates/day-text'
import { daysBetween, daysSinceMonday, monthStart } from '../../../shared/tasks/days'

export type CalendarRange = 'week' | 'month'
export type CalendarDays = ReturnType<typeof useCalendarDays>
/** `anchor` is the Monday of a week, or the first day of a month. */
type Shown = { readonly range: CalendarRange; readonly anchor: string }

const mondayOf = (day: string) => addDays(day, -daysSinceMonday(day))

export const isWeekend = (day: string) => daysSinceMonday(day) >= 5

/** The week that holds `day`, or the whole weeks that cover its month. */
export function calendarWindow(day: string, range: CalendarRange = 'week'): TaskDays {
  const first = range === 'week' ? day : monthStart(day)
  const last = range === 'week' ? day : addDays(monthStart(day, 1), -1)
  return { from: mondayOf(first), to: addDays(mondayOf(last), 6) }
}

export function everyDay({ from, to }: TaskDays): string[] {
  return Array.from({ length: daysBetween(from, to) + 1 }, (_, index) => addDays(from, index))
}

/** The days that the calendar reads and shows. On a new day, today's week or month follows it. */
export function useCalendarDays(today: string) {
  const [shown, setShown] = useState(() => around(today, 'week'))
  const [lastToday, setLastToday] = useState(today)
  if (today !== lastToday) {
    setLastToday(today)
    if (shown.anchor === around(lastToday, shown.range).anchor) setShown(around(today, shown.range))
  }
  return useMemo(() => {
    const { range, anchor } = shown
    return {
      range,
      anchor,
      days: calendarWindow(anchor, range),
      setRange(next: CalendarRange) {
        if (next !== range) setShown(around(anchor === monthStart(today) ? today : anchor, next))
      },
      step: (by: -1 | 1) => setShown((now) => stepped(now, by)),
      goToday: () => setShown(around(today, range)),
    }
  }, [shown, today])
}

function around(day: string, range: CalendarRange): Shown {
  return { range, anchor: range === 'week' ? mondayOf(day) : monthStart(day) }
}

function stepped({ range, anchor }: Shown, by: -1 | 1): Shown {
  return { range, anchor: range === 'week' ? addDays(anchor, 7 * by) : monthStart(anchor, by) }
}
